/*
 * Reads the short texts that pair a currency id with an amount. The constructor splits and
 * classifies one text, and Parse applies it to a comma-separated list and keeps the valid results.
 * A text that gives nothing usable returns early and leaves the field defaults, which IsValid
 * turns down.
 */
#include "profile/rules/ItemDataStrings.h"

#include "core/tables/RowReferences.h"
#include "profile/tables/Cells.h"
#include "profile/tables/CurrencyData.h"

ItemDataStrings::ItemDataStrings(const LoadableData& parent, std::string_view text,
                                 std::span<const std::string_view> additionalTypes)
    : Data(text) {
    const std::vector<std::string> parts = SplitTrimmed(text, ':');
    const std::string& id = parts[0];
    const bool isBare = parts.size() == 1;
    const std::optional<int> number = QZUtils::TryParseInvariant<int>(isBare ? id : parts[1]);

    if (isBare && id.empty()) return;
    // A pair whose amount is no number still passes if its id is in the currency table, and then
    // counts as 1.
    if (!isBare && !number && !CurrencyDataManager::Instance().ContainsKey(id)) return;
    CurrencyAmount = number.value_or(1);
    if (isBare && number) {
        CurrencyID = DEFAULT_CURRENCY;
        return;
    }
    CurrencyID = id;
    isAdditionalType =
        isBare && std::ranges::any_of(additionalTypes, [&](std::string_view prefix) { return id.starts_with(prefix); });
    // The lookup goes by CurrencyID, so it has to follow the assignment above.
    if (!isAdditionalType && !GetCurrencyData()) ReportUnknownId(parent, id);
}

std::vector<ItemDataStrings> ItemDataStrings::Parse(const LoadableData& parent, std::string_view list) {
    std::vector<ItemDataStrings> items;
    for (const std::string& piece : Cells::SplitList(list, ',')) {
        if (ItemDataStrings item(parent, piece); item.IsValid()) items.push_back(std::move(item));
    }
    return items;
}

const CurrencyData* ItemDataStrings::GetCurrencyData() const {
    return CurrencyDataManager::Instance().GetData(CurrencyID, AllowNull);
}
