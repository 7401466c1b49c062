#include "inventory/WeaponCache.h"

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/scene/World.h"
#include "inventory/WeaponRequests.h"
#include "inventory/rules/WeaponRules.h"
#include "profile/PlayerInfoScript.h"
#include "superstars/rules/WeaponItem.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/UIManager.h"

namespace {

void ShowRequirementError(const WrestlerItem& wrestler, const WeaponItem& weapon) {
    SimplePopupController::Instance()->ShowMessage(
        "!!WEAPON_EQUIP_REQUIREMENT_NOT_MET_TITLE",
        FillText("!!WEAPON_EQUIP_REQUIREMENT_NOT_MET_DESC", {wrestler.Form->Name(), weapon.Level()}));
}

void ShowEquipConfirmPrompt(const WrestlerItem& carrier, const WrestlerItem& wrestler, const WeaponItem& weapon,
                            PopupButtonCallback yes) {
    const std::string body =
        FillText("!!WEAPON_EQUIP_CONFIRM_DESC", {{"weapon", QelLocalization::Get(weapon.Weapon->Name)},
                                                 {"char1", carrier.Form->Name()},
                                                 {"char2", wrestler.Form->Name()}});
    SimplePopupController::Instance()->ShowPrompt({.title = "!!WEAPON_EQUIP_CONFIRM_TITLE",
                                                   .body = body,
                                                   .positiveCallback = std::move(yes),
                                                   .buttonText = "!!WEAPON_BUTTON_EQUIP",
                                                   .noButtonText = "!!BUTTON_CANCEL"});
}

Routine SendEquip(WrestlerPtr wrestler, WeaponPtr weapon, Callback<> equipped) {
    const ServerOp op = WeaponRequests::EquipWeapon(*wrestler, weapon);
    co_await op->SendAndBlock();
    if (op->succeeded) equipped();
}

}  // namespace

void WeaponCache::OpenWeaponCachePopup(WeaponPtr weapon, WeaponMenuMode mode) {
    UIManager::Instance()->QueuePush("frontEnd_weapon_cache",
                                     ScreenInfo().Add("equippedWeapon", std::move(weapon)).Add("startMode", mode));
}

void WeaponCache::Equip(const WrestlerPtr& wrestler, const WeaponPtr& weapon, Callback<> equipped) {
    const WrestlerPtr carrier = GRResourceData::Current().GetWrestlerWithWeapon(weapon.get());
    if (carrier == wrestler) return equipped();
    if (!WeaponRules::HasLevelFor(*weapon, *wrestler)) return ShowRequirementError(*wrestler, *weapon);

    const auto send = [=] { World::StartRoutine(SendEquip(wrestler, weapon, equipped)); };
    if (!carrier) return send();
    ShowEquipConfirmPrompt(*carrier, *wrestler, *weapon, send);
}

std::string_view WeaponCache::GetImproveObstacle(const WeaponItem& weapon) {
    if (weapon.AtMaxLevel()) return "!!WEAPON_AT_MAX_LEVEL";
    return GRResourceData::Current().Weapons.size() < 2 ? "!!WEAPON_NOTHING_TO_CONSUME" : "";
}

std::string WeaponCache::DescribeLevelStep(int level, int newLevel, bool isMax) {
    return FillText("!!WEAPON_IMPROVE_LV", {level, isMax ? QelLocalization::Get("!!MAX") : std::to_string(newLevel)});
}

void WeaponCache::MarkSeen(const WeaponItem& weapon) {
    PlayerTrackers& trackers = GRPlayerData::Current().Trackers;
    if (!trackers.IsWeaponNew(weapon.UniqueID)) return;
    trackers.SetWeaponNotNewStatus(weapon.UniqueID);
    PlayerInfoScript::SaveGR();
}
