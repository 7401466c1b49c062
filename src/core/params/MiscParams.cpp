#include "core/params/MiscParams.h"

#include "engine/base/Log.h"

TABLE(MiscParams);

namespace {

template <class T, class Fallback>
T ReadPlain(const TuningRows& rows, std::string_view key, Fallback fallback) {
    if constexpr (std::is_same_v<T, MiscParams::TextList>) {
        return SplitTrimmed(rows.Read(key, fallback), ',');
    } else {
        return rows.Read(key, fallback);
    }
}

/// Each of these counts becomes a list of that length.
int CheckCount(std::string_view key, int count) {
    constexpr int largest = 100;
    if (count > largest) Throw("key \"{}\": must be at most {}", key, largest);
    return count;
}

}  // namespace

MiscParams::MiscParams() : DataManager("db_MiscParams.json", {.stage = TableStage::Early}) {}

void MiscParams::ParseRows(const JsonArray& jsonRows) {
    if (jsonRows.empty()) return;
    ForEachRow(jsonRows, [this](const JsonObject& row) { tuningRows.Add(row); });

#define PARAM(key, Name, Type, fallback) plain.Name = ReadPlain<Type>(tuningRows, key, fallback);
#include "core/params/MiscParamsKeys.inc"
#undef PARAM

    series = TuningSeries(tuningRows, CheckCount("WrestlerRarityMax", plain.WrestlerRarityMax),
                          CheckCount("DifficultyTypeMax", plain.DifficultyTypeCount),
                          CheckCount("TrainerSlotsMax", plain.TrainerSlotsMax));
}

void MiscParams::OnUnload() {
    tuningRows = {};
    plain = {};
    series = {};
}
