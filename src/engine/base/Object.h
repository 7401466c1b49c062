#pragma once

#include <compare>
#include <cstdint>
#include <functional>
#include <string>
#include <typeinfo>

class Object;

/// The identity of an `Object`. No later object gets the same one, so it serves as a key for maps.
struct ObjectId {
    uint32_t slot = 0;
    uint32_t generation = 0;

    auto operator<=>(const ObjectId&) const = default;
};

template <>
struct std::hash<ObjectId> {
    size_t operator()(ObjectId id) const { return size_t{id.generation} << 32 | id.slot; }
};

/// The table behind all handles. It never moves, so reading through a handle is one load and one comparison.
class ObjectTable {
public:
    static Object* Find(ObjectId id) {
        const Slot& slot = slots[id.slot];
        return slot.generation == id.generation ? slot.object : nullptr;
    }

    /// While a tree is cloned, each original names its copy; `ClearCopy` ends that.
    static void SetCopy(ObjectId original, ObjectId copy) { slots[original.slot].link = copy.slot; }
    static void ClearCopy(ObjectId original) { slots[original.slot].link = 0; }
    static ObjectId MapToCopy(ObjectId id);

private:
    friend class Object;

    struct Slot {
        Object* object;
        uint32_t generation;
        uint32_t link;  // in use: the slot of its copy; free: the next free slot
    };
    static constexpr uint32_t capacity = 1 << 20;
    static Slot slots[capacity];  // slot 0 stays empty: it is what an empty handle reads

    static ObjectId Add(Object& object);
    static void Remove(ObjectId id);
};

/// Ties something to an object's life: it hears when the object ends, while the object's memory is still whole.
class Tether {
public:
    Tether() = default;
    Tether(const Tether&) = delete;
    Tether& operator=(const Tether&) = delete;

protected:
    ~Tether() { Untie(); }
    void TieTo(const Object& object);

private:
    friend class Object;

    virtual void OnObjectEnded() = 0;
    void Untie();

    Tether* next = nullptr;
    Tether** previousLink = nullptr;
};

/// Anything that a `Ref` can point to, that can listen to an `Event` and that can have member routines.
/// It needs no scene. Objects belong to the main thread; a copy is another object with an identity of its own.
class Object {
public:
    Object() : id(ObjectTable::Add(*this)) {}
    Object(const Object&) : Object() {}
    Object& operator=(const Object&) { return *this; }
    virtual ~Object() { Retire(); }

    ObjectId GetId() const { return id; }
    bool IsAlive() const { return ObjectTable::Find(id) != nullptr; }
    /// How the log names this object.
    virtual std::string GetLogName() const;

protected:
    /// Ends the object's member routines, then makes every `Ref` to it empty. A class whose waiting routines
    /// hold on to its fields calls this first in its destructor.
    void Retire();

private:
    friend class Tether;

    ObjectId id;
    mutable Tether* tethers = nullptr;
};

/// A class's name as it is written in code.
std::string GetTypeName(const std::type_info& type);
