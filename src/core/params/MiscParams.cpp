/*
 * Loads the tuning table in two steps: the rows are first collected by key, then turned into plain
 * values and into the series built from several keys. The series depend on three of the plain
 * counts, so those are checked in between. Unloading empties all three stores.
 */
#include "core/params/MiscParams.h"

#include "engine/base/Log.h"

TABLE(MiscParams);

namespace {

template <class T, class Fallback>
T ReadPlain(const TuningRows& rows, std::string_view key, Fallback fallback) {
    // A list's fallback is itself comma-separated text. For other types, the type of the fallback,
    // not T, picks the overload of Read.
    if constexpr (std::is_same_v<T, MiscParams::TextList>) {
        return SplitTrimmed(rows.Read(key, fallback), ',');
    } else {
        return rows.Read(key, fallback);
    }
}

/// A count becomes a list of that length. One outside these bounds keeps its default.
void CheckCount(std::string_view key, int& count, int least, int fallback) {
    constexpr int most = 100;
    if (count >= least && count <= most) return;
    Log::Error("db_MiscParams.json, key \"{}\": must be from {} to {}, not {}", key, least, most, count);
    count = fallback;
}

}  // namespace

MiscParams::MiscParams() : DataManager("db_MiscParams.json", {.stage = TableStage::Early}) {}
MiscParams::~MiscParams() = default;

void MiscParams::ParseRows(const JsonArray& jsonRows) {
    if (jsonRows.empty()) return;
    // Rows are added to those already held, so a reload needs OnUnload first; otherwise its keys
    // would count as given twice.
    ForEachRow(jsonRows, [this](const JsonObject& row) { tuningRows.Add(row); });

    const auto readAll = [](const TuningRows& rows) {
        PlainValues values;
#define PARAM(key, Name, Type, fallback) values.Name = ReadPlain<Type>(rows, key, fallback);
#include "core/params/MiscParamsKeys.inc"
#undef PARAM
        return values;
    };
    plain = readAll(tuningRows);
    // Reading from no rows at all yields the fallbacks of the key list, so the defaults are
    // written in one place only.
    const PlainValues defaults = readAll({});
    CheckCount("WrestlerRarityMax", plain.WrestlerRarityMax, 0, defaults.WrestlerRarityMax);
    CheckCount("DifficultyTypeMax", plain.DifficultyTypeCount, 1, defaults.DifficultyTypeCount);
    CheckCount("TrainerSlotsMax", plain.TrainerSlotsMax, 0, defaults.TrainerSlotsMax);
    series = TuningSeries(tuningRows, plain.WrestlerRarityMax, plain.DifficultyTypeCount, plain.TrainerSlotsMax);
}

void MiscParams::OnUnload() {
    tuningRows = {};
    plain = {};
    series = {};
}
