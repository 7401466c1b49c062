#pragma once

#include <gmock/gmock.h>

#include "core/time/DateTime.h"
#include "engine/base/Hold.h"
#include "superstars/rules/WrestlerItem.h"
#include "support/TextTables.h"

/// A player whose belongings a test sets directly.
struct TestOwner : IWrestlerOwner {
    int rank = 0;
    std::map<std::string, int, std::less<>> amounts;
    std::vector<WrestlerPtr> roster;
    std::vector<WeaponPtr> weapons;

    int GetRankLevel() const override { return rank; }
    int GetCurrencyAmount(std::string_view currencyID) const override;
    std::span<const WrestlerPtr> GetWrestlers() const override { return roster; }
    WeaponPtr FindWeapon(std::string_view uniqueID) const override;

    WrestlerItem& Recruit(std::string_view wrestlerID);
};

/// Three wrestlers with round numbers, one player and a clock that stands still. The tables are in the source file.
class SmallCastTest : public testing::Test {
protected:
    SmallCastTest();

    /// Loads all tables again, with one file replaced.
    void ReloadWith(std::string fileName, std::string json);
    static JsonObject Parse(std::string_view json) { return ParseJson(json).value().as_object(); }
    static WrestlerPtr Make(std::string_view wrestlerID) { return std::make_shared<WrestlerItem>(wrestlerID); }
    void Wait(int seconds) { now += std::chrono::seconds(seconds); }

    TextTables tables;
    DateTime now = std::chrono::sys_days(std::chrono::year(2030) / 1 / 1);
    Hold clock;
    TestOwner player;

private:
    void LoadTables();
};
