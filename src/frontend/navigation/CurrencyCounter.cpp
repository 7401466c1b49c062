/*
 * Shows an amount or the sign for no limit, and remembers the last amount so that repeated calls
 * cost little.
 */
#include "frontend/navigation/CurrencyCounter.h"

#include "core/text/FillText.h"
#include "core/text/TextFormat.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(CurrencyCounter);

namespace {

constexpr int firstTruncatedAmount = 1'000'000;

}  // namespace

void CurrencyCounter::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, icon, timer, label, infiniteMark, popTween);
}

void CurrencyCounter::Show(int amount) {
    // `shown` starts empty, which equals no number, so the first call writes the label even for 0.
    if (std::exchange(shown, amount) == amount) return;
    // 999999 is still written in full; 1000000 is the first to be shortened.
    label->SetText(amount < firstTruncatedAmount ? TextValue(amount).text
                                                 : EngineUtils::FormatTruncateLargeNum(amount));
}

void CurrencyCounter::SetInfinite(bool isInfinite) {
    label->GetObject().SetActive(!isInfinite);
    infiniteMark->SetActive(isInfinite);
}

void CurrencyCounter::Pop() {
    popTween->Play();
}
