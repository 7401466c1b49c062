#include "frontend/carousel/LiveEventAdvertisementTileScript.h"

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "core/util/ElementAt.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "frontend/carousel/tables/EventCarouselData.h"
#include "resources/loading/ShowPicture.h"
#include "store/tiles/SaleLabels.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/parts/Countdown.h"

namespace {

void FillSample(LiveEventAdvertisementTileScript& tile) {
    tile.Populate({.EventCarousel = EventCarouselDataManager::Instance().GetData("Spotlight"),
                   .name = "!!EVENT_SPOTLIGHT",
                   .description = "!!EVENT_SPOTLIGHT_DESC",
                   .picture = "UI/RBE/spotlight",
                   .end = QZUtils::ServerTimeUtc() + std::chrono::hours(53),
                   .score = 1250,
                   .goal = 2000,
                   .prize = "<sprite=\"currency/diamond\"> 50 <sprite=\"currency/coin\"> 12.5K"});
}

}  // namespace

SCREEN("frontEnd_live_event_advert", LiveEventAdvertisementTileScript, FillSample);

void LiveEventAdvertisementTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, eventName, description, timer, logos, textures, extraImages, starbursts, progressFill, progressText);
    FIELDS(f, prize, originalPrice, promotion, facts);
    ACTIONS(f, OnClickAdButton);
}

void LiveEventAdvertisementTileScript::Populate(const LimitedTimeEventItem& newItem) {
    const bool hasOtherPictures = newItem.EventCarousel != item.EventCarousel || newItem.picture != item.picture;
    item = newItem;
    eventName->SetTemplateText(item.GetName());
    if (description) description->SetTemplateText(item.GetDescription());
    timer->GetObject().GetParent()->SetActive(item.end.has_value());
    if (item.end) timer->Start(*item.end);
    SaleLabels::ShowOnParent(*prize, item.prize);
    SaleLabels::ShowOnParent(*originalPrice, item.originalPrice);
    SaleLabels::ShowOnParent(*promotion, item.promotion);
    facts->SetActive(item.end || !item.prize.empty());

    progressFill->GetObject().SetActive(item.goal > 0);
    if (item.goal > 0) {
        progressFill->SetFillAmount(static_cast<float>(item.score) / static_cast<float>(item.goal));
        progressText->SetText(FillText("{0} / {1}", {item.score, item.goal}));
    }
    if (hasOtherPictures) ShowPictures();
}

void LiveEventAdvertisementTileScript::ShowPictures() {
    const EventCarouselData& row = *item.EventCarousel;
    for (size_t i = 0; i < logos.size(); ++i) {
        logos[i]->SetColor(row.BGColor.value_or(Color::White()));
        ShowPicture(ElementAt(row.Logos, i), logos[i]);
    }
    for (size_t i = 0; i < textures.size(); ++i) ShowPicture(ElementAt(row.Textures, i), textures[i]);
    for (size_t i = 0; i < std::min(extraImages.size(), row.ExtraImages.size()); ++i) {
        const std::string& own = row.ExtraImages[i];
        ShowPicture(own.empty() && i == 0 && row.Textures.empty() ? item.picture : own, extraImages[i]);
    }
    for (size_t i = 0; i < starbursts.size(); ++i) {
        const std::string& key = ElementAt(row.StarburstText, i);
        const std::string text = key.empty() ? "" : QelLocalization::Get(key);
        SaleLabels::ShowOnParent(*starbursts[i], ReplaceAll(text, "<Percent>", ElementAt(row.StarburstNum, i)));
    }
}

void LiveEventAdvertisementTileScript::OnClickAdButton() {
    item.JumpToEvent();
}
