#include "loot/rules/SSPreviewList.h"

#include "core/time/ServerClock.h"
#include "loot/tables/GachaEventData.h"
#include "superstars/tables/WrestlerData.h"
#include "superstars/tables/looks/SkinData.h"
#include "support/DemoTables.h"
#include "support/TextTables.h"

namespace {

using testing::ElementsAre;

/// The demo's superstars and loot machines.
class SSPreviewListTest : public testing::Test {
protected:
    /// "SS_owl 3 Skin_owl_Gala" for each entry.
    static std::vector<std::string> Describe(const std::vector<SSPreviewEntry>& entries) {
        std::vector<std::string> texts;
        for (const SSPreviewEntry& entry : entries) {
            const WrestlerData* form = entry.FindForm();
            texts.push_back(fmt::format("{} {}{}{}", entry.row.WrestlerGroupID, form ? form->Rarity : 0,
                                        entry.skin ? " " : "", entry.skin ? entry.skin->ID : ""));
        }
        return texts;
    }

    static void LoadRows(std::string rows) {
        SSPreviewDataManager& table = SSPreviewDataManager::Instance();
        table.Unload();
        struct OneTable : TableSource {
            std::string text;
            std::optional<std::string> ReadTable(std::string_view) const override { return text; }
        } source;
        source.text = std::move(rows);
        Tables::Load(table, source);
    }

    DemoTables tables;
    const Hold clock = QZUtils::HoldDeviceClock([] { return *QZUtils::TryParseDateTime("2030-06-01 12:00"); });
};

TEST_F(SSPreviewListTest, TheFirstRunningSetIsShownWhole) {
    constexpr char rows[] = R"([{{"ID": "1", "WrestlerGroupID": "SS_oma"}},
        {{"ID": "2", "WrestlerGroupID": "SS_comet", "SetID": "A", "Stars": 9}},
        {{"ID": "3", "WrestlerGroupID": "SS_comet", "SetID": "A", "StartTime": "2030-01-01", "EndTime": "{}",
          "Stars": 3, "DeepLink": "dat.action.gacha/PremiumGacha"}},
        {{"ID": "4", "WrestlerGroupID": "SS_yeti", "SetID": "B", "StartTime": "2030-01-01", "EndTime": "{}"}},
        {{"ID": "5", "WrestlerGroupID": "SS_diva", "DeepLink": "PremiumGacha"}}])";
    LoadRows(fmt::format(fmt::runtime(rows), "2031-01-01", "2031-01-01"));
    EXPECT_THAT(Describe(SSPreviewList::GetAdvertised(true)), ElementsAre("SS_comet 3 Skin_comet_Gala"));
    LoadRows(fmt::format(fmt::runtime(rows), "2030-02-01", "2031-01-01"));
    EXPECT_THAT(Describe(SSPreviewList::GetAdvertised(true)), ElementsAre("SS_yeti 1"));
    LoadRows(fmt::format(fmt::runtime(rows), "2030-02-01", "2030-02-01"));
    EXPECT_THAT(Describe(SSPreviewList::GetAdvertised(true)), ElementsAre("SS_oma 1", "SS_diva 1"));
    LoadRows("[]");
    EXPECT_THAT(SSPreviewList::GetAdvertised(true), testing::IsEmpty());
    EXPECT_THAT(Describe(SSPreviewList::GetAdvertised(false)), ElementsAre("SS_comet 2", "SS_yeti 2", "SS_diva 3"));
}

TEST_F(SSPreviewListTest, AMachineShowsWhomItFeaturesWithWhatTheTableSaysOfHim) {
    const GachaEventDataManager& events = GachaEventDataManager::Instance();
    const std::vector<SSPreviewEntry> featured = SSPreviewList::GetFeatured(*events.GetData("MidnightMatinee"));
    EXPECT_THAT(Describe(featured), ElementsAre("SS_phantom 3", "SS_mothwing 3", "SS_owl 3"));
    for (const SSPreviewEntry& entry : featured) EXPECT_NE(entry.row.SalesText1, "") << entry.row.ID;
    EXPECT_THAT(Describe(SSPreviewList::GetFeatured(*events.GetData("PremiumGacha"))),
                ElementsAre("SS_owl 3 Skin_owl_Gala", "SS_diva 1 Skin_diva_Gala"));
    EXPECT_THAT(SSPreviewList::GetFeatured(*events.GetData("DailyGacha")), testing::IsEmpty());

    LoadRows(R"([{"ID": "1", "WrestlerGroupID": "SS_owl", "SetID": "Past", "StartTime": "2020-01-01",
                  "EndTime": "2030-01-01", "SalesText1": "Too late!"},
                 {"ID": "2", "WrestlerGroupID": "SS_owl", "SalesText1": "Hoo", "SalesText3": "hoo"}])");
    EXPECT_EQ(SSPreviewList::GetFeatured(*events.GetData("PremiumGacha"))[0].GetSalesText(), "Hoo\nhoo");
}

}  // namespace
