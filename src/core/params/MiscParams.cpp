#include "core/params/MiscParams.h"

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

}  // namespace

MiscParams::MiscParams() : DataManager("db_MiscParams.json", {.stage = TableStage::Early}) {}

void MiscParams::ParseRows(const JsonArray& jsonRows) {
    if (jsonRows.empty()) return;
    ForEachRow(jsonRows, [this](const JsonObject& row) { tuningRows.Add(row); });

#define PARAM(key, Name, Type, fallback) plain.Name = ReadPlain<Type>(tuningRows, key, fallback);
#include "core/params/MiscParamsKeys.inc"
#undef PARAM

    series = TuningSeries(tuningRows, plain.WrestlerRarityMax, plain.DifficultyTypeCount, plain.TrainerSlotsMax);
}

void MiscParams::OnUnload() {
    tuningRows = {};
    plain = {};
    series = {};
}
