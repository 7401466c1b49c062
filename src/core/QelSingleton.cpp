/*
 * Makes the object and the component of a singleton on demand, from its template or from an empty
 * object.
 */
#include "core/QelSingleton.h"

#include <utility>

#include "core/scene/SceneUtils.h"
#include "engine/base/Hold.h"
#include "engine/scene/World.h"
#include "engine/templates/Templates.h"

void CreatePersistentSingleton(const ComponentClass& componentClass, bool& isBeingCreated) {
    // If making the component asks for the same singleton again, the inner call stops here instead
    // of making a second one.
    if (std::exchange(isBeingCreated, true)) return;
    const Hold creation([&isBeingCreated] { isBeingCreated = false; });
    SceneObject& parent = World::GetPersistentParent();
    const Ref<SceneObject> prototype = Templates::Find("singletons/" + componentClass.name);
    const Ref<SceneObject> object = prototype
                                        ? Instantiate(*prototype, parent)
                                        : SceneObject::Create("AutomaticallyCreated" + componentClass.name, parent);
    // A template may already carry the component, which must not be added twice.
    EngineUtils::GetOrAddComponent(*object, componentClass);
}
