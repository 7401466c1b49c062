#pragma once

#include "engine/base/Log.h"
#include "engine/scene/Component.h"
#include "ui/framework/screens/ScreenInfo.h"

/// Finds the template of a screen or a widget by its short name. A name comes from a `SCREEN` line, whose template is
/// "screens/<short name>", or from a row of "Prefabs/prefabs_ui.json", which can also give it a title, another path,
/// and paths for feature gates. A `SCREEN` line without a file gets the automatic layout, which is also the template
/// "auto/<short name>".
class UITemplates {
public:
    struct Registration {
        std::string_view shortName;
        const ComponentClass* componentClass;
        /// Parameters with which the screen can be opened out of its context, for tests and the gallery.
        ScreenInfo (*makeSample)() = nullptr;
    };

    static bool Register(Registration registration);
    /// Sorted by short name.
    static std::vector<Registration> GetRegistrations();
    /// The first for this class; null when it has no `SCREEN` line.
    static const Registration* FindRegistration(const ComponentClass* componentClass);

    /// The prototype; empty for an unknown name.
    static Ref<SceneObject> GetTemplate(std::string_view shortName);
    template <class T>
    static Ref<T> GetTemplateComponent(std::string_view shortName) {
        const Ref<SceneObject> prototype = GetTemplate(shortName);
        return prototype ? prototype->GetComponent<T>() : nullptr;
    }
    /// Both throw where the two above give nothing.
    static SceneObject& RequireTemplate(std::string_view shortName);
    template <class T>
    static T& RequireTemplateComponent(std::string_view shortName) {
        const Ref<T> component = RequireTemplate(shortName).GetComponent<T>();
        if (!component) Throw("The template {} is no {}", shortName, GetTypeName(typeid(T)));
        return *component;
    }

    /// The last path whose gate is on, else the name's own; empty for an unknown name.
    static std::string GetPath(std::string_view shortName);
    /// A text key, or empty.
    static std::string GetTitle(std::string_view shortName);

    /// Builds the prototype in a frame of its own, so that the first push does not stall.
    static Routine PreloadTemplate(std::string shortName);
    /// Frees the prototype; it is built anew when it is needed.
    static void RemoveTemplate(std::string_view shortName);
};

/// Gives a class of screens or widgets its short name: `SCREEN("frontEnd_store", StoreMain);`
/// A third argument names a function that makes sample parameters.
#define SCREEN(shortName, Class, ...) SCREEN_ON_LINE(__LINE__, shortName, Class, __VA_ARGS__)
#define SCREEN_ON_LINE(line, ...) SCREEN_NAMED(line, __VA_ARGS__)
#define SCREEN_NAMED(line, shortName, Class, ...)                    \
    [[maybe_unused]] static const bool screenOnLine##line##IsKnown = \
        UITemplates::Register({shortName, &ComponentClass::Of<Class>(), __VA_ARGS__})
