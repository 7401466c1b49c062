#pragma once

#include "core/tables/ContentFolder.h"
#include "core/time/ServerClock.h"
#include "profile/PlayerInfoScript.h"
#include "services/analytics/rules/GRAnalyticsTransaction.h"
#include "superstars/rules/WrestlerItem.h"
#include "support/PlayTest.h"
#include "support/TextTables.h"

/// The demo tables whose gates are on, for as long as this lives. As a base before the fixture's world, it outlives
/// that.
struct WantedDemoTables {
    WantedDemoTables() { Tables::LoadAll(ContentFolder::Demo()); }

    TextTables emptiedAtTheEnd;
};

/// A play test with the demo tables and a player who owns nothing. No profile was loaded, so none is saved.
class ProfileTest : WantedDemoTables, public PlayTest {
public:
    /// The managers of the profile, as a template's node.
    static constexpr char managers[] =
        R"({"components": ["PlayerInfoScript", "StackCountManager", "NewSkinsStackManager"]})";

protected:
    static JsonObject MakeRecord(std::string_view wrestlerId) { return WrestlerItem(wrestlerId).ToServerRecord(); }

    /// Does what the server's list of these superstars would.
    void ReceiveRoster(std::initializer_list<std::string_view> wrestlerIds) {
        JsonArray records;
        for (const std::string_view id : wrestlerIds) records.push_back(MakeRecord(id));
        inventory.DeserializeWrestlers(records);
    }

    void Give(const std::string& currencyId, int amount) {
        inventory.AddCurrencyToInventoryLocal(currencyId, amount, GRAnalyticsTransaction::IGNORE);
    }

    /// The server's clock, in Unix seconds. It stands still until the test moves it.
    int64_t now = 1'900'000'000;
    Hold clock = QZUtils::HoldDeviceClock([this] { return QZUtils::EpochToDateTime(now); });
    PlayerInfoScript& player = *Build(managers)->GetComponent<PlayerInfoScript>();
    GRPlayerData& account = player.SaveData.PlayerData;
    GRResourceData& inventory = player.SaveData.ResourcesData;
};
