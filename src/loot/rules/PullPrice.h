#pragma once

#include <cstdint>
#include <optional>

class CurrencyData;
class GachaEventData;

/// What some pulls from a gacha event cost. The screens show it, and the server charges it.
struct PullPrice {
    /// So many pulls can be claimed at once.
    static constexpr int mostClaims = 40;

    const CurrencyData* currency = nullptr;
    int64_t amount = 0;
    /// What the pack is reduced by, in whole percent.
    int discountPercent = 0;
    /// How many of the pulls come from the event's guaranteed table.
    int guaranteedPulls = 0;

    /// Pulls that are bought with the alternate currency of the event's own: a single one, or one of its packs.
    /// None for any other number, and for an event whose currency has no alternate.
    static std::optional<PullPrice> OfPack(const GachaEventData& event, int pulls);
    /// Pulls that are claimed with the event's own currency. None for more than `mostClaims`.
    static std::optional<PullPrice> OfClaim(const GachaEventData& event, int pulls);

    /// How many pulls a player who holds so much of the event's currency can claim at once.
    static int CountClaims(const GachaEventData& event, int held);
};
