#include "roster/UpgradePrompts.h"

#include "core/text/QelLocalization.h"
#include "profile/inventory/GRResourceData.h"
#include "store/IStore.h"
#include "ui/framework/overlays/UIToolTipController.h"

void UpgradePrompts::WhenAffordable(const std::string& currencyId, int cost, Callback<> pay) {
    if (GRResourceData::Current().GetCurrencyAmount(currencyId) >= cost) return pay();
    Neighbour<IStore>().StartUpsell({.currencyId = currencyId, .amountCost = cost}, Completion([pay](Outcome outcome) {
                                        if (outcome == Outcome::Done) pay();
                                    }));
}

void UpgradePrompts::Explain(SceneObject& target, std::string_view text) {
    UIToolTipController::Config config{.tailDirection = UIToolTipController::TailDirection::AutoUpDown};
    UIToolTipController::Instance()->Show(target, config, QelLocalization::Get(text), 400);
}

std::string UpgradePrompts::FormatHeld(int held, int needed) {
    return fmt::format("<nobr><color={}>{}</color> / {}</nobr>", held < needed ? "red" : "greenShade",
                       QelLocalization::GetFormattedNumber(held), QelLocalization::GetFormattedNumber(needed));
}
