/*
 * Stands between a player's wish to upgrade and the upgrade itself: one function settles the cost,
 * one asks for consent, and two write the texts for a need that is not met. The first two pass
 * control on through a callback, which can run before they return.
 */
#include "roster/UpgradePrompts.h"

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/base/WhenDone.h"
#include "profile/PlayerInfoScript.h"
#include "roster/rules/UnlockCondition.h"
#include "store/Upsell.h"
#include "ui/framework/popups/SimplePopupController.h"

namespace {

void SetWarningOff(DisableWarningType type, bool isOff) {
    std::set<DisableWarningType>& disabled = GRPlayerData::Current().Settings.DisableWarnings;
    // Erasing first makes the set follow the toggle both ways. Each flip is saved at once, whether
    // or not the player then agrees to the warning.
    disabled.erase(type);
    if (isOff) disabled.insert(type);
    PlayerInfoScript::SaveGR();
}

}  // namespace

void UpgradePrompts::WhenAffordable(const std::string& currencyId, int cost, Callback<> pay) {
    UpsellJob{currencyId, cost}.Start(WhenDone(pay));
}

void UpgradePrompts::Warn(DisableWarningType type, std::string title, std::string body, Callback<> goOn) {
    if (GRPlayerData::Current().Settings.DisableWarnings.contains(type)) return goOn();
    SimplePopupController::Instance()->ShowWarning(
        {.title = std::move(title),
         .body = std::move(body),
         .positiveCallback = goOn,
         .toggleCallback = [type](bool isOn) { SetWarningOff(type, isOn); }});
}

std::string UpgradePrompts::DescribeNeed(const UnlockCondition& condition) {
    const std::string need = condition.GetConditionText();
    return need.empty() ? QelLocalization::Get("!!LOCKED") : FillText("!!GEAR_REQUIREMENT", {need});
}

std::string UpgradePrompts::FormatHeld(int held, int needed) {
    // Holding just enough counts as enough: 4 / 5 is red, 5 / 5 is green.
    return fmt::format("<nobr><color={}>{}</color> / {}</nobr>", held < needed ? "red" : "greenShade",
                       QelLocalization::GetFormattedNumber(held), QelLocalization::GetFormattedNumber(needed));
}
