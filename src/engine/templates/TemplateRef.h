#pragma once

#include "engine/templates/Templates.h"

/// A field that names what a component makes copies of: a template's path, or in a file also a node written in place.
template <class T = SceneObject>
class TemplateRef {
public:
    TemplateRef() = default;
    explicit TemplateRef(std::string path) : path(std::move(path)) {}
    explicit TemplateRef(SceneObject& prototype) : prototype(prototype) {}

    explicit operator bool() const { return prototype || !path.empty(); }
    /// Empty when nothing is named, or what is named does not exist.
    Ref<SceneObject> FindPrototype() const {
        if (!prototype && !path.empty()) prototype = Templates::Find(path);
        return prototype;
    }

    Ref<T> Instantiate(Ref<SceneObject> parent = {}) const {
        return ::Instantiate(Templates::Need<T>(FindPrototype(), path), parent);
    }

    void Read(JsonView json) {
        path = json.IsText() ? json.AsText() : "";
        prototype = json.IsObject() ? &Templates::BuildPrototype(json, GetTypeName(typeid(T))) : nullptr;
    }

private:
    std::string path;
    mutable Ref<SceneObject> prototype;
};
