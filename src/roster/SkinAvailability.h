#pragma once

#include <optional>

#include <memory>
#include <string>

class OffersData;
class GachaEventData;
class SkinData;
class SkinVisualData;

/// Whether the player has one of a wrestler's looks, or how it can be had.
struct SkinAvailability {
    enum class State { Acquired, Unavailable, Purchasable, GetInLoot };

    State state = State::Unavailable;
    /// The default look has none.
    const SkinData* skin = nullptr;
    /// This is set only for a skin that is sold for money alone: a price in a currency comes first.
    std::shared_ptr<OffersData> offer = {};
    const GachaEventData* lootEvent = nullptr;

    static SkinAvailability Of(const SkinVisualData& look);
};
