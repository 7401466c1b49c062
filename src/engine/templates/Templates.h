#pragma once

#include <functional>

#include "engine/base/JsonView.h"
#include "engine/base/Log.h"
#include "engine/scene/Component.h"
#include "engine/templates/StandIns.h"

/// Prototypes: trees of objects outside the scene, built from "templates/<path>.json" when first asked for and then
/// cloned. Code may read and write a prototype; later copies inherit that. docs/templates.md has the format.
class Templates {
public:
    /// Empty when there is no such template, or its file cannot be read. Any other fault costs only its node's key, and
    /// is reported.
    static Ref<SceneObject> Find(std::string_view path);
    static SceneObject& Get(std::string_view path);
    /// The `T` of the prototype, which may be empty. If a fault in the template at `path` has cost it, a plain one that
    /// nobody sees stands in.
    template <class T>
    static T& Need(Ref<SceneObject> prototype, std::string_view path);
    /// `generate` gives the template's text for a path that has no file.
    static bool AddGenerator(std::string path, std::function<JsonDocument()> generate);

    /// Builds one node below `parent`, which may be a prototype, or as a root of the scene. Its ids reach the
    /// components around `parent`.
    static Ref<SceneObject> Build(JsonView node, Ref<SceneObject> parent = {});
    static SceneObject& BuildPrototype(JsonView node, std::string_view path);
};

/// Clones `original`, a prototype or a live object, with its name, local pose and template fields. References within
/// it point into the copy. The copy is empty if it destroyed itself in `OnCreate`.
Ref<SceneObject> Instantiate(SceneObject& original, Ref<SceneObject> parent = {});

/// Clones the component's object and gives the copy's first `T`.
template <std::derived_from<Component> T>
Ref<T> Instantiate(T& original, Ref<SceneObject> parent = {}) {
    const Ref<SceneObject> copy = Instantiate(original.GetObject(), parent);
    return copy ? copy->GetComponent<T>() : nullptr;
}

template <class T>
T& Templates::Need(Ref<SceneObject> prototype, std::string_view path) {
    if constexpr (std::is_same_v<T, SceneObject>) {
        return prototype ? *prototype : StandIns::GetPrototype(path, GetTypeName(typeid(T)));
    } else {
        const Ref<T> component = prototype ? prototype->GetComponent<T>() : nullptr;
        return component ? *component : *StandIns::GetPrototype(path, GetTypeName(typeid(T))).GetComponent<T>();
    }
}

/// Clones the template at `path`, whose root must have a `T`.
template <class T = SceneObject>
Ref<T> Instantiate(std::string_view path, Ref<SceneObject> parent = {}) {
    return Instantiate(Templates::Need<T>(Templates::Find(path), path), parent);
}
