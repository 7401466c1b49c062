/*
 * Holds the table of menu pages, ordered by title.
 */
#include "devtools/menu/DebugPage.h"

namespace {

auto& GetDebugPages() {
    // Made at the first call, so pages can register during static initialisation in any order of
    // sources.
    static std::map<std::string_view, DebugPage::List> pages;
    return pages;
}

}  // namespace

bool DebugPage::Add(std::string_view title, List list) {
    // A title already taken keeps its first list, and the result is false. The map stores only a
    // view of the title, so its text has to outlive the map.
    return GetDebugPages().emplace(title, list).second;
}

const std::map<std::string_view, DebugPage::List>& DebugPage::GetAll() {
    return GetDebugPages();
}
