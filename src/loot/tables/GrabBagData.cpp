/*
 * Reads the grab bags, the rows of their pools and the mystery entries. A bag stores the ids from
 * its BagPool columns, while OnDataAdded turns the columns of the pool file into one weighted list
 * for each pool. GetPoolDataListByWeightID joins the two by looking up a list under its pool id.
 * The mystery entries are plain texts and a picture path, without a link to the others.
 */
#include "loot/tables/GrabBagData.h"

#include "core/tables/RowReferences.h"
#include "core/text/QelLocalization.h"
#include "profile/rules/ItemText.h"
#include "profile/tables/Cells.h"
#include "profile/tables/CurrencyData.h"

TABLE(GrabBagDataManager);
TABLE(GrabBagPoolDataManager);
TABLE(GrabBagMysteryDataManager);

namespace {

constexpr std::string_view pictureFolder = "UI/GrabBags/";

int LoadCount(const JsonObject& row, std::string_view key) {
    return QZUtils::GetIntValue(Cells::LoadText(row, key), 0);
}

std::optional<DateTime> LoadDate(const JsonObject& row, std::string_view key) {
    const std::optional<DateTime> date = QZUtils::TryParseDateTime(Cells::LoadText(row, key));
    // A zero date counts as no date. An optional without a value is not equal to it and is
    // returned empty as it is.
    return date == zeroDateTime ? std::nullopt : date;
}

bool IsPoolColumn(std::string_view column) {
    // The strings are compared as text, so the length test is needed: "BagPool_10" would otherwise
    // sort between "BagPool_1" and "BagPool_7" and be accepted.
    return column.size() == std::string_view("BagPool_1").size() && column >= "BagPool_1" && column <= "BagPool_7";
}

}  // namespace

void GrabBagData::Populate(const JsonObject& row) {
    ID = Cells::LoadText(row, "BagID");
    DisplayName = Cells::LoadText(row, "DisplayName");
    Description = Cells::LoadText(row, "Description");
    DescriptionStore = Cells::LoadText(row, "DescriptionStore");
    Sale = {LoadDate(row, "Start"), LoadDate(row, "End")};
    ReadCost(Cells::LoadText(row, "BagCost"));
    Stock = LoadCount(row, "BagStock");
    BagTexture = Cells::LoadPath(row, "BagTexture", pictureFolder);
    BagTextureOpen = Cells::LoadPath(row, "BagTextureOpen", pictureFolder);
    BagTextureStore = Cells::LoadPath(row, "BagTextureStore", pictureFolder);
    BackgroundTexture = Cells::LoadPath(row, "BackgroundTexture", pictureFolder);
    ReadPullCounts(row);
    EventCarouselID = Cells::LoadText(row, "_EventCarouselID");
    ShowInStore = QZUtils::GetBoolValue(Cells::LoadText(row, "ShowInStore"), false);
    // Empty cells are skipped, so a bag lists only the pools it names. The ids are appended
    // without clearing the list first, so a row should be read into a fresh bag.
    for (const auto& cell : row) {
        std::string poolId = IsPoolColumn(cell.key()) ? Cells::LoadText(row, cell.key()) : "";
        if (!poolId.empty()) BagPoolIDs.push_back(std::move(poolId));
    }
}

// The text is a currency id with an optional amount: "X:3" costs 3 of X, and "X" alone costs 1. An
// empty text leaves the currency and the cost untouched.
void GrabBagData::ReadCost(const std::string& text) {
    if (text.empty()) return;
    const std::vector<std::string> parts = Split(text, ':');
    Currency = FindReferencedRow<CurrencyDataManager>(*this, parts[0]);
    Cost = parts.size() > 1 ? QZUtils::ParseInvariant<int>(parts[1]) : 1;
}

void GrabBagData::ReadPullCounts(const JsonObject& row) {
    PullCounts = {{{LoadCount(row, "PullCount_1"), LoadCount(row, "PullCountWeight_1")},
                   {LoadCount(row, "PullCount_2"), LoadCount(row, "_PullCountWeight_2")},
                   {LoadCount(row, "PullCount_3"), LoadCount(row, "_PullCountWeight_3")}}};
    for (const PullCount& choice : PullCounts) {
        if (choice.count < 1) continue;
        // A minimum of 0 means that no count has been seen yet. From a start of 0, the counts 5, 0
        // and 3 give a minimum of 3 and a maximum of 5; the 0 is skipped, as it would otherwise
        // pull the minimum down.
        PullCountMin = PullCountMin > 0 ? std::min(PullCountMin, choice.count) : choice.count;
        PullCountMax = std::max(PullCountMax, choice.count);
    }
}

bool GrabBagData::IsTokenBag() const {
    return Currency && Currency->CurrencyCategory == CurrencyCategoryEnum::BagToken;
}

GrabBagDataManager::GrabBagDataManager() : DataManager("db_GrabBags.json") {
    AddDependency(CurrencyDataManager::Instance());
}

const GrabBagData* GrabBagDataManager::GetGrabBagDataByCurrency(std::string_view currencyId) const {
    return Find([&](const GrabBagData& bag) { return bag.Currency && bag.Currency->ID == currencyId; });
}

void GrabBagPoolData::Populate(const JsonObject& row) {
    // The ID keeps the whole cell, and GetItemID and GetAmount each take their part from it on
    // demand.
    ID = Cells::LoadText(row, "ItemID");
}

std::string GrabBagPoolData::GetItemID() const {
    return std::string(ItemText::GetId(ID));
}

int GrabBagPoolData::GetAmount() const {
    return ItemText::GetAmount(ID);
}

InventoryItem GrabBagPoolData::GenerateInventoryItem() const {
    const InventoryItem item(GetItemID());
    // An id that leads to no poster, currency or skin gives a blank item, so callers need to
    // expect one.
    return item.Poster || item.Currency || item.Skin ? item : InventoryItem();
}

// The span looks into the manager's own list and must not be kept across a change to it. An
// unknown pool id gives an empty span.
std::span<const GrabBagPoolWeight> GrabBagPoolDataManager::GetPoolDataListByWeightID(std::string_view poolId) const {
    const auto found = pools.find(poolId);
    if (found == pools.end()) return {};
    return found->second;
}

void GrabBagPoolDataManager::OnDataAdded(GrabBagPoolData& row, const JsonObject& json) {
    for (const auto& cell : json) {
        // Each column except the item's own is a pool, and its number is the item's weight there.
        // A row with 5 under one pool and 0 or no number under another joins only the first.
        const int weight = cell.key() == "ItemID" ? 0 : QZUtils::TryLoadNullableInt(json, cell.key()).value_or(0);
        // The list stores the address of the row, so the row must stay where it is for as long as
        // the pools are used.
        if (weight >= 1) pools[std::string(cell.key())].push_back({&row, weight});
    }
}

void GrabBagMysteryData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadLocalizedString(row, "ID", "");
    TextureName = "UI/GrabBagMysterySprites/" + QZUtils::LoadLocalizedString(row, "TextureName", "");
    Title = QZUtils::LoadLocalizedString(row, "Title", "");
    Description = QZUtils::LoadLocalizedString(row, "Description", "");
}
