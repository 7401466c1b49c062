#include "devtools/menu/DebugPage.h"
#include "engine/base/EnumNames.h"
#include "social/feud/FeudModal.h"

namespace {

/// All that the feud's popup can say, also what this server never lets happen.
std::vector<DebugItem> ListFeudPopups() {
    std::vector<DebugItem> items;
    for (int mode = 0; mode <= static_cast<int>(FeudModal::MatchSummary); ++mode) {
        const auto modal = static_cast<FeudModal>(mode);
        const FeudModalFacts facts{.numMembers = 2, .numMembersMax = 3, .tokenCost = 1, .isMatchVictory = true};
        items.push_back({std::string(GetEnumName(modal)), [=] { OpenFeudModal(modal, facts); }, "", true});
    }
    return items;
}
DEBUG_PAGE("Feud popups", ListFeudPopups);

}  // namespace
