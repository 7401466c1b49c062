#pragma once

#include <cstdint>

/// What a wrestler's level, gear and engagements mean for the health at one moment.
struct HealthRules {
    /// Full health without gear, which is the scale of the stored health, and with it, which is the scale shown.
    int baseHP = 0;
    int fullHP = 0;
    /// The health that comes back in a second, on the stored scale and on the scale shown.
    float baseRate = 0;
    float fullRate = 0;
    int64_t injurySeconds = 0;
    /// In a fight card or a feud, health does not come back and an injury does not end.
    bool isFrozen = false;
    /// The server's time in Unix seconds.
    int64_t now = 0;
};

/// A wrestler's health between fights. Nothing runs in the background: each question works the present out from two
/// stored times, and stores it when an injury has ended or the health has become full.
struct WrestlerHealth {
    /// The health at `HPUpdatedTime`, on the scale without gear.
    int CurrentHP = 0;
    /// The Unix second from which health has been coming back. It is 0 at full health.
    int64_t HPUpdatedTime = 0;
    /// The Unix second of the knock-out. It is 0 when the wrestler is not injured.
    int64_t HPInjuredTime = 0;

    /// The health now, on the scale shown.
    int Get(const HealthRules& rules);
    /// Stores health as of now; less than 1 is a knock-out. Returns whether that is full health.
    bool Set(int hp, const HealthRules& rules);
    /// The same for health on the scale shown.
    void SetShown(int hp, const HealthRules& rules);
    bool IsInjured(const HealthRules& rules);

    /// The Unix second at which the injury ends, or 0.
    int64_t GetTimeOfRecovery(const HealthRules& rules) const;
    /// This is negative for an injury that has ended without having been asked about.
    int GetTimeUntilRecovery(const HealthRules& rules) const;
    /// This is the highest int when health does not come back.
    int GetTimeUntilFull(const HealthRules& rules);

    /// The health packs that it takes to reach full health.
    int GetRequiredPacks(const HealthRules& rules);
    /// What `HealOnce` costs: one pack, more after a knock-out, and none at full health.
    int GetPacksForOneHeal(const HealthRules& rules);
    /// Adds the health of one pack, and ends an injury.
    void HealOnce(const HealthRules& rules);

    /// Turns stored health into the health shown.
    static int CalculateHPWithPersistentBoost(int stored, const HealthRules& rules);
};
