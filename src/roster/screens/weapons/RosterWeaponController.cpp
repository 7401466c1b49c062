#include <algorithm>

#include "core/text/FillText.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "frontend/navigation/BottomMenuController.h"
#include "inventory/WeaponCache.h"
#include "inventory/rules/WeaponRules.h"
#include "profile/inventory/GRResourceData.h"
#include "roster/SampleRoster.h"
#include "roster/screens/WrestlerTab.h"
#include "roster/tiles/WeaponTileScript.h"
#include "superstars/rules/WeaponItem.h"
#include "superstars/rules/WrestlerClass.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/overlays/ToolTip.h"
#include "ui/framework/screens/ScreenInfo.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// The hub's weapon tab: the wrestler's weapon, and below it the player's other weapons of his class, which a tap
/// equips.
class RosterWeaponController : public WrestlerTab {
public:
    void Describe(Fields& f) override {
        WrestlerTab::Describe(f);
        FIELDS(f, panel, list, noOthers, valRequirement, manageButton, improveButton);
        ACTIONS(f, OnClickManageAll, OnClickImprove, OnImproveRefused, OnClickPlayLevel);
    }

private:
    void Refresh() override {
        const WeaponPtr weapon = wrestler->GetEquippedWeapon(true);
        const bool isOwned = weapon && !weapon->IsStockWeapon;
        panel->Show(weapon.get(), wrestler.get());
        improveButton->GetObject().SetActive(isOwned);
        improveButton->SetInteractable(isOwned && WeaponCache::GetImproveObstacle(*weapon).empty());

        const std::vector<WeaponPtr> others = GetOtherWeapons();
        manageButton->SetActive(!GRResourceData::Current().Weapons.empty());
        noOthers->SetActive(others.empty());
        list->GetObject().SetActive(!others.empty());
        valRequirement->SetText(others.empty() ? "" : DescribeRequirement(others));
        list->Show<WeaponTileScript>(others, [this](WeaponTileScript& tile, const WeaponPtr& other) {
            tile.Populate({.weaponItem = other, .OnTapCallback = {this, &RosterWeaponController::OnWeaponTileTapped}});
        });
    }

    void OnFocus() override { Refresh(); }

    std::vector<WeaponPtr> GetOtherWeapons() const {
        std::vector<WeaponPtr> weapons;
        for (const auto& [uniqueId, weapon] : GRResourceData::Current().Weapons) {
            if (WeaponRules::FitsClass(*weapon, *wrestler) && !wrestler->HasEquippedWeapon(*weapon))
                weapons.push_back(weapon);
        }
        WeaponListing().Sort(weapons);
        return weapons;
    }

    std::string DescribeRequirement(const std::vector<WeaponPtr>& weapons) const {
        const auto [lowest, highest] = std::ranges::minmax(weapons, {}, &WeaponItem::Level);
        std::string levels = std::to_string(lowest->Level());
        if (highest->Level() > lowest->Level()) levels += fmt::format("-{}", highest->Level());
        return FillText("!!TAB_WEAPON_EQUIP_REQUIREMENT",
                        {{"class", WrestlerClass::GetClassName(wrestler->Form->GetCharacterClass())}, {"lv", levels}});
    }

    void OnWeaponTileTapped(WeaponPtr weapon) {
        WeaponCache::MarkSeen(*weapon);
        list->Refresh();
        WeaponCache::Equip(wrestler, weapon, {panel.Get(), &WeaponPanel::PlayGain});
    }

    void OnClickManageAll() { WeaponCache::OpenWeaponCachePopup(wrestler->GetEquippedWeapon()); }
    void OnClickImprove() { WeaponCache::OpenWeaponCachePopup(wrestler->GetEquippedWeapon(), WeaponMenuMode::IMPROVE); }

    /// Weapons are won there.
    void OnClickPlayLevel() { BottomMenuController::Instance()->OnClickPlayButton(); }

    void OnImproveRefused() {
        ToolTip::Explain(improveButton->GetObject(), WeaponCache::GetImproveObstacle(*wrestler->GetEquippedWeapon()));
    }

    Ref<WeaponPanel> panel;
    Ref<TileList> list;
    Ref<SceneObject> noOthers, manageButton;
    Ref<Label> valRequirement;
    Ref<Button> improveButton;
};

ScreenInfo MakeRosterWeaponSample() {
    SampleRoster::AddWeapons();
    return ScreenInfo().Add("wrestler", GRResourceData::Current().GetWrestler("CH_comet"));
}

}  // namespace

SCREEN("frontEnd_roster_weapon", RosterWeaponController, MakeRosterWeaponSample);
