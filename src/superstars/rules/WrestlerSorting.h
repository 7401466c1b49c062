#pragma once

#include <functional>
#include <span>
#include <string>
#include <vector>

#include "core/json/Json.h"
#include "superstars/rules/IWrestlerOwner.h"

/// What lists of wrestlers are sorted by. Saves hold the numbers. Some criteria only have a name and order nothing.
enum class SortTypeEnum {
    Talent,
    Level,
    GemFocus,
    Rarity,
    Alphabetical,
    Era,
    Newest,
    MaxLevel,
    CollectionID,
    Trainer,
    Skin,
    WrestlerGroup,
    Favorites,
    InUse,
    HP,
    ATK,
    RCV,
    LCK,
    PWR,
    AGI,
    TEC,
    RES,
    CHT,
    SlotShape,
    WrestlerToRecruit,
    AbilityColor,
    TrainingPoint,
    TrainingPointForMoveUpgrade,
    SellValue,
    Count,
};

/// One criterion of a sort order, with its direction.
struct SortEntry {
    /// The result is negative when the first wrestler comes first.
    using Comparison = std::function<int(const WrestlerItem&, const WrestlerItem&)>;

    SortTypeEnum SortType = SortTypeEnum::Talent;
    bool Reversed = false;
    /// A screen's own rule, which replaces `SortType`.
    Comparison compareFunctionOverride = {};

    static SortEntry Deserialize(const JsonObject& stored);
    JsonObject SaveToDict() const;

    std::string GetName() const;
    std::string GetDirectionLabel() const;
    /// Whether the roster draws its arrow upside down.
    bool GetDirection() const;
};

/// Orders wrestlers by a chain of criteria: the first that tells two of them apart decides.
class WrestlerComparer {
public:
    explicit WrestlerComparer(std::span<const SortEntry> entries) : entries(entries.begin(), entries.end()) {}

    /// The result is negative when `a` comes first.
    int Compare(const WrestlerItem& a, const WrestlerItem& b) const;
    /// Asks each wrestler only once for each criterion. Equal wrestlers keep their order.
    void Sort(std::vector<WrestlerPtr>& wrestlers) const;

private:
    std::vector<SortEntry> entries;
};
