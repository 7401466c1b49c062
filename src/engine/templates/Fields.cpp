/*
 * Finds, reads, copies and lists the fields of components through type-erased places, each an
 * address with its `FieldType`. A path such as "slots[2].icon" is resolved step by step: `FindIn`
 * looks up a name, `Follow` takes the rest through list elements, records and links, and each step
 * hands on a new place or an empty one. Loading uses the same lookup for its JSON keys, while
 * `Visit` goes the other way and builds the paths from the fields.
 */
#include "engine/templates/Fields.h"

#include <algorithm>
#include <charconv>

#include "engine/scene/LiveComponents.h"

namespace {

std::string_view GetFirstStep(std::string_view path) {
    return path.substr(0, path.find_first_of(".["));
}

FieldPlace Follow(FieldPlace place, std::string_view rest);

// Splits "slots[2].icon" into "slots" and "[2].icon". The separator stays with the rest, because
// `Follow` decides by it what comes next.
FieldPlace FindIn(const Fields& fields, void* owner, std::string_view path) {
    const std::string_view name = GetFirstStep(path);
    const Fields::Field* field = fields.Find(name);
    return field ? Follow(field->In(owner), path.substr(name.size())) : FieldPlace();
}

// For "[2].icon" the number is read from behind the bracket, which leaves "].icon"; the search
// goes on with ".icon" in element 2. Without the closing bracket nothing is found. A list of
// variable length may grow here, so even a lookup can change the component.
FieldPlace FollowIndex(FieldPlace list, std::string_view rest) {
    size_t index = 0;
    const char* end = std::from_chars(rest.data() + 1, rest.data() + rest.size(), index).ptr;
    rest.remove_prefix(end - rest.data());
    return rest.starts_with(']') ? Follow(list.type->GetElement(list.address, index), rest.substr(1)) : FieldPlace();
}

/// `rest` is empty or begins with "." or "[".
FieldPlace Follow(FieldPlace place, std::string_view rest) {
    if (!place || rest.empty()) return place;
    if (rest.starts_with('[')) return FollowIndex(place, rest);
    rest.remove_prefix(1);
    // A record lies inside its owner, so its own address serves as the owner of its fields.
    if (const Fields* record = place.type->GetRecordFields()) return FindIn(*record, place.address, rest);
    if (place.type->kind != FieldType::Kind::Link) return {};

    // A link leads on into another object: into the very component it points to, or into whichever
    // component of a linked scene object has the field. An empty link finds nothing.
    const auto linked = std::get<Ref<Object>>(place.type->GetValue(place.address));
    if (const auto component = linked.As<Component>()) return FindField(*component, rest);
    return linked ? FindField(*linked.As<SceneObject>(), rest) : FieldPlace();
}

using Visitor = std::function<void(const std::string& path, FieldPlace)>;

// Lists and records are only passed through; `visit` sees the values at their ends, with paths
// such as "slots[0].icon". Links are not followed, so objects that link to each other cause no
// endless recursion.
void Visit(const std::string& path, FieldPlace place, const Visitor& visit) {
    if (place.type->kind == FieldType::Kind::List) {
        for (size_t i = 0; i < place.type->GetCount(place.address); ++i) {
            Visit(fmt::format("{}[{}]", path, i), place.type->GetElement(place.address, i), visit);
        }
    } else if (const Fields* record = place.type->GetRecordFields()) {
        for (const Fields::Field& field : record->GetAll()) {
            Visit(fmt::format("{}.{}", path, field.name), field.In(place.address), visit);
        }
    } else {
        visit(path, place);
    }
}

// Searching the whole scene is slow, but it happens only when an error is about to be logged.
std::string NameFieldAt(const void* address) {
    std::string name;
    for (Component* component : LiveComponents::Of<Component>()) {
        VisitFields(*component, [&](const std::string& path, FieldPlace place) {
            if (place.address != address) return;
            name = fmt::format("the field \"{}\" of {}", path, component->GetClass().name);
        });
    }
    return name;
}

// Exists for its initialiser, which registers the namer before it is needed.
[[maybe_unused]] const bool emptyFieldsAreNamed = SetEmptyRefNamer(NameFieldAt);

}  // namespace

