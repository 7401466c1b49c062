#pragma once

#include "core/json/FindField.h"
#include "core/tables/DataManager.h"

/// A row of a parameter table: {"id": name, "v": value}.
class ParamsData : public LoadableData {
public:
    std::optional<std::string> value;

    void Populate(const JsonObject& row) override {
        ID = QZUtils::LoadString(row, "id", "");
        value = QZUtils::FindText(row, "v");
    }
};

/// A required table of named values. The deriving class reads them into typed fields of its own in `PostLoad`;
/// a value that is absent or unreadable gives the fallback.
template <class Manager>
class ParamsDataManager : public DataManager<Manager, ParamsData> {
protected:
    explicit ParamsDataManager(std::string fileName)
        : DataManager<Manager, ParamsData>(std::move(fileName), {.required = true}) {}

    std::string LoadString(std::string_view name, const std::string& fallback) const {
        const ParamsData* row = this->GetData(name, AllowNull);
        return row ? row->value.value_or(fallback) : fallback;
    }
    int LoadInt(std::string_view name, int fallback) const { return Parse(name, fallback); }
    float LoadFloat(std::string_view name, float fallback) const { return Parse(name, fallback); }
    bool LoadBool(std::string_view name, bool fallback) const { return Parse(name, fallback); }

private:
    template <class T>
    T Parse(std::string_view name, T fallback) const {
        return QZUtils::TryParseInvariant<T>(LoadString(name, "")).value_or(fallback);
    }
};
