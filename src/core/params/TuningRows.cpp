/*
 * Keeps raw values by key and converts them only when they are read, with the caller's fallback
 * for a key that is absent.
 */
#include "core/params/TuningRows.h"

#include "core/json/FieldReaders.h"
#include "core/json/FindField.h"
#include "engine/base/Log.h"

void TuningRows::Add(const JsonObject& row) {
    const std::string key = QZUtils::LoadString(row, "Parameter", "");
    const JsonValue* value = QZUtils::FindField(row, "Value");
    // A row without a value is kept as empty text, so Has() still finds its key.
    if (!values.emplace(key, value ? *value : JsonValue("")).second) Throw("key \"{}\": given twice", key);
}

int TuningRows::Read(std::string_view key, int fallback) const {
    try {
        return QZUtils::LoadInt(values, key, fallback);
    } catch (const FieldError& error) {
        // Catching the error per key lets the remaining keys load.
        Log::Error("db_MiscParams.json, {}", error.what());
        return fallback;
    }
}

float TuningRows::Read(std::string_view key, float fallback) const {
    return QZUtils::LoadFloat(values, key, fallback);
}

bool TuningRows::Read(std::string_view key, bool fallback) const {
    return QZUtils::LoadBool(values, key, fallback);
}

// With a string view as parameter, a literal fallback would convert to bool and pick the overload
// above.
std::string TuningRows::Read(std::string_view key, const char* fallback) const {
    return QZUtils::FindText(values, key).value_or(fallback);
}
