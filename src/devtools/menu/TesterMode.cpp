#include "devtools/menu/TesterMode.h"

#include "core/platform/Platform.h"
#include "engine/storage/Preferences.h"

namespace {

constexpr std::string_view testerModeKey = "IAP_IGNORE_MODE";

}  // namespace

void TesterMode::Restore() {
    Platform::iapIgnoreMode = Preferences::GetInt(testerModeKey) != 0;
}

void TesterMode::Switch(bool on) {
    Platform::iapIgnoreMode = on;
    Preferences::SetInt(testerModeKey, on ? 1 : 0);
    Preferences::Save();
}
