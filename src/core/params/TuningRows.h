#pragma once

#include <string>

#include "core/json/Json.h"

/// The rows of db_MiscParams.json by their key.
class TuningRows {
public:
    /// Throws for a key that an earlier row had.
    void Add(const JsonObject& row);
    bool Has(std::string_view key) const { return values.contains(key); }

    // Each reads as its field reader does, but what that would throw is reported and gives `fallback`.
    int Read(std::string_view key, int fallback) const;
    float Read(std::string_view key, float fallback) const;
    bool Read(std::string_view key, bool fallback) const;
    std::string Read(std::string_view key, const char* fallback) const;

private:
    JsonObject values;
};
