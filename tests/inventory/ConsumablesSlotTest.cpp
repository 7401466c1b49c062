/*
 * Drives the consumables screen by taps and keys and compares what it shows with the selection
 * stored in the account. The fixture sets up the stock and the line-ups, and Open stores a
 * selection before it pushes the screen.
 */
#include "core/language/Language.h"
#include "core/params/MiscParams.h"
#include "support/LineupTest.h"

namespace {

using testing::ElementsAre;

constexpr char heal[] = "Consumable_Heal";
constexpr char glitter[] = "Consumable_Multiply";
/// Nobody of these line-ups has a green move for it to fill.
constexpr char useless[] = "Consumable_Fill_Green";

class ConsumablesSlotTest : public LineupTest {
protected:
    ConsumablesSlotTest() {
        Language::SwitchLanguage(LanguageCode::EN);
        // More than one fight allows, so that the amount owned, limit + 5, and the amount packed,
        // limit, show as different numbers.
        Give(heal, MiscParams::ConsumableUsageLimitPerType() + 5);
        Give(glitter, 2);
        Give(useless, 1);
        Give("Consumable_InMatch_Shuffle", 99);
        player.StateData.PlayerWrestlers = {Get("comet")};
        player.StateData.OpponentWrestlers = {Get("comet")};
    }

    void Open(std::vector<std::string> selection) {
        account.SelectedConsumableIDs = std::move(selection);
        UIManager::Instance()->QueuePush("frontEnd_consumables_slot", ScreenInfo().Add("PlayerWrestlerCount", 1));
        Settle();
    }
};

TEST_F(ConsumablesSlotTest, ATapPacksTheSelectedSlotButNothingTwiceAndNoMoreThanAFightAllows) {
    Open({"", "", glitter});
    const int limit = MiscParams::ConsumableUsageLimitPerType();
    // Three of the four kinds owned are listed, so index 3 is gone: the shuffles stay out despite
    // their 99. The tap on index 1 offers the glitter to another slot, but it already sits in the
    // third and the selection stays as it was.
    Play(fmt::format(R"(expect text description/Name "Empty pocket"
                        expect text scroller/Consumable[0]/amountText {}
                        expect gone scroller/Consumable[3]
                        tap scroller/Consumable[1])",
                     limit + 5));
    EXPECT_THAT(account.SelectedConsumableIDs, ElementsAre("", "", glitter));
    Play(fmt::format("tap Slot[2] \n tap scroller/Consumable[0] \n expect text Slot[2]/amountText {}", limit));
    EXPECT_THAT(account.SelectedConsumableIDs, ElementsAre("", "", heal));
    Play("wait exists scroller/Consumable[0]/EquipedObject \n expect gone scroller/Consumable[1]/EquipedObject");
}

TEST_F(ConsumablesSlotTest, LeavingWithSomethingUselessAsksFirstUnlessThatIsSwitchedOff) {
    Open({useless});
    // Back closes only the warning, and the player stays on the screen.
    Play(R"(expect text warningText contains "its colour"
            tap Continue
            wait exists "text:Dead weight"
            wait 0.5
            key Back
            wait gone "text:Dead weight"
            expect exists frontEnd_consumables_slot)");
    account.Settings.DisableWarnings.insert(DisableWarningType::Consumable);
    Play("tap Continue \n wait gone frontEnd_consumables_slot");
}

}  // namespace
