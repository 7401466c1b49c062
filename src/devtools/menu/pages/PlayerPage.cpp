#include "battle/level/controller/TempPlayer.h"
#include "devtools/menu/DebugPage.h"
#include "devtools/menu/TesterMode.h"
#include "services/platform/Platform.h"

namespace {

std::vector<DebugItem> ListPlayerTools() {
    const bool isTester = Platform::iapIgnoreMode;
    return {{isTester ? "Tester mode: on" : "Tester mode: off", [isTester] { TesterMode::Switch(!isTester); }},
            {"Reset Power-ups", [] { TempPlayer::Instance().Reset(); }}};
}
DEBUG_PAGE("Player", ListPlayerTools);

}  // namespace
