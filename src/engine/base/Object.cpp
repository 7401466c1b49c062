/*
 * Gives each object a slot in a fixed table and a generation that tells it from earlier users of
 * that slot. Freed slots form a list through their links and are reused before untouched ones.
 * Tethers hang on their object in a linked list, which is emptied before the slot is given back.
 */
#include "engine/base/Object.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>
#include <utility>

#include "engine/base/Log.h"
#include "engine/base/Ref.h"

ObjectTable::Slot ObjectTable::slots[capacity];

namespace {

uint32_t firstFreeSlot = 0;
// Slot 0 is never handed out, so 0 can mean "none" in the free list and in the copy links.
uint32_t firstUntouchedSlot = 1;
std::string (*emptyRefNamer)(const void* address) = nullptr;

}  // namespace

ObjectId ObjectTable::Add(Object& object) {
    if (firstFreeSlot == 0) {
        if (firstUntouchedSlot == capacity) Throw("More than {} objects are alive", capacity - 1);
        firstFreeSlot = firstUntouchedSlot++;
    }
    const uint32_t index = firstFreeSlot;
    Slot& slot = slots[index];
    firstFreeSlot = std::exchange(slot.link, 0);
    slot.object = &object;
    return {index, slot.generation};
}

void ObjectTable::Remove(ObjectId id) {
    // Raising the generation makes handles to the old object read as empty, even once the slot is
    // reused.
    slots[id.slot] = {nullptr, id.generation + 1, std::exchange(firstFreeSlot, id.slot)};
}

ObjectId ObjectTable::MapToCopy(ObjectId id) {
    // The link of a free slot names the next free slot, not a copy, hence the check that the
    // object is alive.
    const uint32_t copy = Find(id) ? slots[id.slot].link : 0;
    return copy == 0 ? id : ObjectId{copy, slots[copy].generation};
}

void Tether::TieTo(const Object& object) {
    next = std::exchange(object.tethers, this);
    // Points at whichever pointer leads to this tether, the object's head or a neighbour's `next`,
    // so untying needs no search.
    previousLink = &object.tethers;
    if (next) next->previousLink = &next;
}

void Tether::Untie() {
    if (!previousLink) return;
    *previousLink = next;
    if (next) next->previousLink = previousLink;
    previousLink = nullptr;
}

std::string Object::GetLogName() const {
    return GetTypeName(typeid(*this));
}

void Object::Retire() {
    // Reads the head afresh each time, since a callback may untie other tethers.
    while (Tether* tether = tethers) {
        tether->Untie();
        tether->OnObjectEnded();
    }
    // A derived destructor may have retired the object already; removing it twice would corrupt
    // the free list.
    if (IsAlive()) ObjectTable::Remove(id);
}

std::string GetTypeName(const std::type_info& type) {
    const std::unique_ptr<char, decltype(&std::free)> demangled(
        abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr), &std::free);
    std::string_view name = demangled ? demangled.get() : type.name();
    constexpr std::string_view anonymous = "(anonymous namespace)::";
    if (name.starts_with(anonymous)) name.remove_prefix(anonymous.size());
    return std::string(name);
}

void ThrowEmptyRef(const std::type_info& type, const void* address) {
    const std::string field = emptyRefNamer ? emptyRefNamer(address) : "";
    Throw("An empty Ref<{}> was used{}{}", GetTypeName(type), field.empty() ? "" : ": ", field);
}

bool SetEmptyRefNamer(std::string (*namer)(const void* address)) {
    emptyRefNamer = namer;
    return true;
}
