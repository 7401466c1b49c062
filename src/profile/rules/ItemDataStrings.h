#pragma once

#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class CurrencyData;
class LoadableData;

/// Answers how much of a currency a player holds. The client asks its profile, the server its own records.
using CurrencyAmounts = std::function<int(std::string_view currencyId)>;

/// An amount of a currency as the tables write it: "HardCurrency:50", an id alone for one unit, or a number alone for
/// soft currency. A table that reads one depends on the currency table.
class ItemDataStrings {
public:
    static constexpr std::string_view DEFAULT_CURRENCY = "SoftCurrency";
    static constexpr std::string_view INVALID_CURRENCY = "Invalid";

    /// The text as it was read.
    std::string Data;
    std::string CurrencyID{INVALID_CURRENCY};
    int CurrencyAmount = 0;
    /// The id is no currency, but begins with one of the prefixes that the reader accepts.
    bool isAdditionalType = false;

    ItemDataStrings() = default;
    /// An id that the currency table lacks is reported against `parent`.
    ItemDataStrings(const LoadableData& parent, std::string_view text,
                    std::span<const std::string_view> additionalTypes = {});

    /// The valid items of a comma-separated list.
    static std::vector<ItemDataStrings> Parse(const LoadableData& parent, std::string_view list);

    bool IsValid() const { return !CurrencyID.empty() && CurrencyID != INVALID_CURRENCY; }
    /// None for an id that is no currency.
    const CurrencyData* GetCurrencyData() const;
};
