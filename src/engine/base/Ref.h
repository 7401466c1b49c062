#pragma once

#include <concepts>
#include <cstddef>

#include "engine/base/Object.h"

/// `address` is where the empty handle lies, so that the error can name the field.
[[noreturn]] void ThrowEmptyRef(const std::type_info& type, const void* address);
/// Installs the function that turns such an address into a field's name, or into an empty text.
bool SetEmptyRefNamer(std::string (*namer)(const void* address));

/// A handle to an `Object` that reads as empty once the object was destroyed. Using an empty one throws.
/// A dead handle keeps its identity: it equals the other handles to the same object, and no others.
template <class T>
class Ref {
public:
    using Target = T;

    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) : id(object ? object->GetId() : ObjectId{}) {}
    template <std::derived_from<T> Derived>
    Ref(Derived& object) : id(object.GetId()) {}
    template <class Derived>
    Ref(const Ref<Derived>& other) requires std::convertible_to<Derived*, T*> : id(other.GetId()) {}

    /// The caller vouches that `id` belongs to a `T`.
    static Ref FromId(ObjectId id) {
        Ref ref;
        ref.id = id;
        return ref;
    }

    ObjectId GetId() const { return id; }
    explicit operator bool() const { return ObjectTable::Find(id) != nullptr; }
    /// Null when empty. The pointer is good for the current call only.
    T* Get() const { return static_cast<T*>(ObjectTable::Find(id)); }
    T* operator->() const { return &**this; }
    T& operator*() const {
        T* object = Get();
        if (!object) ThrowEmptyRef(typeid(T), this);
        return *object;
    }

    /// Empty unless the object is a `Derived`.
    template <class Derived>
    Ref<Derived> As() const {
        return dynamic_cast<Derived*>(Get());
    }

    template <class Other>
    bool operator==(const Ref<Other>& other) const {
        return id == other.GetId();
    }
    bool operator==(const Object* object) const { return object ? id == object->GetId() : !*this; }

private:
    ObjectId id;
};

template <class T>
Ref(T&) -> Ref<T>;
template <class T>
Ref(Ref<T>&) -> Ref<T>;
template <class T>
Ref(T*&) -> Ref<T>;
