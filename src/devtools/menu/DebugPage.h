#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

/// One plate of the developers' menu.
struct DebugItem {
    std::string name;
    /// What it throws is shown in the menu.
    std::function<void()> run;
    /// Why it cannot be used now; empty if it can.
    std::string obstacle = {};
    /// The menu folds up, so that the place can be seen to which the item leads.
    bool leadsAway = false;
};

/// A page of the developers' menu, in plain English. Any feature can add one in a source of its own:
/// `DEBUG_PAGE("Levels", ListLevels);`, where `std::vector<DebugItem> ListLevels()` is called whenever the page is
/// shown.
class DebugPage {
public:
    using List = std::vector<DebugItem> (*)();

    static bool Add(std::string_view title, List list);
    static const std::map<std::string_view, List>& GetAll();
};

#define DEBUG_PAGE(title, list) [[maybe_unused]] static const bool list##IsDebugPage = DebugPage::Add(title, list)
