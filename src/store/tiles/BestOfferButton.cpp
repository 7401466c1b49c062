#include "engine/scene/Component.h"
#include "engine/templates/Fields.h"
#include "store/IStoreEntrance.h"
#include "store/StoreConfirmModals.h"
#include "store/offers/OffersDataManager.h"
#include "store/rules/StoreTabs.h"

namespace {

/// Lets a button open the first offer of the store, or the store itself while there is none.
class BestOfferButton : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        ACTIONS(f, OnClickOffer);
    }

private:
    void OnClickOffer() {
        for (const OfferPtr& offer : OffersDataManager::Instance()->GetActiveOffers()) {
            if (IsOnShelf(*offer))
                return StoreConfirmModals::Show(StoreOrder::Of(offer), {}, {{ProposalLocationType::home, "offer"}});
        }
        Neighbour<IStoreEntrance>().ShowStore("");
    }
};

}  // namespace

COMPONENT(BestOfferButton);
