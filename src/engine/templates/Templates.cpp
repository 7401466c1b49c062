/*
 * Builds object trees from JSON and clones them. Templates::Find takes a path's document from a
 * file or a generator, builds it below the prototype root and caches it, while Build and
 * Instantiate place objects in the scene or below a given parent and wake them last. The cache
 * also lists the paths under construction, so a template that leads back to itself is noticed.
 */
#include "engine/templates/Templates.h"

#include <map>

#include "engine/files/Assets.h"
#include "engine/scene/Lifecycle.h"
#include "engine/scene/World.h"
#include "engine/templates/TemplateNode.h"

namespace {

struct PrototypeCache {
    std::map<std::string, Ref<SceneObject>, std::less<>> byPath;
    std::vector<std::string> pathsBeingBuilt;
};

auto& GetGenerators() {
    static std::map<std::string, std::function<JsonDocument()>, std::less<>> generators;
    return generators;
}

std::optional<JsonDocument> ReadTemplate(std::string_view path) {
    const std::string file = fmt::format("templates/{}.json", path);
    // A file wins over a generator even if it cannot be read; the generator is not asked then.
    if (Assets::Find(file)) return Assets::TryReadJson(file);
    const auto generator = GetGenerators().find(path);
    if (generator == GetGenerators().end()) return std::nullopt;
    return generator->second();
}

SceneObject& GetParentOrRoot(Ref<SceneObject> parent) {
    return parent ? *parent : World::GetRoot();
}

Ref<SceneObject> Wake(SceneObject& object) {
    // The reference is taken before waking, because the object may destroy itself meanwhile; the
    // caller then gets an empty one.
    const Ref woken = object;
    Lifecycle::Get().Wake(object);
    return woken;
}

}  // namespace

Ref<SceneObject> Templates::Find(std::string_view path) {
    PrototypeCache& cache = WorldService<PrototypeCache>();
    // An entry whose prototype was destroyed counts as missing, so the tree is built again.
    if (const auto known = cache.byPath.find(path); known != cache.byPath.end() && known->second) return known->second;

    const std::optional<JsonDocument> document = ReadTemplate(path);
    if (!document) return nullptr;
    if (std::ranges::count(cache.pathsBeingBuilt, path)) Throw("The template {} uses itself", path);
    cache.pathsBeingBuilt.emplace_back(path);
    // Takes the path off again even when building throws; otherwise the next request would look
    // like a cycle.
    const Hold building([&] { cache.pathsBeingBuilt.pop_back(); });
    const Ref prototype = BuildPrototype(document->GetRoot(), path);
    cache.byPath[std::string(path)] = prototype;
    return prototype;
}

SceneObject& Templates::Get(std::string_view path) {
    const Ref<SceneObject> prototype = Find(path);
    if (!prototype) Throw("There is no template {}", path);
    return *prototype;
}

bool Templates::AddGenerator(std::string path, std::function<JsonDocument()> generate) {
    return GetGenerators().insert_or_assign(std::move(path), std::move(generate)).second;
}

Ref<SceneObject> Templates::Build(JsonView node, Ref<SceneObject> parent) {
    return Wake(TemplateNode::BuildTree(node, GetParentOrRoot(parent), ""));
}

SceneObject& Templates::BuildPrototype(JsonView node, std::string_view path) {
    return TemplateNode::BuildTree(node, Lifecycle::Get().GetPrototypeRoot(), path);
}

Ref<SceneObject> Instantiate(SceneObject& original, Ref<SceneObject> parent) {
    if (!original.IsAlive()) Throw("{} was destroyed and cannot be cloned", original.GetName());
    // The copy sleeps until its fields are filled in, so `OnCreate` finds the original's values.
    SceneObject& copy = Lifecycle::CreateDormant(original.GetName(), GetParentOrRoot(parent));
    Lifecycle::CopyInto(original, copy);
    return Wake(copy);
}
