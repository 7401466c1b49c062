/*
 * Maps names to classes of components, and builds the template fields of a class from a throwaway
 * instance when they are first asked for.
 */
#include "engine/scene/ComponentClass.h"

#include <map>

#include "engine/base/Log.h"
#include "engine/scene/Component.h"
#include "engine/templates/Fields.h"

namespace {

auto& GetRegistry() {
    // Built at first use, because `COMPONENT` lines register from static initialisers of several
    // source files, whose order is not fixed. The keys are views into each class's own `name`.
    static std::map<std::string_view, const ComponentClass*> classes;
    return classes;
}

}  // namespace

ComponentClass::ComponentClass(const std::type_info& type, int executionOrder, bool hasPhysicsStep, bool hasFrame,
                               bool hasLateFrame, Component* (*create)())
    : name(GetTypeName(type)),
      executionOrder(executionOrder),
      hasPhysicsStep(hasPhysicsStep),
      hasFrame(hasFrame),
      hasLateFrame(hasLateFrame),
      create(create) {}

ComponentClass::~ComponentClass() = default;

const ComponentClass* ComponentClass::Find(std::string_view name) {
    const auto found = GetRegistry().find(name);
    return found == GetRegistry().end() ? nullptr : found->second;
}

bool ComponentClass::Register(const ComponentClass& componentClass) {
    // `emplace` keeps an existing entry: the same class again gives false, another class of that
    // name throws.
    const auto [entry, isNew] = GetRegistry().emplace(componentClass.name, &componentClass);
    if (entry->second != &componentClass) Throw("Two classes of components are named {}", componentClass.name);
    return isNew;
}

const Fields& ComponentClass::GetFields() const {
    if (!fields) {
        // The sample has no object, so a component's constructor must do without one.
        const std::unique_ptr<Component> sample(create());
        fields = std::make_shared<Fields>(Fields::Of(*sample));
    }
    return *fields;
}
