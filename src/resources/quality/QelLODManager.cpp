/*
 * Questions about the device's strength are passed to QelLODConfigManager, and the only state
 * handled here is the saved low-end option.
 */
#include "resources/quality/QelLODManager.h"

#include "engine/storage/Preferences.h"
#include "resources/quality/QelLODConfigManager.h"

namespace {

constexpr std::string_view forceLowEndKey = "forceLowEndDevice";

}  // namespace

bool QelLODManager::IsLowEndDevice() {
    // Any tier below the best counts as low-end.
    return !QelLODConfigManager::Instance()->IsHighRez();
}

bool QelLODManager::IsHighCPU() {
    return QelLODConfigManager::Instance()->IsHighCPU();
}

std::string_view QelLODManager::GetHiLowResFolderName() {
    return QelLODConfigManager::Instance()->GetCurrentLODConfig().assetPath;
}

bool QelLODManager::IsDeviceLowEnd() {
    return QelLODConfigManager::Instance()->IsDeviceLowEnd();
}

bool QelLODManager::IsLowEndForced() {
    return Preferences::GetInt(forceLowEndKey) != 0;
}

void QelLODManager::SetLowEndForced(bool forced) {
    Preferences::SetInt(forceLowEndKey, forced);
    // The option must be saved first, because this choice reads it back through IsLowEndForced.
    // Switching it off does not promise high quality: a saved level or detection then decides.
    QelLODConfigManager::Instance()->SetCurrentLODConfig();
}
