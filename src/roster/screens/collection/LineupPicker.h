#pragma once

#include <string>
#include <vector>

#include "engine/base/Callback.h"
#include "engine/scene/Component.h"
#include "engine/templates/TemplateRef.h"
#include "roster/rules/RosterListing.h"

class CharacterBladeScript;
class ScreenInfo;
class WrestlerTileScript;

/// The part of the roster screen that picks a wrestler for a line-up's slot. It reads what the opener asks for, shows
/// both line-ups above the list, and hands the choice back.
class LineupPicker : public Component {
public:
    SlotRules rules;
    /// If there are any, only these are offered.
    std::vector<WrestlerPtr> onlyThese;

    void Describe(Fields& f) override;

    /// docs/roster.md lists the parameters.
    void Begin(const ScreenInfo& info);
    /// Only a line-up of several wrestlers has links.
    bool IsTagTeamMatch() const;
    void ShowLineups();
    /// Frames and checks those who are in the line-up already.
    void Mark(WrestlerTileScript& tile) const;
    /// Returns whether the picker is done, which it also is when its opener has gone.
    bool Pick(const WrestlerPtr& wrestler, bool isLocked);

private:
    void AddCard(const WrestlerPtr& wrestler, bool isOpponent, int slot);

    Ref<SceneObject> cards, ownCards, opponentCards;
    TemplateRef<CharacterBladeScript> cardTemplate;

    std::vector<WrestlerPtr> assigned;
    std::vector<std::string> selectedIds;
    /// An opener that has passed this hears the choice in place of the line-up screen.
    std::optional<Callback<WrestlerPtr>> selector;
    /// Without this, the slot is the one that the line-up screen has selected.
    std::optional<int> slotIndex;
    int ownCardCount = 0;
    bool isForFightCard = false;
};
