#pragma once

#include "engine/templates/Templates.h"
#include "ui/framework/screens/OptionalFields.h"
#include "ui/framework/screens/ScreenInfo.h"

class UIScreen;

/// Finds the template of a screen or a tile by its short name. A name comes from a `SCREEN` line, whose template is
/// "screens/<short name>", or from a row of "Prefabs/prefabs_ui.json", which can also give it a title, another path,
/// and paths for feature gates.
class UITemplates {
public:
    /// What a `SCREEN` line says. With its sample, `--screen` and the tests open it out of its context.
    struct Registration {
        std::string_view shortName;
        const ComponentClass* componentClass;
        bool isScreen;
        /// Makes the parameters of a screen or a tab page.
        ScreenInfo (*makeSample)() = nullptr;
        /// Fills a tile.
        std::function<void(Component&)> fillSample;
    };

    template <class T>
    static bool Register(std::string_view shortName, ScreenInfo (*makeSample)() = nullptr) {
        return Add({shortName, &ComponentClass::Of<T>(), std::is_base_of_v<UIScreen, T>, makeSample, {}});
    }
    template <class T>
    static bool Register(std::string_view shortName, void (*fillSample)(T&)) {
        const auto fill = [fillSample](Component& tile) { fillSample(static_cast<T&>(tile)); };
        return Add({shortName, &ComponentClass::Of<T>(), std::is_base_of_v<UIScreen, T>, nullptr, fill});
    }
    /// The result is sorted by short name.
    static std::vector<Registration> GetRegistrations();
    /// Both return null when there is no such `SCREEN` line. Of several for one class, the first by name is taken.
    static const Registration* FindRegistration(std::string_view shortName);
    static const Registration* FindRegistration(const ComponentClass& componentClass);

    /// Returns the prototype, or nothing for an unknown name or a screen without its file. For a tile without its file,
    /// one that shows nothing stands in.
    static Ref<SceneObject> GetTemplate(std::string_view shortName);
    template <class T>
    static Ref<T> GetTemplateComponent(std::string_view shortName) {
        const Ref<SceneObject> prototype = GetTemplate(shortName);
        return prototype ? prototype->GetComponent<T>() : nullptr;
    }
    /// Both throw where `GetTemplate` returns nothing.
    static SceneObject& RequireTemplate(std::string_view shortName);
    template <class T>
    static T& RequireTemplateComponent(std::string_view shortName) {
        return Templates::Need<T>(RequireTemplate(shortName), GetPath(shortName));
    }

    /// The last path whose gate is on, else the name's own; empty for an unknown name.
    static std::string GetPath(std::string_view shortName);
    /// Returns the text key of the title: that of the name's row, else the screen's `screenTitle`. It may be empty.
    static std::string GetTitle(std::string_view shortName);

    /// Builds the prototype in a frame of its own, so that the first push does not stall.
    static Routine PreloadTemplate(std::string shortName);
    /// Frees the prototype; it is built anew when it is needed.
    static void RemoveTemplate(std::string_view shortName);

private:
    static bool Add(Registration registration);
};

/// Gives a class of screens or tiles its short name: `SCREEN("frontEnd_store", StoreMain);` A third argument names its
/// sample: `ScreenInfo MakeStoreSample()` for a screen or a tab page, `void FillSample(Tile&)` for a tile.
#define SCREEN(shortName, Class, ...) SCREEN_NUMBERED(__COUNTER__, shortName, Class, __VA_ARGS__)
#define SCREEN_NUMBERED(number, ...) SCREEN_NAMED(number, __VA_ARGS__)
#define SCREEN_NAMED(number, shortName, Class, ...)              \
    [[maybe_unused]] static const bool screen##number##IsKnown = \
        UITemplates::Register<Class>(shortName __VA_OPT__(, ) __VA_ARGS__)
