// Starts what the game shows only now and then.

#include "core/time/ServerClock.h"
#include "devtools/menu/DebugPage.h"
#include "engine/scene/LiveComponents.h"
#include "engine/scene/Transform.h"
#include "frontend/carousel/LiveEventAdvertisementTileScript.h"
#include "frontend/home/HomeChests.h"
#include "frontend/home/MainMenuStackRoot.h"
#include "frontend/loading/ScreenFades.h"
#include "loot/evolution/EvoSequenceController.h"
#include "loot/flights/ItemTravelManager.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/tables/CurrencyData.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

// Each reward flies from the travel manager's own place to the target that the manager names for
// its id: 8 pieces of soft currency, 1 of hard currency and 2 stars.
void FlyRewards() {
    const Ref<ItemTravelManager> flights = ItemTravelManager::Instance();
    const std::pair<std::string_view, int> rewards[] = {
        {CurrencyIds::SoftCurrency, 8}, {CurrencyIds::HardCurrency, 1}, {"PresentationStarCurrency", 2}};
    for (const auto& [id, count] : rewards) {
        flights->AddRewards(id, count, flights->GetTransform().GetPosition(),
                            flights->GetDesTransform(id)->GetTransform().GetPosition());
    }
}

void Fade() {
    const Ref<ScreenFadeController> fade = ScreenFadeController::Instance();
    // The black fade is taken back as soon as it completes, whatever its outcome, so the scene
    // does not stay dark.
    fade->ShowBlackFade(Completion(&*fade, [fade](Outcome) { fade->HideBlackFade(); }));
}

/// The cards of home's carousel count down to the end of what they advertise. Then they look again what is on.
void EndEventsSoon() {
    for (const Ref<LiveEventAdvertisementTileScript>& card : FindAll<LiveEventAdvertisementTileScript>()) {
        // The item is a copy, so the new end reaches the card only through `Populate`. At 12:00:00
        // server time the card counts down to 12:00:10.
        LimitedTimeEventItem item = card->GetItem();
        item.end = QZUtils::ServerTimeUtc() + std::chrono::seconds(10);
        card->Populate(item);
    }
}

std::vector<DebugItem> ListPresentations() {
    const WrestlerPtr wrestler = GRResourceData::Current().GetCurrentWrestler();
    const std::string nobody = wrestler ? "" : "The player has no wrestler.";
    // Without a wrestler the test stops before it reads `Form` and leaves this text empty. So at
    // most one of the two reasons shows up in `nobody + neverPromoted`.
    const std::string neverPromoted = wrestler && wrestler->Form->Rarity < 2 ? "The chosen wrestler has one star." : "";
    // The mode is copied into the action, which runs long after this function has returned.
    const auto present = [](EvoSequenceMode mode) {
        return [mode] { EvoSequenceController::StartEvoEnhanceSequence(nullptr, mode); };
    };
    // The third value is the reason why an item does not apply at the moment, and it is empty when
    // there is none. `Fade` and the chest's item use their objects without a test of their own, so
    // they rely on it.
    return {{"Activation", present(EvoSequenceMode::Activate), nobody, true},
            {"Promotion", present(EvoSequenceMode::Promote), nobody + neverPromoted, true},
            {"Flying rewards", FlyRewards, "", true},
            {"Stars for the chest", [] { FindFirst<HomeChests>()->DemonstrateStars(); },
             MainMenuStackRoot::IsTop() ? "" : "Only at home.", true},
            {"Fade to black", Fade, ScreenFadeController::Instance() ? "" : "This scene has no fade.", true},
            {"End of events", EndEventsSoon, "", true}};
}
DEBUG_PAGE("Presentations", ListPresentations);

}  // namespace
