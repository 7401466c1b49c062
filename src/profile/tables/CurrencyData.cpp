/*
 * Reads the currency table and finds the names to show for a currency. Populate keeps text keys
 * instead of finished texts, and the name methods look them up on each call. The shard group does
 * not come from the row but is set afterwards through the manager.
 */
#include "profile/tables/CurrencyData.h"

#include "core/json/EnumReaders.h"
#include "core/tables/RowReferences.h"
#include "core/text/QelLocalization.h"
#include "profile/tables/Cells.h"

TABLE(CurrencyDataManager);

void CurrencyData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "CurrencyID", "");
    CurrencyNameUnlocalized = QZUtils::LoadString(row, "CurrencyName", "");
    // A missing or unknown category falls back to a normal currency, so the row still loads.
    CurrencyCategory = QZUtils::TryParseEnum<CurrencyCategoryEnum>(QZUtils::LoadString(row, "CurrencyCategory", ""))
                           .value_or(CurrencyCategoryEnum::NormalCurrency);
    IconTexture = QZUtils::LoadString(row, "IconTexture", "");
    // Only an earlier row can be found here.
    AlternateCurrency =
        FindReferencedRow<CurrencyDataManager>(*this, QZUtils::LoadString(row, "AlternateCurrency", ""));
    AlternateCurrencyCost = QZUtils::LoadInt(row, "AlternateCurrencyCost", 0);
    // The cell may hold a flag, a number or a text, so it is read as text and compared in lower
    // case. Other contents, an empty cell included, leave the currency visible.
    const std::string hidden = ToLower(Cells::LoadText(row, "Hidden"));
    isHidden = hidden == "1" || hidden == "yes" || hidden == "true";
    RegenerationTimeInMin = QZUtils::LoadInt(row, "RegenValue", 0);
    RegenerationMax = QZUtils::LoadInt(row, "Max", 0);
    RegenerationType = QZUtils::LoadString(row, "RegenType", "");
    HCValue = QZUtils::LoadFloat(row, "HCValue");
    Description = Cells::LoadText(row, "Description");
}

std::string CurrencyData::CurrencyName() const {
    return QelLocalization::Get(CurrencyNameUnlocalized);
}

std::string CurrencyData::GetSingularName() const {
    // The id goes into the key in capitals: "SimTicket" looks for "!!CURRENCY_SIMTICKET_SINGULAR".
    // The second argument is what comes back when that text is missing.
    return QelLocalization::Get("!!CURRENCY_" + ToUpper(ID) + "_SINGULAR", CurrencyName());
}

std::string CurrencyData::CurrencyName(int amount) const {
    return amount == 1 || amount == -1 ? GetSingularName() : CurrencyName();
}

void CurrencyDataManager::SetCharacterShardGroup(std::string_view currencyId, std::string groupId) {
    if (const CurrencyData* shard = GetData(currencyId, AllowNull))
        Edit(shard).CharacterShardGroupId = std::move(groupId);
}
