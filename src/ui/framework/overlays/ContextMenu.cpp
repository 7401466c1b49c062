/*
 * Builds one button for each entry, places the panel and keeps it open until an entry is chosen or
 * the menu is closed. Both ways lead through `Hide`, which acts only on an open menu and then
 * fades it out. `acts` decides whether the chosen action runs before or after the fade.
 */
#include "ui/framework/overlays/ContextMenu.h"

#include "engine/scene/RectTransform.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Plate.h"
#include "ui/framework/input/BackButtonManager.h"
#include "ui/framework/overlays/KeepOnScreen.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(ContextMenu);

namespace {

std::string_view GetPlateStyle(NewButtonContext::ButtonColor color) {
    using enum NewButtonContext::ButtonColor;
    switch (color) {
    case Gold:
    case Orange: return "gold";
    case Green: return "green";
    case Red: return "red";
    case Grey:
    case White: return "paper";
    default: return "teal";
    }
}

}  // namespace

void ContextMenu::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, sheet, panel, entryTemplate, showTween, hideTween);
    ACTIONS(f, Close);
}

void ContextMenu::OnCreate() {
    UIManager::Instance()->onScreenChanging.Connect(this, &ContextMenu::Close);
}

void ContextMenu::Show(Vec3 position, std::vector<NewButtonContext> newEntries, Acts when) {
    entries = std::move(newEntries);
    acts = when;
    isOpen = true;
    sheet->SetActive(true);
    panel->GetObject().DestroyChildren();
    for (size_t i = 0; i < entries.size(); ++i) {
        const Ref<Button> button = entryTemplate.Instantiate(panel->GetObject());
        const Ref<Plate> plate = button->GetComponentInChildren<Plate>();
        plate->SetStyle(GetPlateStyle(entries[i].btnColor));
        plate->SetCaption(entries[i].title);
        button->SetInteractable(!entries[i].disabled);
        button->onClick.Connect(this, [this, i] { Choose(i); });
    }
    // The panel is placed only after it has been filled, because `KeepOnScreen` measures it with
    // its new buttons.
    panel->GetTransform().SetPosition(position);
    KeepOnScreen(*panel);
    BackButtonManager::SetTakesBackKey({this, &ContextMenu::Close}, true);
    showTween->Play();
}

void ContextMenu::Choose(size_t index) {
    // Buttons can still be tapped during the fade, when `entries` is already empty and the index
    // would point at nothing.
    if (!isOpen) return;
    // A copy, because hiding clears `entries` and the function stored there with it.
    const std::function<void()> action = entries[index].onClickCallback;
    if (acts == Acts::WhenHidden) return Hide(action);
    // Closed before the action runs, so that an action that opens this menu again does not have
    // its new entries cleared.
    Close();
    if (action) action();
}

void ContextMenu::Hide(std::function<void()> then) {
    if (!std::exchange(isOpen, false)) return;
    entries.clear();
    BackButtonManager::SetTakesBackKey({this, &ContextMenu::Close}, false);
    StartRoutine(FadeOut(std::move(then)));
}

Routine ContextMenu::FadeOut(std::function<void()> then) {
    co_await hideTween->PlayAndWait();
    sheet->SetActive(isOpen);  // it may have been opened anew
    if (then) then();
}
