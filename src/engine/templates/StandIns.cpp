#include "engine/templates/StandIns.h"

#include "engine/files/Assets.h"
#include "engine/scene/Lifecycle.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"

namespace {

using PrototypesByName = std::map<std::string, Ref<SceneObject>>;

void Complete(Component& component, SceneObject& standIn);

/// One component of each class serves all links, so links in a circle end.
void LeadTo(FieldPlace link, SceneObject& standIn) {
    if (link.type->Link(link.address, standIn)) return;
    const ComponentClass* componentClass = ComponentClass::Find(GetTypeName(link.type->target));
    if (!componentClass) return;
    const Ref<Component> added = standIn.AddComponent(*componentClass);
    link.type->Link(link.address, standIn);
    Complete(*added, standIn);
}

void Complete(Component& component, SceneObject& standIn) {
    VisitFields(component, [&](const std::string&, FieldPlace place) {
        if (place.type->kind == FieldType::Kind::Link && !std::get<Ref<Object>>(place.type->GetValue(place.address)))
            LeadTo(place, standIn);
    });
}

}  // namespace

void StandIns::Complete(SceneObject& object) {
    SceneObject& standIn = Lifecycle::CreateDormant("StandIn", object);
    standIn.SetActive(false);
    for (const auto& component : object.GetAllComponents()) ::Complete(*component, standIn);
}

SceneObject& StandIns::GetPrototype(std::string_view path, const std::string& className) {
    Assets::Report("There is no template \"{}\" with a {}", path, className);
    Ref<SceneObject>& prototype = WorldService<PrototypesByName>()[className];
    if (prototype) return *prototype;
    prototype = Lifecycle::CreateDormant(className, Lifecycle::Get().GetPrototypeRoot());
    prototype->GetRect();
    if (const ComponentClass* known = ComponentClass::Find(className)) prototype->AddComponent(*known);
    Complete(*prototype);
    return *prototype;
}
