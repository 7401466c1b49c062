// What the test controls of the game server can do.

#include "core/json/TextValues.h"
#include "core/time/ServerClock.h"
#include "core/util/Strings.h"
#include "devtools/menu/DebugMenu.h"
#include "devtools/screens/TempPopup.h"
#include "net/api/MessageHandlers.h"
#include "net/protocol/TestRecords.h"
#include "net/transport/PrivateServer.h"
#include "profile/tables/CurrencyData.h"
#include "superstars/tables/WrestlerData.h"

namespace {

using namespace std::chrono_literals;

// A press gives 10,000 of the soft currency, 500 of the hard one and 10 of any other.
int GetGiftSize(const CurrencyData& currency) {
    if (currency.ID == CurrencyIds::SoftCurrency) return 10'000;
    return currency.ID == CurrencyIds::HardCurrency ? 500 : 10;
}

// The answer comes as a message of its own, not as a result of `Give`. If the menu is gone by
// then, the text is dropped.
void OnDebugConsole(const DebugConsoleMessage& answer) {
    if (const Ref<DebugMenu> menu = DebugMenu::FindInstance()) menu->Tell(answer.text);
}
MESSAGE_HANDLER(OnDebugConsole);

/// The server knows more gifts than there are items: quests and levels that count as won, damage, letters.
void AskForCommand() {
    // This runs when the popup is answered, and 0 stands for "OK". The first word is the id and
    // the second the amount: "Level 5" gives 5, while "Level" alone gives 1. Cancelling or an
    // empty first word sends nothing.
    const auto send = [](int answer) {
        const std::vector<std::string> words = SplitTrimmed(TempPopup::Instance()->GetInputString(), ' ');
        if (answer != 0 || words[0].empty()) return;
        const int amount = words.size() > 1 ? QZUtils::ParseInvariantDefault<int>(words[1]) : 1;
        // An exception must not leave the popup's callback, so its text goes to the menu instead.
        try {
            PrivateServer::Get().Give(words[0], amount);
        } catch (const std::exception& error) {
            DebugMenu::Instance()->Tell(error.what());
        }
    };
    TempPopup::Instance()->ShowPopup("Tell the server what to give, and how many:", {"OK", "Cancel"},
                                     {DebugMenu::Instance().Get(), send}, DeveloperPrompt::Input{});
}

std::vector<DebugItem> ListGifts() {
    std::vector<DebugItem> items{{"Server console...", AskForCommand}};
    for (const CurrencyData* currency : CurrencyDataManager::Instance().GetDatabase()) {
        const int amount = GetGiftSize(*currency);
        // The name and the action share one amount, so an item that says "+500" gives 500. Both
        // values are copied, which keeps the action free of pointers into the table.
        items.push_back({fmt::format("{} +{}", currency->ID, amount),
                         [id = currency->ID, amount] { PrivateServer::Get().Give(id, amount); }});
    }
    // A wrestler is given without an amount, so the default of `Give` applies.
    for (const WrestlerData* wrestler : WrestlerDataManager::Instance().GetDatabase())
        items.push_back({wrestler->ID, [id = wrestler->ID] { PrivateServer::Get().Give(id); }});
    return items;
}
DEBUG_PAGE("Gifts", ListGifts);

// The time is read after the clock has moved, so the menu tells the new time and not the old one.
// A negative duration moves the clock back.
DebugItem MakeClockItem(std::string name, std::chrono::seconds forward) {
    return {std::move(name), [forward] {
                PrivateServer::Get().MoveClock(forward);
                DebugMenu::Instance()->Tell(fmt::format("It is {}.", QZUtils::ToIsoText(QZUtils::ServerTimeUtc())));
            }};
}

std::vector<DebugItem> ListClockTools() {
    // `MakeClockItem` takes whole seconds, so the difference is rounded first: 3599.6 seconds
    // become 3600, and the last item then moves the clock by -3600.
    const auto ahead = std::chrono::round<std::chrono::seconds>(QZUtils::GetServerTimeDiff());
    return {MakeClockItem("10 minutes later", 10min), MakeClockItem("1 hour later", 1h),
            MakeClockItem("8 hours later", 8h),       MakeClockItem("1 day later", 24h),
            MakeClockItem("7 days later", 7 * 24h),   MakeClockItem("Back to the real time", -ahead)};
}
DEBUG_PAGE("Clock", ListClockTools);

}  // namespace
