#include "loot/tiles/GachaTileScript.h"

#include "core/params/MiscParams.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "loot/gacha/GachaManager.h"
#include "loot/rules/GachaDropTable.h"
#include "loot/tables/GachaFeaturedItem.h"
#include "profile/SamplePlayer.h"
#include "profile/account/GRPlayerData.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/tables/CurrencyData.h"
#include "resources/loading/ShowPicture.h"
#include "store/tiles/SaleLabels.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/PosterData.h"
#include "ui/framework/menus/StackBubble.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/parts/Countdown.h"

namespace {

std::string WriteStars(int count) {
    std::string text;
    for (int i = 0; i < count; ++i) text += "<sprite=\"shapes/star\">";
    return text;
}

/// The first featured superstar with his stars, and the talent that he can reach.
std::string DescribeSuperstar(const GachaEventData& event) {
    const std::optional<GachaFeaturedItem> featured = event.GetFeaturedItem(0);
    const PosterData* poster = featured ? featured->item.Poster : nullptr;
    if (!poster || !poster->WrestlerToRecruit) return "";
    WrestlerItem best(*poster->WrestlerToRecruit);
    const std::string talent = QelLocalization::GetFormattedNumber(best.MaxOutWrestler());
    return fmt::format("{} {} <sprite=\"icons/talent\">{}", best.Form->Name(), WriteStars(best.Form->Rarity), talent);
}

void FillSample(GachaTileScript& tile) {
    MakeSamplePlayer();
    tile.Populate({{GachaEventDataManager::Instance().GetData("MidnightMatinee"), true, true}, true});
}

void FillFreeSample(GachaTileScript& tile) {
    MakeSamplePlayer();
    tile.Populate({{GachaEventDataManager::Instance().GetData("DailyGacha"), true, false}});
}

}  // namespace

SCREEN("gacha_poster_tile", GachaTileScript, FillSample);
SCREEN("gacha_card_tile", GachaTileScript, FillSample);
SCREEN("gacha_free_tile", GachaTileScript, FillFreeSample);

void GachaTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, columns, gachaArt, gachaName, gachaDesc, secondarySticker, expirationTime, stackSpawner, rarityRange);
    FIELDS(f, currencyIcon, currencyAmount, superstar);
}
MAY_BE_LEFT_OUT(GachaTileScript, gachaDesc, secondarySticker, rarityRange, superstar);

void GachaTileScript::ShowStarRange(Label& label, const GachaEventData& event) {
    constexpr int mostStars = 6;
    const auto range = GachaDropTable::GetStarRange(event);
    std::string text;
    if (range && range->min >= 1 && range->max <= mostStars) text = WriteStars(range->min);
    if (!text.empty() && range->max > range->min) text += " – " + WriteStars(range->max);
    SaleLabels::ShowOnParent(label, text);
}

void GachaTileScript::Populate(const GachaTileData& tile, Callback<> timeIsUp) {
    data = tile;
    const GachaEventData& event = *data.eventStatus.Event;
    GetObject().SetName(event.ID);
    ShowPicture(event.GachaArt, gachaArt);
    gachaName->SetText(event.HideTitle ? "" : QelLocalization::Get(event.Name));
    if (gachaDesc) gachaDesc->SetText(QelLocalization::Get(event.Description));
    if (secondarySticker)
        SaleLabels::ShowOnParent(*secondarySticker,
                                 QelLocalization::Get(data.isNew ? "!!NEW" : event.SecondarySticker));
    if (rarityRange) ShowStarRange(*rarityRange, event);
    ShowTime(std::move(timeIsUp));
    ShowCurrency();
    if (superstar) SaleLabels::ShowOnParent(*superstar, DescribeSuperstar(event));
}

bool GachaTileScript::IsFreeBox() const {
    return GachaManager::IsFreeBox(*data.eventStatus.Event);
}

bool GachaTileScript::IsFreeNow() const {
    return IsFreeBox() && (GRPlayerData::Current().CheckDailyGachaTokenAvailability() ||
                           GRResourceData::Current().GetCurrencyAmount(MiscParams::DailyGachaCurrencyName()) > 0);
}

void GachaTileScript::ShowTime(Callback<> timeIsUp) {
    const GachaEventStatus& status = data.eventStatus;
    std::optional<DateTime> change;
    if (status.LimitedTimeGacha && !status.Event->HideTimer)
        change = status.Active ? status.Event->GetRun().end : status.Event->GetRun().start;
    if (IsFreeBox() && !IsFreeNow())
        change =
            QZUtils::ServerTimeUtc() + std::chrono::seconds(GRPlayerData::Current().GetDailyGachaTokenAvailableTime());

    expirationTime->GetObject().GetParent()->SetActive(change.has_value());
    change ? expirationTime->Start(*change, std::move(timeIsUp)) : expirationTime->Stop();
}

void GachaTileScript::ShowCurrency() {
    const CurrencyData* currency = data.eventStatus.Event->Currency;
    const auto count = [](std::string_view id) { return GRResourceData::Current().GetCurrencyAmount(id); };
    currencyAmount->GetObject().GetParent()->SetActive(currency && (!IsFreeBox() || IsFreeNow()));
    if (currency) {
        ShowPicture(currency->IconTexture, currencyIcon);
        currencyAmount->SetText(IsFreeBox() ? QelLocalization::Get("!!GACHA_FREE")
                                            : QelLocalization::GetFormattedNumber(count(currency->ID)));
    }
    stackSpawner->SetCount(data.isNew ? StackBubbleController::attention
                                      : GachaEventDataManager::GetFreeLootCount(data.eventStatus, count));
}
