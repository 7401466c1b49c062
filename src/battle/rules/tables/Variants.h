#pragma once

#include <algorithm>
#include <optional>
#include <vector>

#include "core/tables/DataManager.h"

/// The numbered variants of a table's row. Numbers may be skipped.
template <class Variant>
class Variants {
public:
    /// Replaces the variant that has the number already. Throws for a number that is negative or absurdly high.
    void Store(int number, Variant variant) {
        if (number < 0 || number >= limit) throw FieldError(FieldError::Kind::OutOfRange, "v0", std::to_string(number));
        if (number >= GetCount()) slots.resize(number + 1);
        slots[number] = std::move(variant);
    }

    /// The highest number plus one.
    int GetCount() const { return static_cast<int>(slots.size()); }
    bool Contains(int number) const { return number >= 0 && number < GetCount() && slots[number]; }
    /// A number without a variant gives the first variant. Throws when there is none at all.
    const Variant& Get(int number) const {
        if (Contains(number)) return *slots[number];
        const auto first = std::ranges::find_if(slots, &std::optional<Variant>::has_value);
        return *slots.at(first - slots.begin());
    }

private:
    static constexpr int limit = 64;

    std::vector<std::optional<Variant>> slots;
};

/// A table in which a row that repeats an id adds a variant to the first row of that id, through `Row::AddVariant`.
template <class Manager, class Row>
class VariantDataManager : public DataManager<Manager, Row> {
protected:
    explicit VariantDataManager(std::string fileName) : DataManager<Manager, Row>(std::move(fileName)) {}

    void ParseRows(const JsonArray& rows) override {
        this->ForEachRow(rows, [this](const JsonObject& json) {
            if (const Row* first = this->GetData(QZUtils::LoadString(json, "ID", ""), AllowNull)) {
                this->Edit(first).AddVariant(json);
                return;
            }
            std::unique_ptr<Row> row = this->CreateRow();
            row->Populate(json);
            this->AddToDatabase(std::move(row), json);
        });
    }
};
