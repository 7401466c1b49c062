#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "inventory/WeaponCache.h"
#include "inventory/WeaponRequests.h"
#include "inventory/rules/WeaponRules.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/tables/CurrencyData.h"
#include "resources/loading/ShowPicture.h"
#include "roster/SampleRoster.h"
#include "roster/tiles/WeaponTileScript.h"
#include "superstars/rules/WeaponItem.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/parts/PricePlate.h"

namespace {

/// The last question before "targetWeapon" consumes the weapons "consumeWeapons".
class WeaponUpgradeModalController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, list, imgWeapon, valImproveLv, valImproveDescription, upgradeButton);
        ACTIONS(f, OnClickUpgrade);
    }

    Routine PushRoutine(ScreenInfo info) override {
        targetWeapon = info.Get<WeaponPtr>("targetWeapon");
        consumed = info.Get<std::vector<WeaponPtr>>("consumeWeapons");
        Populate();
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    void Populate() {
        const WeaponImprovement plan = WeaponRules::PlanImprovement(*targetWeapon, consumed);
        ShowPicture(targetWeapon->Weapon->IconPath, imgWeapon);
        valImproveLv->SetText(
            WeaponCache::DescribeLevelStep(targetWeapon->Level(), plan.newLevel, plan.reachesMaxLevel));
        const CurrencyData& price = *CurrencyDataManager::Instance().GetData(CurrencyIds::SoftCurrency);
        valImproveDescription->SetText(
            FillText("!!WEAPON_IMPROVE_CONFIRM_WARN", {plan.cost,
                                                       {"weapon", QelLocalization::Get(targetWeapon->Weapon->Name)},
                                                       {"currency", price.CurrencyName(plan.cost)}}));
        upgradeButton->SetPrice(CurrencyIds::SoftCurrency, plan.cost);
        list->Show<WeaponTileScript>(
            consumed, [](WeaponTileScript& tile, const WeaponPtr& weapon) { tile.Populate({.weaponItem = weapon}); });
    }

    Routine OnClickUpgrade() {
        const ServerOp op = WeaponRequests::UpgradeWeapon(targetWeapon, consumed);
        co_await op->SendAndBlock();
        CloseScreen();
    }

    Ref<TileList> list;
    Ref<Image> imgWeapon;
    Ref<Label> valImproveLv, valImproveDescription;
    Ref<PricePlate> upgradeButton;

    WeaponPtr targetWeapon;
    std::vector<WeaponPtr> consumed;
};

ScreenInfo MakeModalSample() {
    const WeaponPtr guitar = SampleRoster::AddWeapons();
    const std::vector consumed{GRResourceData::Current().FindWeapon("Weapon_Chair_1"),
                               GRResourceData::Current().FindWeapon("Weapon_Guitar_3")};
    return ScreenInfo().Add("targetWeapon", guitar).Add("consumeWeapons", consumed);
}

}  // namespace

SCREEN("frontEnd_weapon_upgrade_modal", WeaponUpgradeModalController, MakeModalSample);
