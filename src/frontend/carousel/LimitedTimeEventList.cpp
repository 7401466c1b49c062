#include "frontend/carousel/LimitedTimeEventList.h"

#include "core/text/TextFormat.h"
#include "core/util/RankedFunctions.h"
#include "engine/base/Guard.h"
#include "frontend/carousel/tables/EventCarouselData.h"
#include "frontend/links/DeepLinkManager.h"

namespace {

/// A card has room for so many prizes.
constexpr size_t prizesOnCard = 2;

RankedFunctions<LimitedTimeEventList::Source>& GetCardSources() {
    static RankedFunctions<LimitedTimeEventList::Source> sources;
    return sources;
}

}  // namespace

bool LimitedTimeEventList::Register(int rank, std::string_view name, Source source) {
    GetCardSources().emplace(std::pair(rank, name), source);
    return true;
}

std::string LimitedTimeEventList::DescribePrizes(const std::vector<RewardEntry>& prizes) {
    std::string text;
    for (size_t i = 0; i < std::min(prizes.size(), prizesOnCard); ++i) {
        const int count = prizes[i].GetItemCount();
        text += fmt::format("{}<sprite=\"{}\">", i == 0 ? "" : " ", prizes[i].GetIconPath());
        if (count > 1) text += " " + EngineUtils::FormatTruncateLargeNum(count);
    }
    return text;
}

void LimitedTimeEventList::Add(std::string_view carouselId, LimitedTimeEventItem item) {
    item.EventCarousel = EventCarouselDataManager::Instance().GetData(carouselId, AllowNull);
    if (!item.EventCarousel || !item.IsEventActive() || !DeepLinkManager::CanFollow(item.GetUri())) return;
    if (std::ranges::any_of(items, std::bind_front(&LimitedTimeEventItem::IsSameEvent, item))) return;
    std::vector<RewardEntry> prizes = item.EventCarousel->PrizeSlotOption1;
    std::ranges::copy(item.EventCarousel->PrizeSlotOption2, std::back_inserter(prizes));
    if (!prizes.empty()) item.prize = DescribePrizes(prizes);
    items.push_back(std::move(item));
}

std::vector<LimitedTimeEventItem> GetLimitedTimeEventList() {
    LimitedTimeEventList list;
    for (const auto& [place, source] : GetCardSources()) Guarded(nullptr, place.second, [&] { source(list); });
    std::ranges::stable_sort(list.items, {}, [](const auto& item) { return item.EventCarousel->Priority; });
    return std::move(list.items);
}
