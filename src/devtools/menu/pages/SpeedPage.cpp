// What shows how long frames take, and what they spend their time on.

#include "devtools/menu/DebugMenu.h"
#include "engine/canvas/Canvas.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/Light.h"
#include "engine/scene/World.h"
#include "resources/quality/LowEndManager.h"

namespace {

/// All cameras, canvases or lights that the developer has switched off.
template <class T>
class SwitchedOff {
public:
    // One press switches off what is on, and the next switches the same components on again. What
    // was off before the first press is never listed, so it stays off.
    void Toggle() {
        if (!IsEmpty()) {
            SetEnabled(true);
            return components.clear();
        }
        // The list can still hold references whose components have gone. `IsEmpty` looks past
        // them, so they are removed here before the new ones come in.
        components.clear();
        for (const Ref<T> component : FindAll<T>()) {
            // The menu's own components are spared, or the developer could not see or press the
            // item that switches the rest on again.
            if (component->IsEnabled() && !component->GetObject().IsInside(DebugMenu::Instance()->GetObject()))
                components.push_back(component);
        }
        SetEnabled(false);
    }

    /// They may all have gone with their scene.
    bool IsEmpty() const {
        return std::ranges::none_of(components, [](const Ref<T>& component) { return bool(component); });
    }

private:
    void SetEnabled(bool on) {
        for (const Ref<T>& component : components) {
            // Some components may have gone while others are still there.
            if (component) component->SetEnabled(on);
        }
    }

    std::vector<Ref<T>> components;
};

template <class T>
DebugItem MakeSwitch(std::string_view kind) {
    // The name and the action ask for the same service, one for each type, so the state outlasts
    // this list of items.
    const bool isOn = WorldService<SwitchedOff<T>>().IsEmpty();
    return {fmt::format("{}: {}", kind, isOn ? "on" : "off"), [] { WorldService<SwitchedOff<T>>().Toggle(); }};
}

DebugItem MakeResolutionItem(int percent) {
    // Dividing by a float keeps the fraction: 85 becomes 0.85, where whole numbers would give 0.
    return {fmt::format("Resolution {}%", percent), [percent] { LowEndManager::SetResolution(percent / 100.0f); }};
}

std::vector<DebugItem> ListSpeedTools() {
    return {{"Frame times", [] { DebugMenu::Instance()->ToggleFrameTimes(); }},
            {"Low-end mode", [] { LowEndManager::Instance()->Init(); }},
            MakeSwitch<Camera>("Cameras"),
            MakeSwitch<Canvas>("Canvases"),
            MakeSwitch<Light>("Lights"),
            MakeResolutionItem(50),
            MakeResolutionItem(75),
            MakeResolutionItem(85)};
}
DEBUG_PAGE("Speed", ListSpeedTools);

}  // namespace
