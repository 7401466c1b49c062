#pragma once

#include "core/Singleton.h"

/// Makes the component below the world's persistent parent, from the template "singletons/<Class>" if there is one.
/// Does nothing while `isBeingCreated`, which is true until the component is made.
void CreatePersistentSingleton(const ComponentClass& componentClass, bool& isBeingCreated);

/// Base of a manager that is made on first use and survives the loading of scenes.
template <class T>
class QelSingleton : public Singleton<T> {
public:
    static Ref<T> Instance() {
        const Ref<T> present = FindInstance();
        return present ? present : GetInstance<T>();
    }

    /// Makes a `Derived` if there is no instance yet.
    template <std::derived_from<T> Derived>
    static Ref<Derived> GetInstance() {
        if (!FindInstance()) CreatePersistentSingleton(ComponentClass::Of<Derived>(), isBeingCreated);
        return FindInstance().template As<Derived>();
    }

    /// Never makes one.
    static Ref<T> FindInstance() { return Singleton<T>::Instance(); }

private:
    static inline bool isBeingCreated = false;
};
