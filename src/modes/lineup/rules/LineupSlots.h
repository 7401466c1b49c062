#pragma once

#include <array>
#include <span>
#include <vector>

#include "roster/rules/FightCardSlotRequirement.h"
#include "superstars/rules/IWrestlerOwner.h"

class FightCardSlotTemplateData;

/// The places of a fight card's line-up, or of a feud's three teams. They stand in up to three buckets and are numbered
/// across them.
class LineupSlots {
public:
    static constexpr int bucketCount = 3;

    struct Bucket {
        /// Null for a bucket without places.
        const FightCardSlotTemplateData* data = nullptr;
        int first = 0;
        int count = 0;
    };

    enum class Fault { None, WrongSize, TooFew, Twice, RequirementUnmet, Injured, Booked };

    LineupSlots() = default;
    /// Each template names its bucket. Null entries are passed over.
    explicit LineupSlots(std::span<const FightCardSlotTemplateData* const> templates);

    const std::array<Bucket, bucketCount>& GetBuckets() const { return buckets; }
    int GetCount() const { return buckets.back().first + buckets.back().count; }
    /// It is empty for a place that admits everybody.
    FightCardSlotRequirement GetRequirement(int slot) const;

    /// Tells why this line-up cannot enter a fight card. Its places may be empty.
    Fault Check(std::span<const WrestlerPtr> lineup, int leastWrestlers) const;

private:
    std::array<Bucket, bucketCount> buckets;
};
