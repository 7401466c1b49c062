/*
 * Orders wrestlers by a chain of criteria and supplies the text keys that name a criterion and its
 * direction. GetKey turns a wrestler into a key, CompareKeys ranks two keys, and CompareAlong
 * walks the chain until an entry tells the pair apart. Compare makes its keys on the spot while
 * Sort makes them beforehand, but both go through CompareAlong and so agree on the order. The
 * switch in GetKey and the table in GetTexts are independent, so a new criterion needs a place in
 * both.
 */
#include "superstars/rules/WrestlerSorting.h"

#include "core/text/DictionaryOrder.h"
#include "core/text/QelLocalization.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/EraAndStableData.h"

namespace {

/// Where one criterion puts one wrestler. Lower keys come first.
struct SortKey {
    int number = 0;
    std::string text = {};
    /// A wrestler who lacks what the criterion reads is equal to every other.
    bool isKnown = true;
};

int CompareKeys(const SortKey& a, const SortKey& b) {
    // A tie here hands the pair to the next criterion, so a wrestler with an unknown key is placed
    // by the rest of the chain, whichever way this entry is reversed.
    if (!a.isKnown || !b.isKnown) return 0;
    // The number outranks the text. Criteria that sort by text leave it at 0, so the text decides
    // for them.
    if (a.number != b.number) return a.number < b.number ? -1 : 1;
    return a.text.compare(b.text);
}

SortKey InDictionary(std::string_view text) {
    return {.text = GetDictionaryKey(text)};
}

// Negating turns the ascending comparison round: 90 and 70 become -90 and -70, so 90 comes first.
SortKey HighestFirst(int number) {
    return {.number = -number};
}

// "The Champion" is filed under C. The space belongs to the prefix, so "Theodore" keeps its first
// letters.
std::string_view WithoutArticle(std::string_view name) {
    return name.starts_with("The ") ? name.substr(4) : name;
}

SortKey GetKey(SortTypeEnum type, const WrestlerItem& wrestler) {
    // The form is read without a check, so a wrestler must have one before it is sorted.
    const WrestlerData& form = *wrestler.Form;
    using enum SortTypeEnum;
    switch (type) {
    case Talent: return HighestFirst(wrestler.Talent());
    case Level: return HighestFirst(wrestler.Level());
    // Without class data the number -1 beats the 0 of the dictionary keys, so these wrestlers come
    // first, or last when the entry is reversed.
    case GemFocus: return form.GetClassData() ? InDictionary(form.GetClassData()->Name) : SortKey{.number = -1};
    // The form's rarity weighs ten times as much, so the starting rarity only breaks ties: 4 and 2
    // give 42, ahead of 3 and 5 with 35. This holds while the starting rarity stays below 10.
    case Rarity: return HighestFirst(form.Rarity * 10 + wrestler.StartedRarity);
    case Alphabetical: return InDictionary(WithoutArticle(form.Name()));
    case Era: return form.Stables[1] ? InDictionary(form.Stables[1]->ID) : SortKey{.isKnown = false};
    case CollectionID: return {form.SSGroup->CollectionID};
    case SortTypeEnum::Trainer: return HighestFirst(wrestler.GetTrainerCount());
    case Skin: return HighestFirst(static_cast<int>(wrestler.acquiredSkinIDs.size()));
    case WrestlerGroup: return InDictionary(form.SSGroup->WrestlerGroup);
    case Favorites: return HighestFirst(wrestler.Favorite);
    // The comparison yields 1 or 0, so an id other than "0" gets the key -1 and comes first.
    case InUse: return HighestFirst(wrestler.UniqueId != "0");
    case HP: return HighestFirst(wrestler.GetCurrentHP());
    // The six stats from here on are used as they are, so the lowest value comes first unless the
    // entry is reversed.
    case ATK: return {wrestler.GetStat(WrestlerStat::ATK)};
    case PWR: return {wrestler.GetStat(WrestlerStat::PWR)};
    case AGI: return {wrestler.GetStat(WrestlerStat::AGI)};
    case TEC: return {wrestler.GetStat(WrestlerStat::TEC)};
    case RES: return {wrestler.GetStat(WrestlerStat::RES)};
    case CHT: return {wrestler.GetStat(WrestlerStat::CHT)};
    // Criteria without a case give equal keys to everyone, which leaves the decision to the next
    // entry.
    default: return {};
    }
}

/// The text keys of a criterion's direction, as it is and reversed.
struct DirectionLabels {
    std::string_view plain;
    std::string_view reversed;
};

struct CriterionTexts {
    SortTypeEnum type;
    std::string_view name;
    DirectionLabels labels;
    // This concerns the drawn arrow alone and has no influence on the order.
    bool flipsArrow = false;
};

const CriterionTexts& GetTexts(SortTypeEnum type) {
    constexpr DirectionLabels firstLast{"!!SORT_FIRST", "!!SORT_LAST"};
    constexpr DirectionLabels descending{"!!SORT_DESCENDING", "!!SORT_ASCENNDING"};
    constexpr DirectionLabels ascending{descending.reversed, descending.plain};
    using Type = SortTypeEnum;
    // The tables are static because the function returns a reference into them. A type without a
    // row, such as RCV or SlotShape, gets this one with its empty keys.
    static constexpr CriterionTexts none{Type::Count, "", {}};
    static constexpr CriterionTexts all[] = {
        {Type::Talent, "!!SORT_TALENT", firstLast},
        {Type::Level, "!!SORT_LEVEL", descending},
        {Type::GemFocus, "!!SORT_GEM_FOCUS", ascending},
        {Type::Rarity, "!!SORT_RARITY", descending},
        {Type::Alphabetical, "!!SORT_ALPHABETICAL", ascending},
        {Type::Era, "!!SORT_ERA", ascending},
        {Type::Newest, "!!SORT_NEWEST", firstLast},
        {Type::MaxLevel, "!!SORT_UPGRADE", descending, true},
        {Type::CollectionID, "!!SORT_COLLECTIONID", descending, true},
        {Type::Trainer, "!!SORT_TRAINER", descending},
        {Type::Skin, "!!SORT_SKIN", descending},
        {Type::WrestlerGroup, "!!SORT_SS_GROUP", ascending},
        {Type::Favorites, "!!FAVORITES", firstLast},
        {Type::InUse, "!!IN_USE", firstLast},
        {Type::HP, "!!HP", descending, true},
        {Type::ATK, "!!ATK", descending, true},
        {Type::PWR, "!!PWR", descending, true},
        {Type::AGI, "!!AGI", descending, true},
        {Type::TEC, "!!TEC", descending, true},
        {Type::RES, "!!RES", descending, true},
        {Type::CHT, "!!CHT", descending, true},
        {Type::WrestlerToRecruit, "!!SORT_RECRUITABLE", {"!!SORT_RECRUITABLE", "!!SORT_RECRUITED"}},
        {Type::AbilityColor, "!!SORT_ABILITY_COLOR", firstLast},
        {Type::TrainingPoint, "!!SORT_TP", descending, true},
        {Type::SellValue, "!!SORT_PRICE", descending, true},
    };
    const auto* found = std::ranges::find(all, type, &CriterionTexts::type);
    return found == std::end(all) ? none : *found;
}

/// The first difference along a chain of criteria. `compareKeys` answers for the entry at a position.
template <class KeyComparison>
int CompareAlong(std::span<const SortEntry> entries, const WrestlerItem& a, const WrestlerItem& b,
                 KeyComparison compareKeys) {
    for (size_t index = 0; index < entries.size(); ++index) {
        const SortEntry& entry = entries[index];
        // An override wins over the keys. The callback receives a position instead of the entry
        // because Sort looks up its prepared keys by that position.
        const int order = entry.compareFunctionOverride ? entry.compareFunctionOverride(a, b) : compareKeys(index);
        // Reversal flips a decision but never a tie: an order of -5 gives -1, or 1 when reversed.
        if (order != 0) return (order < 0) != entry.Reversed ? -1 : 1;
    }
    return 0;
}

}  // namespace

