#include "engine/scene/Component.h"
#include "engine/scene/ComponentClass.h"
#include "store/Upsell.h"
#include "store/rules/StoreTabs.h"
#include "ui/framework/popups/PopupNeighbours.h"
#include "ui/framework/screens/Screens.h"
#include "ui/framework/screens/UIManager.h"

namespace {

constexpr char storeName[] = "frontEnd_store";

ProposalContext ReadContext(const std::any& promptContext) {
    const auto* proposal = std::any_cast<PurchaseProposal>(&promptContext);
    if (!proposal) return {ProposalLocationType::store, "continue"};
    return {ParseEnum<ProposalLocationType>(proposal->location).value_or(ProposalLocationType::store),
            proposal->context};
}

/// Leads the shared popups and the top bar to the store. It is one of the session's services.
class StoreEntrance : public Component, public IStoreEntrance {
public:
    bool IsStoreOpen() const override { return UIManager::Instance()->IsOpen(storeName); }

    void ShowStore(std::string_view tab) override {
        const ScreenInfo info = ScreenInfo().Add("tab", ParseEnum<StoreTabType>(tab).value_or(StoreTabType::Offers));
        if (IsStoreOpen()) return UIManager::Instance()->GetScreen(storeName)->SetupFromCallback(info);
        Screens::Open(storeName, info);
    }

    void ShowCashPackOffer(int missing, std::string actionText, std::function<void()> onBought,
                           std::any promptContext) override {
        const Completion bought([onBought](Outcome outcome) {
            if (outcome == Outcome::Done && onBought) onBought();
        });
        Upsell::ShowCashPackOffer(missing, actionText.empty() ? UpsellJob().actionText : actionText, bought,
                                  ReadContext(promptContext));
    }
};

}  // namespace

COMPONENT(StoreEntrance);
