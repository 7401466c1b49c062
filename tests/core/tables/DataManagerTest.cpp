/*
 * Loads small tables from JSON text and checks how rows are stored, found, refused and released,
 * and in what order dependent tables are loaded. Each row is populated first and then passed to
 * OnDataAdded, while PostLoad sees the finished table, and an exception costs more the later it
 * comes: one row in the first two steps, the whole table in the last. Most cases use tables local
 * to the test, so no state is carried over through them.
 */
#include "core/tables/DataManager.h"

#include <gmock/gmock.h>

#include "core/tables/DataErrorLog.h"
#include "core/tables/ParamsDataManager.h"
#include "core/tables/RowReferences.h"
#include "engine/files/ReadFile.h"
#include "engine/files/TemporaryFolder.h"
#include "support/LogCapture.h"
#include "support/TextTables.h"

using testing::ElementsAre;

namespace {

struct BeltData : LoadableData {
    int cost = 0;
    JsonValue extras;

    void Populate(const JsonObject& row) override {
        ID = QZUtils::LoadString(row, "ID", "");
        cost = QZUtils::LoadInt(row, "Cost", 0);
        if (row.contains("Extras")) extras = row.at("Extras");
    }
};

// The using line opens AddDependency to the tests, which link tables from outside. The two hooks
// throw on chosen data to show what a failure at each step costs.
struct Belts : DataManager<Belts, BeltData> {
    explicit Belts(std::string fileName = "db_Belts.json", TableOptions options = {})
        : DataManager(std::move(fileName), options) {}
    using DataManager::AddDependency;

    void OnDataAdded(BeltData& row, const JsonObject&) override {
        if (row.cost < 0) Throw("a belt cannot pay its buyer");
        added.push_back(row.ID);
    }
    void PostLoad() override {
        if (ContainsKey("cursed")) Throw("cursed");
    }

