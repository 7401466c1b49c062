/*
 * Runs a foldable menu whose pages are functions that list items. ShowItems lists the current
 * page, filters it and hands only the names to the tiles; a clicked tile gives its name back to
 * Run, which lists the page again and looks the item up. Thus no tile holds a function or an
 * obstacle that may be out of date. Standard exceptions from a page or an item end up in the
 * message line.
 */
#include "devtools/menu/DebugMenu.h"

#include "core/util/Strings.h"
#include "engine/app/Application.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/InputField.h"
#include "engine/widgets/Plate.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// Longer names get a line of their own.
constexpr size_t longestHalfLine = 22;

// Set by the callback of the --developer option, so IsAskedFor is false until the command line has
// been read.
bool isDebugMenuAskedFor = false;

}  // namespace

/// A plate of the menu's list.
class DebugItemTile : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, button);
        ACTIONS(f, OnClickItem);
    }

    void Show(const std::string& itemName) {
        name = itemName;
        button->GetComponentInChildren<Plate>()->SetCaption(name);
    }

private:
    void OnClickItem() { DebugMenu::Instance()->Run(name); }

    Ref<Button> button;
    std::string name;
};

namespace {

void FillDebugItemSample(DebugItemTile& tile) {
    tile.Show("Win Battle");
}

}  // namespace

SCREEN("debug_item", DebugItemTile, FillDebugItemSample);
COMPONENT(DebugMenu);

void DebugMenu::AddOption(Application& application) {
    // The callback holds the application by reference, so the application has to live until the
    // option has been handled.
    application.GetCommandLine().Add("--developer", "",
                                     "show the developers' menu, with a player and a server of its own",
                                     [&application](std::string_view) {
                                         isDebugMenuAskedFor = true;
                                         application.defaultProfile = "developer";
                                     });
}

bool DebugMenu::IsAskedFor() {
    return isDebugMenuAskedFor;
}

void DebugMenu::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, panel, toggle, back, title, message, filter, list, frameTimes, cellNames);
    ACTIONS(f, OnClickToggle, OnClickBack);
}

void DebugMenu::OnCreate() {
    Singleton::OnCreate();
    filter->onValueChanged.Connect(this, [this](const std::string&) { ShowItems(); });
    Unfold(false);
}

void DebugMenu::OnClickToggle() {
    Unfold(!panel->IsActiveSelf());
}

void DebugMenu::Unfold(bool open) {
    panel->SetActive(open);
    toggle->GetComponentInChildren<Plate>()->SetCaption(open ? "X" : "D");
    if (open) ShowItems();
}

void DebugMenu::ShowPage(std::string newPage) {
    page = std::move(newPage);
    // With a notification, the handler from OnCreate would list the page one extra time. The old
    // message is cleared before ShowItems, because listing may put up an error that has to stay.
    filter->SetTextWithoutNotify("");
    Tell("");
    list->ScrollTo(0);
    ShowItems();
}

void DebugMenu::Tell(std::string text) {
    message->SetText(std::move(text));
}

std::vector<DebugItem> DebugMenu::ListItems() {
    const auto& pages = DebugPage::GetAll();
    if (const auto shown = pages.find(page); shown != pages.end()) {
        try {
            return shown->second();
        } catch (const std::exception& error) {
            // Some pages need the player, who is not there yet while the game starts.
            Tell(error.what());
            // The page then appears empty under its title, with the reason in the message line.
            return {};
        }
    }
    // Reached for the empty name, and also for a title that no page has.
    std::vector<DebugItem> items;
    for (const auto& [name, list] : pages)
        items.push_back({std::string(name), [this, name = std::string(name)] { ShowPage(name); }});
    items.push_back({"Remove Debug Menu", [this] { Destroy(GetObject()); }, "", true});
    return items;
}

void DebugMenu::ShowItems() {
    const std::string wanted = ToLower(filter->GetText());
    std::vector<std::string> names;
    for (DebugItem& item : ListItems()) {
        // An empty filter is found in every name, so it lets the whole page through.
        if (ToLower(item.name).find(wanted) != std::string::npos) names.push_back(std::move(item.name));
    }

    title->SetText(page.empty() ? "For developers" : page);
    back->GetObject().SetActive(!page.empty());
    // One long name puts the whole page into a single column: a name of 22 chars still allows two
    // columns, one of 23 does not.
    const bool isWide = std::ranges::any_of(names, [](const auto& name) { return name.size() > longestHalfLine; });
    list->Show<DebugItemTile>(std::move(names), &DebugItemTile::Show, {.columns = isWide ? 1 : 2});
}

// What can be done may have changed since the page was shown.
void DebugMenu::Run(std::string_view itemName) {
    // This list owns the function that runs below, so it stays alive even if the item switches the
    // page with ShowPage.
    const std::vector<DebugItem> items = ListItems();
    const auto item = std::ranges::find(items, itemName, &DebugItem::name);
    // The item has gone since the tile was filled, so nothing runs and the page is brought up to
    // date.
    if (item == items.end()) return ShowItems();
    // An empty obstacle clears the message of the item before.
    Tell(item->obstacle);
    if (!item->obstacle.empty()) return;
    try {
        item->run();
    } catch (const std::exception& error) {
        return Tell(error.what());
    }
    // The item may have destroyed the menu, as "Remove Debug Menu" does. Its members must not be
    // touched after that.
    const bool wasRemoved = !FindInstance();
    if (wasRemoved) return;
    // Listing again updates names that tell a state, such as "on" turning into "off".
    item->leadsAway ? Unfold(false) : ShowItems();
}