SortEntry SortEntry::Deserialize(const JsonObject& stored) {
    // A stored number that GetKey and GetTexts do not know gives an entry that orders nothing and
    // has an empty name key.
    return {static_cast<SortTypeEnum>(QZUtils::LoadInt(stored, "Sort", 0)), QZUtils::LoadBool(stored, "Rv", false)};
}

JsonObject SortEntry::SaveToDict() const {
    // An override is not written, so an entry that is read back orders by its type alone.
    return {{"Sort", static_cast<int>(SortType)}, {"Rv", Reversed}};
}

std::string SortEntry::GetName() const {
    return QelLocalization::Get(GetTexts(SortType).name);
}

std::string SortEntry::GetDirectionLabel() const {
    const DirectionLabels& labels = GetTexts(SortType).labels;
    return QelLocalization::Get(Reversed ? labels.reversed : labels.plain);
}

bool SortEntry::GetDirection() const {
    // The inequality works as an exclusive or: a reversed entry whose criterion flips the arrow
    // ends up with false.
    return Reversed != GetTexts(SortType).flipsArrow;
}

// Keys are made anew for both wrestlers at each entry reached, which suits a single pair. Use Sort
// for lists.
int WrestlerComparer::Compare(const WrestlerItem& a, const WrestlerItem& b) const {
    return CompareAlong(entries, a, b, [&](size_t entry) {
        return CompareKeys(GetKey(entries[entry].SortType, a), GetKey(entries[entry].SortType, b));
    });
}

void WrestlerComparer::Sort(std::vector<WrestlerPtr>& wrestlers) const {
    struct Row {
        const SortKey* keys;
        WrestlerPtr* wrestler;
    };
    std::vector<SortKey> keys;
    // The rows point into this vector, so it must never reallocate while it is filled. The
    // reservation covers exactly the keys pushed below.
    keys.reserve(wrestlers.size() * entries.size());
    std::vector<Row> rows;
    rows.reserve(wrestlers.size());
    for (WrestlerPtr& wrestler : wrestlers) {
        // The pointer marks where this wrestler's keys are about to go. With two entries, the rows
        // start at keys 0, 2 and 4.
        rows.push_back({keys.data() + keys.size(), &wrestler});
        // Entries with an override get a key too, because a key's offset within its row must equal
        // the entry's position.
        for (const SortEntry& entry : entries) keys.push_back(GetKey(entry.SortType, *wrestler));
    }

    // Unknown keys and a screen's own rule need not give a strict order, which only a stable sort survives.
    std::ranges::stable_sort(rows, [this](const Row& a, const Row& b) {
        const auto compareKeys = [&](size_t entry) { return CompareKeys(a.keys[entry], b.keys[entry]); };
        return CompareAlong(entries, **a.wrestler, **b.wrestler, compareKeys) < 0;
    });

    std::vector<WrestlerPtr> sorted;
    sorted.reserve(rows.size());
    // The rows still point at the old slots, so the wrestlers move into a second vector. Writing
    // them back in place would overwrite some that are yet to be read.
    for (const Row& row : rows) sorted.push_back(std::move(*row.wrestler));
    wrestlers = std::move(sorted);
}
