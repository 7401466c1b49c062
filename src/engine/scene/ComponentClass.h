#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "engine/base/Object.h"

class Component;
class Fields;

/// What the engine knows of one class of components: its name, how to make one, which hooks it overrides, and
/// its template fields.
class ComponentClass {
public:
    template <class T>
    static const ComponentClass& Of() {
        static const ComponentClass instance(typeid(T), T::executionOrder, overrides<decltype(&T::OnPhysicsStep)>,
                                             overrides<decltype(&T::OnFrame)>, overrides<decltype(&T::OnLateFrame)>,
                                             []() -> Component* { return new T; });
        return instance;
    }
    ~ComponentClass();

    /// Among the classes that have a `COMPONENT` line; null for any other name.
    static const ComponentClass* Find(std::string_view name);
    static bool Register(const ComponentClass& componentClass);

    const Fields& GetFields() const;

    const std::string name;
    const int executionOrder;
    const bool hasPhysicsStep;
    const bool hasFrame;
    const bool hasLateFrame;

private:
    friend class Lifecycle;
    friend class LiveComponents;

    template <class Hook>
    static constexpr bool overrides = !std::is_same_v<Hook, void (Component::*)()>;

    ComponentClass(const std::type_info& type, int executionOrder, bool hasPhysicsStep, bool hasFrame,
                   bool hasLateFrame, Component* (*create)());

    Component* (*create)();
    mutable std::shared_ptr<const Fields> fields;
    mutable std::vector<size_t> liveLists;  // the lists of LiveComponents that this class belongs to ...
    mutable size_t testedLiveLists = 0;     // ... among the first so many
};

/// Lets templates name a class of components. Stands in the class's source file.
#define COMPONENT(Class) COMPONENT_NUMBERED(__COUNTER__, Class)
#define COMPONENT_NUMBERED(number, Class) COMPONENT_NAMED(number, Class)
#define COMPONENT_NAMED(number, Class)                              \
    [[maybe_unused]] static const bool component##number##IsKnown = \
        ComponentClass::Register(ComponentClass::Of<Class>())
