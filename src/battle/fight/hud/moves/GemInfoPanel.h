#pragma once

#include <memory>

#include "battle/board/rules/core/CellSet.h"
#include "engine/base/Color.h"
#include "engine/base/Hold.h"
#include "engine/scene/Component.h"
#include "engine/sound/AudioClip.h"

class BoardView;
class FightDirector;
class Image;
class Label;
class PZGameBlock;
class PZGameGemModifierIcon;

/// Says what a gem deals and what its mark does, on paper over the strap. It opens when a finger rests on any gem, or
/// comes down on a marked gem that it cannot play. The next touch closes it.
class GemInfoPanel : public Component {
public:
    void Describe(Fields& f) override;
    void OnFrame() override;
    void OnDisable() override { muffled.Release(); }

    void Begin(std::shared_ptr<FightDirector> director, Ref<BoardView> board);
    /// It is not while the finger is needed for something else.
    void SetAllowed(bool allowed);

    void ShowGemInfo(CellIndex cell);
    void Hide();

private:
    void OnPressed(CellIndex cell);
    bool CanBePlayed(CellIndex cell) const;
    const PZGameBlock* FindGem(CellIndex cell) const;
    std::string DescribeDamage(const PZGameBlock& gem) const;

    Ref<SceneObject> gemInfoRoot;
    Ref<Label> gemInfoTitle, ownerText, gemInfoText;
    Ref<Image> gemImage;
    Ref<PZGameGemModifierIcon> mark;
    Color ownColor, rivalColor;
    AudioClip GemInfoHideSound;

    std::shared_ptr<FightDirector> fight;
    Ref<BoardView> view;
    Ref<Component> finger;
    CellIndex shownCell = noCell;
    int shownSerial = 0;
    Hold muffled;
};
