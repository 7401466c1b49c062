#pragma once

#include "engine/templates/Templates.h"
#include "roster/LineupHost.h"
#include "support/ProfileTest.h"
#include "ui/framework/input/QelTouchInputModule.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

/// A line-up screen that only notes what it is told.
class TestLineupScreen : public UIScreen, public LineupHost {
public:
    MatchMode mode = MatchMode::PVE;
    int selectedSlot = 1;
    std::string requirement;
    std::vector<WrestlerPtr> opponents;
    /// With any slots, the screen is the hub of a fight card, unless it is for PvP.
    std::vector<WrestlerPtr> lineup;
    std::vector<std::string> heard;

    MatchMode GetMatchMode() const override { return mode; }
    int GetSlotCount() const override { return 4; }
    int GetSelectedSlot() const override { return selectedSlot; }
    std::string GetSlotRequirement(int) const override { return requirement; }
    std::vector<WrestlerPtr> GetOpponents() const override { return opponents; }
    void OnBookButtonPressed(int slot) override { heard.push_back(fmt::format("book {}", slot)); }
    void OnLineupChanged() override { heard.push_back("changed"); }
    std::vector<WrestlerPtr> GetLineup() const override { return lineup; }
    void SetLineup(std::vector<WrestlerPtr> newLineup) override { lineup = std::move(newLineup); }
    bool IsFightCardHub() const override { return !lineup.empty() && mode != MatchMode::PVP; }
    void ShowLootConfirm(std::string names) override { heard.push_back("loot " + names); }
    void OpenHealthModal(WrestlerPtr wrestler, Ref<CharacterBladeScript>) override {
        heard.push_back("heal " + wrestler->Form->ID);
    }
};

/// A profile test with screens, sound, four wrestlers, and a line-up screen that it can open.
class LineupTest : public ProfileTest {
protected:
    LineupTest();

    WrestlerPtr Get(std::string_view key) const { return inventory.GetWrestlerBySSGroupID(fmt::format("SS_{}", key)); }
    static void Settle();
    static TestLineupScreen& OpenLineup();

    template <class Tile>
    Ref<Tile> Make(std::string_view shortName, Ref<SceneObject> parent = {}) {
        return Instantiate(UITemplates::RequireTemplateComponent<Tile>(shortName), parent ? parent : screen);
    }
};
