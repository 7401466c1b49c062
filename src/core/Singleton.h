#pragma once

#include "engine/scene/LiveComponents.h"

/// Base of a manager that a scene places: `UIManager::Instance()`. It is found, never made. Of two, the older one
/// is the instance. `T` is the deriving class; if that overrides `OnCreate`, it calls this one first.
template <class T>
class Singleton : public Component {
public:
    /// Empty while the scene has none.
    static Ref<T> Instance() {
        if (!instance) instance = FindFirst<T>();
        return instance;
    }
    /// The instance as a class derived from `T`; empty when it is of another.
    template <std::derived_from<T> Derived>
    static Ref<Derived> GetInstance() {
        if (!instance) instance = FindFirst<Derived>();
        return instance.template As<Derived>();
    }
    /// Never searches.
    static bool HasInstance() { return static_cast<bool>(instance); }

    void OnCreate() override {
        if (!instance) instance = static_cast<T*>(this);
    }
    /// Makes way for a successor that is created while this one still lives.
    void Unregister() {
        if (instance == this) instance = nullptr;
    }

private:
    static inline Ref<T> instance;
};
