#pragma once

#include <memory>

/// Base of a manager that is not part of any scene. `T` is made on first use and lives until `Destroy`.
template <class T>
class DetachedSingleton {
public:
    static T& Instance() {
        if (!instance) instance = std::make_unique<T>();
        return *instance;
    }
    static bool HasInstance() { return instance != nullptr; }
    static void Destroy() { instance.reset(); }

private:
    static inline std::unique_ptr<T> instance;
};
