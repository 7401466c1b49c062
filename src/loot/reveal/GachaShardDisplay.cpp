#include "loot/reveal/GachaShardDisplay.h"

#include "core/text/QelLocalization.h"
#include "engine/ornaments/Bar.h"
#include "engine/ornaments/Stars.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "loot/rules/GachaRevealPlan.h"
#include "profile/tables/CurrencyData.h"
#include "roster/tiles/Portraits.h"
#include "roster/tiles/RarityStars.h"
#include "superstars/tables/SSGroupData.h"
#include "superstars/tables/WrestlerData.h"
#include "ui/framework/tweens/Ramp.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(GachaShardDisplay);

namespace {

constexpr float fillSeconds = 0.4f;

}  // namespace

void GachaShardDisplay::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, portrait, shardSlot, wrestlerName, stars, bar, count, readyMark, showTween, arriveTween, readyTween);
}

void GachaShardDisplay::Show(const GachaRevealItem& item) {
    const WrestlerData& form = *item.currentWrestlerData;
    ShowPortrait(portrait, form.SSGroup->PortraitTextureBig);
    wrestlerName->SetText(form.Name());
    SetRarityStars(*stars, item.numStars);
    ShowPortrait(shardSlot, form.ShardType ? form.ShardType->IconTexture : "");
    readyMark->SetActive(false);
    ShowCount(item, 0);
    GetObject().SetActive(true);
    showTween->Play();
}

void GachaShardDisplay::Hide() {
    GetObject().SetActive(false);
}

SceneObject& GachaShardDisplay::GetShardSlot() const {
    return shardSlot->GetObject();
}

void GachaShardDisplay::ShowCount(const GachaRevealItem& item, float share) {
    const auto shards = static_cast<float>(item.startingCounterValue) +
                        static_cast<float>(item.endingCounterValue - item.startingCounterValue) * share;
    std::string text = QelLocalization::GetFormattedNumber(std::lround(shards));
    if (item.totalCounterValue > 0) text += " / " + QelLocalization::GetFormattedNumber(item.totalCounterValue);
    count->SetText(text);
    bar->SetFillAmount(glm::mix(item.startingFillPercent, item.endingFillPercent, share));
}

Routine GachaShardDisplay::Fill(GachaRevealItem item) {
    arriveTween->Play();
    co_await Ramp(0, 1, fillSeconds, Callback<float>(this, [this, &item](float share) { ShowCount(item, share); }));
}

void GachaShardDisplay::ShowEnd(const GachaRevealItem& item) {
    ShowCount(item, 1);
}

void GachaShardDisplay::ShowReady(const GachaRevealItem& item) {
    if (item.canPromote) SetRarityStars(*stars, item.numStars + 1);
    readyMark->SetActive(true);
    readyTween->Play();
}
