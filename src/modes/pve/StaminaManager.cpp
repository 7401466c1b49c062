#include "modes/pve/StaminaManager.h"

#include "core/params/MiscParams.h"
#include "core/time/ServerClock.h"
#include "profile/account/GRPlayerData.h"

namespace {

struct Pool {
    uint32_t& fullAt;
    uint32_t& extra;
    int64_t secondsPerPoint;
};

Pool GetPool(StaminaType type) {
    GRPlayerData& player = GRPlayerData::Current();
    if (type == StaminaType::PVE)
        return {player.PVEStaminaFullAtTime, player.ExtraPVEStamina, MiscParams::SecondsPerStaminaPVE()};
    return {player.PVPStaminaFullAtTime, player.ExtraPVPStamina, MiscParams::SecondsPerStaminaPVP()};
}

uint32_t Clamp(int64_t value) {
    return static_cast<uint32_t>(std::clamp<int64_t>(value, 0, UINT32_MAX));
}

}  // namespace

uint32_t StaminaManager::SecondsUntilFull(StaminaType type) {
    return Clamp(GetPool(type).fullAt - QZUtils::EpochTime());
}

void StaminaManager::ConsumeStamina(StaminaType type, int stamina) {
    const Pool pool = GetPool(type);
    const int64_t fromExtra = std::clamp<int64_t>(stamina, 0, pool.extra);
    pool.extra -= fromExtra;
    if (stamina <= fromExtra) return;
    const int64_t start = SecondsUntilFull(type) == 0 ? QZUtils::EpochTime() - 1 : pool.fullAt;
    pool.fullAt = Clamp(start + (stamina - fromExtra) * pool.secondsPerPoint);
}

void StaminaManager::RestoreFixedStamina(StaminaType type, int stamina) {
    if (SecondsUntilFull(type) == 0) return AddExtraStamina(type, stamina);
    const Pool pool = GetPool(type);
    pool.fullAt = Clamp(pool.fullAt - std::max(stamina, 0) * pool.secondsPerPoint);
}

void StaminaManager::AddExtraStamina(StaminaType type, int stamina) {
    const Pool pool = GetPool(type);
    pool.extra = Clamp(int64_t{pool.extra} + std::max(stamina, 0));
}

void StaminaManager::RefillStamina() {
    for (const StaminaType type : {StaminaType::PVE, StaminaType::PVP})
        GetPool(type).fullAt = Clamp(QZUtils::EpochTime());
}
