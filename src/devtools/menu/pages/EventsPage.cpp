/*
 * Lists tools for events: a switch for placeholder standings, a line-up filled with all wrestlers,
 * and a reset for each fight card. Items that cannot be used now stay in the list with an
 * obstacle, which the menu shows instead of running them.
 */
#include "devtools/menu/DebugPage.h"
#include "engine/scene/World.h"
#include "modes/events/rules/PlaceholderStandings.h"
#include "modes/fightcards/FightCardManager.h"
#include "modes/lineup/LineupHubScreen.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/WrestlerData.h"
#include "ui/framework/screens/UIManager.h"

namespace {

/// Whom the player does not have cannot enter, but he can be looked at.
void FillFromAllWrestlers() {
    std::vector<WrestlerPtr> everybody;
    for (const WrestlerData* form : WrestlerDataManager::Instance().GetDatabase())
        everybody.push_back(std::make_shared<WrestlerItem>(*form));
    // Needs a line-up as the top screen. The obstacle below ensures it, as the menu checks it
    // again right before the run.
    UIManager::Instance()->TopScreen().As<LineupHubScreen>()->FillFrom(std::move(everybody));
}

std::vector<DebugItem> ListEventTools() {
    // The item keeps this reference and flips the service's own flag, so the name changes with the
    // next listing.
    PlaceholderStandings& placeholders = WorldService<PlaceholderStandings>();
    const bool hasLineup = bool(UIManager::Instance()->TopScreen().As<LineupHubScreen>());
    std::vector<DebugItem> items{
        {placeholders.isOn ? "Full leaderboards: on" : "Full leaderboards: off",
         [&placeholders] { placeholders.isOn = !placeholders.isOn; }},
        {"Line-up of all wrestlers", FillFromAllWrestlers, hasLineup ? "" : "Open a line-up first.", true}};
    const Ref<FightCardManager> manager = FightCardManager::Instance();
    // Without a manager the loop gets an empty list, so the page still shows the tools above.
    for (const FightCardPtr& card : manager ? manager->GetCards() : std::vector<FightCardPtr>()) {
        // The function holds its own copies of the manager's reference and the card's pointer, as
        // it runs after the loop has ended.
        items.push_back({"Reset " + card->data.ID, [manager, card] { manager->Exit(card, {}); },
                         card->IsJoined() ? "" : "The player has not entered it."});
    }
    return items;
}
DEBUG_PAGE("Events", ListEventTools);

}  // namespace