    std::vector<std::string> added;
};

TEST(DataManager, FirstRowOfAnIdWinsAndAllStayInOrder) {
    Belts belts;
    belts.LoadText(R"([{"ID": "gold", "Cost": 1}, {"ID": "gold", "Cost": 2}, {"Cost": 3}])");

    EXPECT_EQ(belts.GetDataCount(), 3);
    EXPECT_EQ(belts.GetData("gold")->cost, 1);
    EXPECT_EQ(belts.GetData(1)->cost, 2);
    EXPECT_EQ(belts.GetIndex(belts.Find([](const BeltData& belt) { return belt.cost == 3; })), 2);
    EXPECT_EQ(belts.GetData(0)->GetParent(), &belts);
    // The hook ran for the first gold alone, not for its duplicate or for the row without an ID,
    // although both are stored and can be reached by index.
    EXPECT_THAT(belts.added, ElementsAre("gold"));

    // A position out of range gives null, but an unknown id throws unless the caller passes
    // AllowNull.
    EXPECT_FALSE(belts.GetData(-1) || belts.GetData(3) || belts.GetData("", AllowNull));
    EXPECT_THROW(belts.GetData("tin"), std::invalid_argument);
}

TEST(DataManager, AnUnknownIdIsNamedAndListedForASpreadsheet) {
    const LogCapture log;
    const TemporaryFolder folder;
    Belts belts;
    belts.LoadText(R"([{"ID": "gold"}])");
    ReportUnknownId(*belts.GetData("gold"), "tin", "db_Metals.json");
    DataErrorLog::SaveErrorLog(folder.GetPath());

    EXPECT_THAT(log.errors, ElementsAre(R"(db_Belts.json, row "gold": unknown id "tin")"));
    // The columns are the row, its table, the unknown id and the table that lacks it. Only the end
    // is compared, so lines listed earlier do not matter.
    EXPECT_THAT(ReadWholeFile(folder.GetPath() / "data_error_log.csv").value(),
                testing::EndsWith("\ngold,db_Belts.json,tin,db_Metals.json\n"));
}

TEST(DataManager, BrokenRowIsNamedAndCostsOnlyItself) {
    const LogCapture log;
    Belts belts;
    belts.LoadText(R"([{"ID": "tin", "Cost": "lots"}, 5, {"ID": "gold", "Cost": -1}, {"ID": "gold", "Cost": 4}])");

    // Rows are numbered from 1. The second is no object, so it has no ID to quote.
    EXPECT_THAT(log.errors, ElementsAre(R"(db_Belts.json, row 1 ("tin"): key "Cost": unreadable text: "lots")",
                                        "db_Belts.json, row 2: not a JSON object",
                                        R"(db_Belts.json, row 3 ("gold"): a belt cannot pay its buyer)"));
    EXPECT_EQ(belts.GetDataCount(), 1);
    // The refused gold of row 3 gives up its ID, so row 4 is not treated as a duplicate.
    EXPECT_EQ(belts.GetData("gold")->cost, 4);
}

TEST(DataManager, BrokenFileLeavesTheTableEmpty) {
    // In turn: no text, an object in place of an array, a cut-off array, and rows that are
    // readable but refused by PostLoad. The last has already stored its row, which must be gone
    // again after the failure.
    for (const char* text : {"", "{}", "[{", R"([{"ID": "cursed"}])"}) {
        const LogCapture log;
        Belts belts;
        EXPECT_THAT([&] { belts.LoadText(text); },
                    testing::ThrowsMessage<TableError>("Failed to Parse\nBlueprints/db_Belts.json"));
        EXPECT_FALSE(belts.IsLoaded() || belts.GetDataCount() > 0) << text;
    }
}

TEST(DataManager, OnlyARequiredTableMustExist) {
    const LogCapture log;
    const TextTables nothing;
    Belts optional;
    optional.Load(nothing);
    // An absent optional table is no error, but it does not count as loaded either, so IsLoaded
    // tells it from an empty one.
    EXPECT_FALSE(optional.IsLoaded());
    EXPECT_THROW(Belts("db_Belts.json", {.required = true}).Load(nothing), TableError);
}

TEST(DataManager, UnloadReachesUnregisteredTablesAndKeepsHeldRowsReadable) {
    Belts belts;
    // The long text needs memory of its own. A short one could sit inside the string object and
    // might still look right after being freed.
    belts.LoadText(R"([{"ID": "gold", "Extras": {"gems": "a text too long to be stored in place"}}])");
    const BeltData* held = belts.GetData("gold");

    // This table was never registered, yet UnloadAll reaches it. The row behind the held pointer
    // must survive both this and the reload.
    Tables::UnloadAll();
    EXPECT_FALSE(belts.IsLoaded() || belts.ContainsKey("gold") || belts.GetDataCount() > 0);
    belts.LoadText(R"([{"ID": "tin"}])");
    EXPECT_EQ(held->extras.at("gems"), "a text too long to be stored in place");
}

TEST(Tables, DependenciesComeFirstAndCirclesAreRefused) {
    Belts a, b, c, unlisted;
    a.AddDependency(c);
    a.AddDependency(unlisted);
    // b keeps its place and appears once though given twice. c moves ahead of a, which needs it,
    // and a dependency missing from the input is added.
    EXPECT_THAT(Tables::SortByDependencies({&b, &a, &c, &b}), ElementsAre(&b, &c, &unlisted, &a));

    // Now a needs c and c needs a, so no order exists.
    c.AddDependency(a);
    EXPECT_ANY_THROW(Tables::SortByDependencies({&a}));
}

TEST(Tables, ParametersAreTypedWithFallbacks) {
    struct Rules : ParamsDataManager<Rules> {
        Rules() : ParamsDataManager("db_Rules.json") {}
        void PostLoad() override {
            // Parameters are read while the table loads, so each LoadText call below writes this
            // text anew.
            read = fmt::format("{} {} {} {}", LoadFloat("a", 0), LoadBool("b", false), LoadInt("c", 7),
                               LoadString("d", "absent"));
        }
        std::string read;
    } rules;
    // "many" is no number and d has no value, so both fall back. The second load gives plain JSON
    // values, which read the same as text.
    rules.LoadText(R"([{"id": "a", "v": "2.5"}, {"id": "b", "v": "TRUE"}, {"id": "c", "v": "many"}, {"id": "d"}])");
    EXPECT_EQ(rules.read, "2.5 true 7 absent");
    rules.LoadText(R"([{"id": "a", "v": 2.5}, {"id": "b", "v": true}, {"id": "c", "v": 3}, {"id": "d", "v": 4}])");
    EXPECT_EQ(rules.read, "2.5 true 3 4");
}

}  // namespace
