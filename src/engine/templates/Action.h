/*
 * Turns a component's method into an `Action` that can be called with a loosely typed argument.
 * `Action::Of` takes the method as a template argument; `Signature` derives from its type which
 * parameter it takes and supplies an `Invoke` of one common function type. At the call, `Invoke`
 * casts the component to the method's class and `Convert` turns the argument into the parameter's
 * type, or throws.
 */
#pragma once

#include <string>
#include <variant>

#include "engine/base/EnumNames.h"
#include "engine/base/Log.h"
#include "engine/scene/Component.h"

/// The one value that can go with a call by name.
using Argument = std::variant<std::monostate, bool, int, float, std::string, Ref<Object>>;

/// An operation of a component that data may name: a button's click, a clip's event, a message.
struct Action {
    enum class Parameter { None, Bool, Int, Float, Text, Object };

    template <auto method>
    static Action Of();

    // Empty after `Of`; `Fields::AddActions` fills it in. It is a view, so the text behind it must
    // outlive the action.
    std::string_view name;
    Parameter parameter;
    // The component must be of the method's class: the cast inside is unchecked.
    void (*invoke)(Component&, const Argument&);
};

namespace ActionDetail {

template <class T>
constexpr bool isRef = false;
template <class T>
constexpr bool isRef<Ref<T>> = true;

/// An object stands for its components and for those around it, so `$self` on a tile's button is the tile.
template <class T>
Ref<T> ConvertObject(const Ref<Object>& given) {
    if constexpr (std::is_base_of_v<Component, T>) {
        if (const auto object = given.As<SceneObject>()) return object->GetComponentInParents<T>();
    }
    return given.As<T>();
}

// Numbers, flags and enums convert into each other, so 2.7 becomes 2 for an int and true for a
// bool. Text serves enums by name and text parameters; a number never becomes text. A missing
// argument always throws.
template <class T>
T Convert(const Argument& argument) {
    const auto* text = std::get_if<std::string>(&argument);
    if constexpr (NamedEnum<T>) {
        // Text that names no enum value falls through to the exception at the end.
        if (const auto named = text ? ParseEnum<T>(*text) : std::nullopt) return *named;
    }
    if constexpr (isRef<T>) {
        if (const auto* object = std::get_if<Ref<Object>>(&argument)) return ConvertObject<typename T::Target>(*object);
    } else if constexpr (std::is_arithmetic_v<T> || std::is_enum_v<T>) {
        if (const auto* flag = std::get_if<bool>(&argument)) return static_cast<T>(*flag);
        if (const auto* whole = std::get_if<int>(&argument)) return static_cast<T>(*whole);
        if (const auto* number = std::get_if<float>(&argument)) return static_cast<T>(*number);
    } else if (text) {
        return T(*text);
    }
    Throw("The action needs an argument of type {}", GetTypeName(typeid(T)));
}

// A method without parameters passes an empty pack, so the default `void` applies and gives
// `None`.
template <class T = void>
constexpr Action::Parameter GetParameter() {
    if (std::is_void_v<T>) return Action::Parameter::None;
    if (isRef<T>) return Action::Parameter::Object;
    // Must come before the integral test, which bool would pass as well.
    if (std::is_same_v<T, bool>) return Action::Parameter::Bool;
    if (std::is_floating_point_v<T>) return Action::Parameter::Float;
    return std::is_integral_v<T> || std::is_enum_v<T> ? Action::Parameter::Int : Action::Parameter::Text;
}

template <class Method>
struct Signature;

template <class Result, class Class, class... Parameters>
struct Signature<Result (Class::*)(Parameters...)> {
    static_assert(sizeof...(Parameters) <= 1, "An action takes at most one argument");

    static constexpr Action::Parameter parameter = GetParameter<std::decay_t<Parameters>...>();

    template <auto method>
    static void Invoke(Component& component, [[maybe_unused]] const Argument& argument) {
        auto& self = static_cast<Class&>(component);
        // A routine has to be started on its component; any other result is dropped.
        if constexpr (std::is_same_v<Result, Routine>) {
            self.StartRoutine((self.*method)(Convert<std::decay_t<Parameters>>(argument)...));
        } else {
            static_cast<void>((self.*method)(Convert<std::decay_t<Parameters>>(argument)...));
        }
    }
};

// Const methods have a different pointer type but otherwise behave the same, so everything is
// inherited.
template <class Result, class Class, class... Parameters>
struct Signature<Result (Class::*)(Parameters...) const> : Signature<Result (Class::*)(Parameters...)> {};

}  // namespace ActionDetail

template <auto method>
Action Action::Of() {
    using Signature = ActionDetail::Signature<decltype(method)>;
    return {{}, Signature::parameter, &Signature::template Invoke<method>};
}
