/*
 * Times how long 130 generated JSON tables, about 20 MB together, take to become typed and indexed
 * rows, against parsing the same texts alone. The texts are all written before the first
 * measurement, so both passes read identical input. The loading pass hands each text to a table of
 * its own, which fills one row object per JSON object. The goal is a ratio, so it depends less on
 * the speed of the machine.
 */
#include <deque>

#include "Figure.h"
#include "core/tables/DataManager.h"

namespace {

constexpr size_t tableCount = 130;
constexpr size_t totalBytes = 20'000'000;

/// A row as the game's larger tables have them: texts, numbers, numbers written as text, flags and a list.
struct MoveData : LoadableData {
    std::array<std::string, 4> texts;
    std::array<int, 6> numbers{};
    std::array<float, 3> shares{};
    bool isFinisher = false;
    std::vector<int> costs;

    void Populate(const JsonObject& row) override {
        using namespace QZUtils;
        ID = LoadString(row, "ID");
        texts = {LoadString(row, "Name", ""), LoadString(row, "Description", ""), LoadString(row, "Icon", ""),
                 LoadString(row, "Script", "")};
        // The rows written below cover several paths of LoadInt: Damage is a number, Turns is the
        // text "2", Cooldown is an empty text, and Absent is in no row, so its default is used.
        numbers = {LoadInt(row, "Damage", 0), LoadInt(row, "Rarity", 0),   LoadInt(row, "Turns", 0),
                   LoadInt(row, "Level", 0),  LoadInt(row, "Cooldown", 0), LoadInt(row, "Absent", 0)};
        shares = {LoadFloat(row, "Growth"), LoadFloat(row, "Chance"), LoadFloat(row, "Speed")};
        isFinisher = LoadBool(row, "Finisher", false);
        costs = LoadList<int>(row, "Costs");
    }
};

struct Moves : DataManager<Moves, MoveData> {
    Moves() : DataManager("db_Moves.json") {}
};

std::string WriteTable(size_t table) {
    std::string text;
    // The limit is 20,000,000 / 130 = 153,846 bytes. A row is added while the text is shorter, so
    // a table passes the limit by less than one row and the closing bracket. At least one row is
    // written, which is what opens the array.
    for (int row = 0; text.size() < totalBytes / tableCount; ++row) {
        text += row == 0 ? '[' : ',';
        text += fmt::format(
            R"({{"ID":"Move_{0}_{1}","Name":"!!MOVE_NAME_{1}","Description":"!!MOVE_DESCRIPTION_{0}_{1}",)"
            R"("Icon":"icons/moves/slam_{1}","Script":"DestroyRow","Damage":{2},"Rarity":3,"Turns":"2","Level":{1},)"
            R"("Cooldown":"","Growth":1.25,"Chance":"0.35","Speed":2,"Finisher":false,"Costs":[4,8,12,20]}})",
            table, row, row * 37);
    }
    return text + ']';
}

}  // namespace

FIGURES(LoadingTables) {
    std::vector<std::string> texts;
    for (size_t table = 0; table < tableCount; ++table) texts.push_back(WriteTable(table));

    const double parsing = MeasureSeconds([&] {
        for (const std::string& text : texts) benchmark::DoNotOptimize(boost::json::parse(text));
    });
    const double loading = MeasureSeconds([&] {
        // A deque builds each table in place and does not move the earlier ones as it grows. The
        // tables die inside the measured function, so freeing them counts too.
        std::deque<Moves> tables;
        for (const std::string& text : texts) tables.emplace_back().LoadText(text);
    });
    Figure{"20 MB of tables in 130 files, typed and indexed",
           loading * 1000,
           "ms",
           "parsing alone",
           parsing * 1000,
           "at most 2.5 times",
           loading <= 2.5 * parsing}
        .Print();
}
