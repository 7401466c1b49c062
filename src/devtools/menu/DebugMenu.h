#pragma once

#include "core/QelSingleton.h"
#include "devtools/menu/DebugPage.h"
#include "engine/scene/SceneObject.h"

class Application;
class Button;
class InputField;
class Label;
class TileList;

/// The developers' menu: a small plate at the left edge of every scene unfolds it. It exists only in a program that was
/// started with `--developer`. See docs/developer-menu.md.
class DebugMenu : public QelSingleton<DebugMenu> {
public:
    static void AddOption(Application& application);
    static bool IsAskedFor();

    void Describe(Fields& f) override;
    void OnCreate() override;

    /// An empty title shows the list of all pages.
    void ShowPage(std::string title);
    /// Runs an item of the page.
    void Run(std::string_view itemName);
    /// Shows what an item has found out or done, until the next one runs.
    void Tell(std::string text);
    void ToggleFrameTimes() { frameTimes->SetActive(!frameTimes->IsActiveSelf()); }
    void ToggleCellNames() { cellNames->SetActive(!cellNames->IsActiveSelf()); }

private:
    void OnClickToggle();
    void OnClickBack() { ShowPage(""); }
    std::vector<DebugItem> ListItems();
    void ShowItems();
    void Unfold(bool open);

    Ref<SceneObject> panel;
    Ref<Button> toggle;
    Ref<Button> back;
    Ref<Label> title;
    Ref<Label> message;
    Ref<InputField> filter;
    Ref<TileList> list;
    Ref<SceneObject> frameTimes;
    Ref<SceneObject> cellNames;

    std::string page;
};
