#include "battle/board/view/marks/GemDamageIndicator.h"

#include "battle/board/view/effects/RisingNumber.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"

COMPONENT(GemDamageIndicator);

void GemDamageIndicator::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, amount, damageColor, healColor, boostLevelFontSizes);
}

void GemDamageIndicator::Show(int damageOrHeal) {
    amount->SetColor(GetKind(damageOrHeal) == Kind::Heal ? healColor : damageColor);
    GetComponent<RisingNumber>()->Add(std::abs(damageOrHeal));
}

void GemDamageIndicator::SetTextBoostLevel(BoostLevel level) {
    amount->SetFontSize(boostLevelFontSizes[static_cast<size_t>(level)]);
}
