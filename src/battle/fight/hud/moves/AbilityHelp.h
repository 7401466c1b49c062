#pragma once

#include <memory>

#include "battle/board/rules/core/CellSet.h"
#include "engine/canvas/Sprite.h"
#include "engine/sound/AudioClip.h"
#include "engine/templates/TemplateRef.h"
#include "ui/framework/popups/SimplePopupController.h"

class BoardView;
class FightDirector;
class Image;
class Label;
class TargetSelection;
class UITweenController;

/// The instruction that lies on the strap while a move waits for its cells, with a tally of the picks and the plates
/// that clear and confirm them. The picks themselves are the director's.
class AbilityHelp : public Component {
public:
    void Describe(Fields& f) override;

    /// It does nothing unless the director has a selection.
    void Show(std::shared_ptr<FightDirector> director, Ref<BoardView> view);
    void Hide();

private:
    CellSet GetReach(CellIndex cell) const;
    void OnCellTouched(CellIndex cell);
    void ShowPicks();
    void ShowTally(int picked, int wanted);
    void OnClearClicked();
    void OnConfirmClicked();
    void DoConfirm();

    Ref<SceneObject> abilityHelpRoot, tallyRoot, waitingButton, readyButton;
    Ref<Label> abilityHelpTitle, abilityHelpMessage, tallyText;
    Ref<UITweenController> refusalTween;
    TemplateRef<Image> tallyTemplate;
    SpritePtr openMark, checkedMark;
    /// More picks than this are counted in figures.
    int mostTallyMarks = 6;
    AudioClip GemHighlightSound, refusalSound;

    std::shared_ptr<FightDirector> fight;
    Ref<TargetSelection> selection;
    std::vector<Ref<Image>> tallyObjects;
    SimplePopupController::Handle question;
};
