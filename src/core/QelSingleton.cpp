#include "core/QelSingleton.h"

#include "engine/scene/World.h"
#include "engine/templates/Templates.h"

void CreatePersistentSingleton(const ComponentClass& componentClass) {
    SceneObject& parent = World::GetPersistentParent();
    const Ref<SceneObject> prototype = Templates::Find("singletons/" + componentClass.name);
    const Ref<SceneObject> object = prototype ? Instantiate(*prototype, parent)
                                              : SceneObject::Create("AutomaticallyCreated" + componentClass.name, parent);

    const auto isOfClass = [&](const auto& component) { return &component->GetClass() == &componentClass; };
    if (std::ranges::none_of(object->GetAllComponents(), isOfClass)) object->AddComponent(componentClass);
}
