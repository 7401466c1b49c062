#pragma once

#include "battle/board/view/marks/BattleCounterIcon.h"
#include "engine/canvas/Sprite.h"

class BoardView;
class Label;
class LevelDropRewardList;

/// The bag for what drops onto a level's board. A tap lists what is in it for a few seconds.
class BattleItemCounter : public BattleCounterIcon {
public:
    void Describe(Fields& f) override;
    void OnLateFrame() override;

    /// The bag hides in a level that drops nothing.
    void Setup(bool hasDrops);

private:
    void ShowCount(int count);
    void ShowItems();
    void OnClickCollectedItemButton();
    void OnClickCloseItemDialoge();
    Routine CloseDialogLater();

    Ref<BoardView> view;
    /// The bag's pictures when it is empty, holds one item, and holds several.
    std::array<SpritePtr, 3> collectBagStates;
    Ref<SceneObject> collectedBadge;
    Ref<Label> collected;
    Ref<SceneObject> itemDialogeRoot;
    Ref<SceneObject> itemTitleText;
    Ref<SceneObject> itemNoItemRoot;
    Ref<SceneObject> itemBoosterRoot;
    Ref<Image> itemBoosterImage;
    Ref<LevelDropRewardList> itemList;

    int collectedItemCount = 0;
    RoutineHandle closing;
};
