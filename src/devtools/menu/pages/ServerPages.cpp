// What the test controls of the game server can do.

#include "core/time/ServerClock.h"
#include "devtools/menu/DebugMenu.h"
#include "net/transport/PrivateServer.h"
#include "profile/tables/CurrencyData.h"
#include "superstars/tables/WrestlerData.h"

namespace {

using namespace std::chrono_literals;

int GetGiftSize(const CurrencyData& currency) {
    if (currency.ID == CurrencyIds::SoftCurrency) return 10'000;
    return currency.ID == CurrencyIds::HardCurrency ? 500 : 10;
}

std::vector<DebugItem> ListGifts() {
    std::vector<DebugItem> items;
    for (const CurrencyData* currency : CurrencyDataManager::Instance().GetDatabase()) {
        const int amount = GetGiftSize(*currency);
        items.push_back({fmt::format("{} +{}", currency->ID, amount),
                         [id = currency->ID, amount] { PrivateServer::Get().Give(id, amount); }});
    }
    for (const WrestlerData* wrestler : WrestlerDataManager::Instance().GetDatabase())
        items.push_back({wrestler->ID, [id = wrestler->ID] { PrivateServer::Get().Give(id); }});
    return items;
}
DEBUG_PAGE("Gifts", ListGifts);

DebugItem MakeClockItem(std::string name, std::chrono::seconds forward) {
    return {std::move(name), [forward] {
                PrivateServer::Get().MoveClock(forward);
                DebugMenu::Instance()->Tell(fmt::format("It is {}.", QZUtils::ToIsoText(QZUtils::ServerTimeUtc())));
            }};
}

std::vector<DebugItem> ListClockTools() {
    const auto ahead = std::chrono::round<std::chrono::seconds>(QZUtils::GetServerTimeDiff());
    return {MakeClockItem("10 minutes later", 10min), MakeClockItem("1 hour later", 1h),
            MakeClockItem("8 hours later", 8h),       MakeClockItem("1 day later", 24h),
            MakeClockItem("7 days later", 7 * 24h),   MakeClockItem("Back to the real time", -ahead)};
}
DEBUG_PAGE("Clock", ListClockTools);

}  // namespace