// From the back, so that a derived class's name hides that of its base.
const Fields::Field* Fields::Find(std::string_view name) const {
    const auto found = std::ranges::find(fields.rbegin(), fields.rend(), name, &Field::name);
    return found == fields.rend() ? nullptr : &*found;
}

const Action* Fields::FindAction(std::string_view name) const {
    const auto found = std::ranges::find(actions.rbegin(), actions.rend(), name, &Action::name);
    return found == actions.rend() ? nullptr : &*found;
}

// Both owners must be of the class that these fields describe, as the offsets are applied
// unchecked.
void Fields::Copy(void* toOwner, const void* fromOwner) const {
    for (const Field& field : fields) {
        field.type->Copy(field.In(toOwner).address, static_cast<const char*>(fromOwner) + field.offset);
    }
}

void Fields::Read(void* owner, JsonView json, SceneObject& node) const {
    // Keys may be whole paths, so a template can set a single element or a member of a record.
    // Fields set before an unknown key keep their new values when this throws.
    for (const auto& [path, value] : json.GetMembers()) {
        const FieldPlace place = FindIn(*this, owner, path);
        if (!place) Throw("There is no field \"{}\"", path);
        place.type->Read(place.address, value, node);
    }
}

void Fields::AddPlaces(std::string_view names, std::initializer_list<FieldPlace> places) {
    const FieldPlace* place = places.begin();
    for (const std::string_view name : SplitNameList(names)) {
        // The places come from one sample object. Only the distance from its start is kept: a
        // field 24 bytes into the sample is found 24 bytes into any other owner. There must be a
        // place for each name, in the same order.
        fields.push_back({name, static_cast<char*>(place->address) - static_cast<const char*>(sample), place->type});
        ++place;
    }
}

void Fields::AddActions(std::string_view names, std::initializer_list<Action> unnamed) {
    const Action* action = unnamed.begin();
    // Names and actions are paired by position, so there must be as many actions as names.
    for (const std::string_view name : SplitNameList(names)) actions.emplace_back(*action++).name = name;
}

FieldPlace FindField(Component& component, std::string_view path) {
    return FindIn(component.GetClass().GetFields(), &component, path);
}

FieldPlace FindField(SceneObject& object, std::string_view path) {
    const auto components = object.GetAllComponents();
    // The last component is asked first, so its field hides one of the same name in an earlier
    // component.
    for (auto component = components.rbegin(); component != components.rend(); ++component) {
        if (const FieldPlace place = FindField(**component, path)) return place;
    }
    // No component has the field, so the first step may be an object's name: "Icon.color" looks
    // for "color" in the object "Icon". Without a dot there is no field left to look for.
    const size_t dot = path.find('.');
    const Ref<SceneObject> below = dot == path.npos ? nullptr : object.FindByName(path.substr(0, dot));
    return below ? FindField(*below, path.substr(dot + 1)) : FieldPlace();
}

void VisitFields(Component& component, const Visitor& visit) {
    for (const Fields::Field& field : component.GetClass().GetFields().GetAll()) {
        Visit(std::string(field.name), field.In(&component), visit);
    }
}

void ReadLink(FieldPlace link, JsonView json, SceneObject& node) {
    // Null leaves the link as it was.
    if (json.IsNull()) return;
    const std::string_view name = json.AsText();
    Ref<SceneObject> named = name == "." ? &node : nullptr;
    // The search widens from the node to its parents, so the nearest match wins when a name occurs
    // several times.
    for (Ref<SceneObject> scope = node; scope && !named; scope = scope->GetParent()) named = scope->FindByName(name);
    if (!named) Throw("There is no object \"{}\"", name);
    if (!link.type->Link(link.address, *named)) Throw("\"{}\" has no {}", name, GetTypeName(link.type->target));
}
