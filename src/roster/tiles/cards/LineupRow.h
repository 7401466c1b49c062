#pragma once

#include <span>

#include "engine/templates/TemplateRef.h"
#include "roster/LineupHost.h"

class CharacterBladeScript;
class CountUp;
class Label;
class RectTransform;
class StackBubbleSpawner;

/// One side's cards before a match, with its talent and its boosts. The cards shrink until they fit.
class LineupRow : public Component {
public:
    /// The wrestlers' details open under it.
    Ref<SceneObject> popupParent;

    void Describe(Fields& f) override;

    /// Makes the cards anew. Only those of the player's side offer to replace their wrestler.
    void CreateBlades(int count, WrestlerSlotMode slotMode = WrestlerSlotMode::PrepScreen);
    /// A card without an entry in `team` is empty. The player's cards show how their classes get on with the opponent
    /// who begins.
    void Show(std::span<const WrestlerPtr> team, std::span<const WrestlerPtr> otherSide);
    /// Starts at the first wrestler from that slot on.
    void ShowSSInfo(int slot);
    /// Closes the details that are open under `popupParent`, also those of another row. It is false if there are none.
    bool CloseSSInfo();

private:
    void ShowLone(std::span<const WrestlerPtr> team, std::span<const WrestlerPtr> otherSide);

    bool isOpponent = false;
    /// The cards of a small team stand at the left end for 0, and at the right end for 1.
    float placement = 0;
    float cardGap = 18;
    /// Turn it off for cards that are too small for a thumb.
    bool cardsAnswerTaps = true;
    Ref<RectTransform> grid;
    TemplateRef<CharacterBladeScript> bladeTemplate;
    Ref<CountUp> talent;
    Ref<StackBubbleSpawner> boostBadge;
    /// It names a lone wrestler, and says what his class means in this match.
    Ref<SceneObject> loneInfo;
    Ref<Label> loneName, loneClass;
    std::vector<Ref<CharacterBladeScript>> blades;
};
