#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "frontend/sidebar/Sidebar.h"
#include "store/offers/OffersDataManager.h"
#include "ui/framework/screens/UIManager.h"

namespace {

/// The column stands this much lower while a fight card is played.
constexpr float fightCardOffset = 28;

/// The column of links at the side of the map. It follows the offers.
class PVESidebarController : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, links);
    }

    void OnEnable() override {
        if (const Ref<OffersDataManager> offers = OffersDataManager::Instance())
            offers->offersChanged.Connect(this, &PVESidebarController::ResetLinkData);
        const bool isOnFightCard = static_cast<bool>(UIManager::Instance()->GetScreen("frontEnd_fight_card_hub"));
        links->GetRect().SetAnchoredPosition({0, isOnFightCard ? -fightCardOffset : 0});
    }

private:
    void ResetLinkData() { links->LoadSidebarLinkButtons(); }

    Ref<Sidebar> links;
};
COMPONENT(PVESidebarController);

}  // namespace
