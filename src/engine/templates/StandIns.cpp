#include "engine/templates/StandIns.h"

#include "engine/files/Assets.h"
#include "engine/rendering/Camera.h"
#include "engine/scene/Lifecycle.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"

namespace {

using PrototypesByName = std::map<std::string, Ref<SceneObject>>;

/// Code may ask for a place of a list that the template was to fill, so an empty one gets as many as any has.
constexpr size_t placesInList = 12;
/// Code asks objects for these without a link.
constexpr std::array usualWidgets{"Button", "Label", "CanvasGroup"};

void Complete(const Fields& fields, void* owner, SceneObject& standIn);

void Add(std::string_view className, SceneObject& object) {
    const ComponentClass* known = ComponentClass::Find(className);
    const auto isKnown = [known](const auto& component) { return &component->GetClass() == known; };
    if (known && std::ranges::none_of(object.GetAllComponents(), isKnown)) object.AddComponent(*known);
}

SceneObject& AddPart(std::string name, SceneObject& standIn) {
    SceneObject& part = Lifecycle::CreateDormant(std::move(name), standIn);
    part.GetRect();
    for (const char* widget : usualWidgets) Add(widget, part);
    return part;
}

/// One component of each class serves all links, so links in a circle end. Each has an object of its own, so that none
/// moves itself when it moves what it leads to.
void LeadTo(FieldPlace link, SceneObject& standIn) {
    for (const auto& part : standIn.GetChildren()) {
        if (link.type->Link(link.address, *part)) return;
    }
    const std::string name = GetTypeName(link.type->target);
    const ComponentClass* componentClass = ComponentClass::Find(name);
    if (!componentClass) return;
    SceneObject& part = AddPart(name, standIn);
    const Ref<Component> added = part.AddComponent(*componentClass);
    link.type->Link(link.address, part);
    Complete(componentClass->GetFields(), added.Get(), standIn);
}

void Complete(FieldPlace place, SceneObject& standIn) {
    const auto& [address, type] = place;
    if (type->kind == FieldType::Kind::List) {
        const bool holdsLinks = type->GetElementType()->kind == FieldType::Kind::Link;
        if (holdsLinks && type->GetCount(address) == 0) type->GetElement(address, placesInList - 1);
        for (size_t i = 0; i < type->GetCount(address); ++i) Complete(type->GetElement(address, i), standIn);
    } else if (const Fields* record = type->GetRecordFields()) {
        Complete(*record, address, standIn);
    } else if (type->kind == FieldType::Kind::Link && !std::get<Ref<Object>>(type->GetValue(address))) {
        // A canvas without a camera covers the screen. With a hidden one, nobody would see it.
        if (type->target != typeid(Camera)) LeadTo(place, standIn);
    }
}

void Complete(const Fields& fields, void* owner, SceneObject& standIn) {
    for (const Fields::Field& field : fields.GetAll()) Complete(field.In(owner), standIn);
}

}  // namespace

void StandIns::Complete(SceneObject& object) {
    SceneObject& standIn = Lifecycle::CreateDormant("StandIn", object);
    standIn.SetActive(false);
    // Links to no more than an object or its place find this one first.
    AddPart("Place", standIn);
    for (const auto& component : object.GetAllComponents())
        ::Complete(component->GetClass().GetFields(), component.get(), standIn);
}

SceneObject& StandIns::GetPrototype(std::string_view path, const std::string& className) {
    Assets::Report("There is no template \"{}\" with a {}", path, className);
    Ref<SceneObject>& prototype = WorldService<PrototypesByName>()[className];
    if (prototype) return *prototype;
    prototype = Lifecycle::CreateDormant(className, Lifecycle::Get().GetPrototypeRoot());
    prototype->GetRect();
    Add(className, *prototype);
    Add("Plate", *prototype);
    for (const char* widget : usualWidgets) Add(widget, *prototype);
    Complete(*prototype);
    return *prototype;
}
