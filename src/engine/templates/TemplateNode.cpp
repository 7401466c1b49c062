#include "engine/templates/TemplateNode.h"

#include <algorithm>
#include <deque>
#include <map>
#include <ranges>

#include "engine/files/Assets.h"
#include "engine/scene/Lifecycle.h"
#include "engine/templates/Fields.h"
#include "engine/templates/Placement.h"
#include "engine/templates/StandIns.h"
#include "engine/templates/Theme.h"

namespace {

// A static inside the function exists from the first call on, so words can be added while other
// statics are still being set up. The map holds only views of the names, which must live as long
// as it does, as literals do.
auto& GetWords() {
    static std::map<std::string_view, TemplateNode::Word> words;
    return words;
}

// Replaces the mark in the whole text of the node, nodes below included: with index 2, "slot$i"
// becomes "slot2". A repeat inside a repeat therefore finds its marks already filled with the
// outer index.
JsonDocument WithIndex(JsonView node, int index) {
    constexpr std::string_view mark = "$i";
    std::string text = node.Serialize();
    for (size_t at = text.find(mark); at != text.npos; at = text.find(mark, at)) {
        text.replace(at, mark.size(), std::to_string(index));
    }
    return JsonDocument::Parse(text);
}

// Takes only places of kind Link, since std::get throws if the value holds anything but an object
// reference.
bool IsFree(FieldPlace link) {
    return !std::get<Ref<Object>>(link.type->GetValue(link.address));
}

/// Links that are set stay so: an id inside a widget passes the widget's own parts by.
/// An id that names a list of links takes its first free place.
FieldPlace FindLink(Component& component, std::string_view id) {
    const FieldPlace place = FindField(component, id);
    if (!place) return {};
    if (place.type->kind == FieldType::Kind::Link) return IsFree(place) ? place : FieldPlace();
    const FieldType* element = place.type->GetElementType();
    if (!element || element->kind != FieldType::Kind::Link) return {};
    // Ends for both sorts of list. A vector with two set links grows at index 2 and returns that
    // new, empty place; a full array cannot grow and returns no place.
    for (size_t i = 0;; ++i) {
        const FieldPlace link = place.type->GetElement(place.address, i);
        if (!link || IsFree(link)) return link;
    }
}

FieldPlace FindLink(const SceneObject& object, std::string_view id) {
    for (const auto& component : object.GetAllComponents()) {
        if (const FieldPlace link = FindLink(*component, id)) return link;
    }
    return {};
}

}  // namespace

struct TemplateNode::Tree {
    std::string_view path;
    // A deque, because nodes are added while outer ones are still being built, and the pointers to
    // outer nodes and the deferred actions need addresses that stay.
    std::deque<TemplateNode> nodes;
    /// Frames and repeated nodes are kept here while views point into them.
    std::vector<JsonDocument> documents;
    std::vector<std::function<void()>> afterBuild;

    TemplateNode& Add(SceneObject& object, TemplateNode* outer) {
        // The constructor is private, so the node is made here and moved in; the container itself
        // could not call it.
        return nodes.emplace_back(TemplateNode(*this, object, outer));
    }
};

// Returns a value only so that TEMPLATE_WORD can call it from the initialiser of a static. A
// second word of the same name throws there, which ends the program at its start.
bool TemplateNode::AddWord(std::string_view name, Word word) {
    if (!GetWords().emplace(name, word).second) Throw("The template word {} is defined twice", name);
    return true;
}

SceneObject& TemplateNode::BuildTree(JsonView json, SceneObject& parent, std::string_view path) {
    // "shop/Offer" names the root "Offer". Without a slash, npos + 1 is 0 and the whole path is
    // the name.
    SceneObject& root = Lifecycle::CreateDormant(std::string(path.substr(path.rfind('/') + 1)), parent);
    Tree tree{.path = path};
    tree.Add(root, nullptr).Build(json);
    // Runs in the order in which nodes were added, so several nodes with the id of one list fill
    // its places in that order.
    for (TemplateNode& node : tree.nodes) node.BindId();
    // From the inside out, so that "Column.spacing" around a column overrules the column's own style.
    for (TemplateNode& node : tree.nodes | std::views::reverse) node.SetFields();
    // An action may add further ones, which still run. The index survives the growth of the
    // vector, and moving the action out first keeps it alive while it runs.
    for (size_t i = 0; i < tree.afterBuild.size(); ++i) std::exchange(tree.afterBuild[i], nullptr)();
    for (const TemplateNode& node : tree.nodes) {
        if (node.isFaulty || node.lacksParts) StandIns::Complete(node.object);
    }
    return root;
}

// The key stays in the list and is only marked. So Has still finds it, and a style added later
// cannot bring it back.
JsonView TemplateNode::Take(std::string_view key) {
    const auto found = std::ranges::find(keys, key, &Key::name);
    if (found == keys.end() || found->isTaken) return {};
    found->isTaken = true;
    return found->value;
}

bool TemplateNode::Has(std::string_view key) const {
    return std::ranges::find(keys, key, &Key::name) != keys.end();
}

void TemplateNode::AddStyle(std::string_view name) {
    const JsonView style = Theme::FindStyle(name);
    if (!style) Throw("The theme has no style \"{}\"", name);
    AddKeys(style);
}

void TemplateNode::Use(std::string_view path) {
    // Stays true if Get throws, which tells Build that the template itself was missing. A fault in
    // the copying below does not count as that.
    lacksTemplate = true;
    SceneObject& prototype = Templates::Get(path);
    lacksTemplate = false;
    Lifecycle::CopyInto(prototype, object);
    if (object.GetName().empty()) object.SetName(prototype.GetName());
}

SceneObject& TemplateNode::BuildChild(JsonView json, SceneObject& parent) {
    // Without a name at first, so that Build can choose one from the node's keys.
    SceneObject& child = Lifecycle::CreateDormant("", parent);
    tree.Add(child, this).Build(json);
    return child;
}

void TemplateNode::BuildChildren(JsonView nodes, SceneObject& parent) {
    const auto build = [&](JsonView json) { BuildChild(json, parent); };
    for (const JsonView json : nodes.GetElements()) {
        const JsonView repeat = json["repeat"];
        if (!repeat) build(json);
        // A count of 3 builds copies with the indices 0, 1 and 2, and 0 builds none. Without the
        // key the count falls back to 0 here, and the node was built once above.
        for (int i = 0; i < repeat.AsInt(0); ++i) build(tree.documents.emplace_back(WithIndex(json, i)).GetRoot());
    }
}

void TemplateNode::TakeChildren(SceneObject& parent) {
    const auto key = std::ranges::find(keys, "children", &Key::name);
    // The key is marked before anything is built, so when a word has placed the children
    // elsewhere, the later call from Build does nothing.
    if (key == keys.end() || std::exchange(key->isTaken, true)) return;
    const JsonView own = key->value;
    for (const JsonView frame : frames) BuildChildren(frame["children"], parent);
    BuildChildren(own, parent);
}

void TemplateNode::AfterBuild(std::function<void()> action) {
    tree.afterBuild.push_back([this, action = std::move(action)] { Guard("the end", action); });
}

template <class Step>
void TemplateNode::Guard(std::string_view key, Step step) {
    try {
        step();
    } catch (const std::exception& fault) {
        // Later steps still run after a fault; only their reports are dropped.
        if (std::exchange(isFaulty, true)) return;
        Assets::Report("Template {}: node {}, {}: {}", tree.path, object.GetPath(), key, fault.what());
    }
}

void TemplateNode::Build(JsonView json) {
    Guard("name", [&] {
        // The name comes from "name", else "id", else what the object is called already, else
        // "class". If all are missing, a used template or the first word that runs gives it.
        const std::string_view fallback = object.GetName().empty() ? json["class"].AsText("") : object.GetName();
        object.SetName(std::string(json["name"].AsText(json["id"].AsText(fallback))));
    });
    // The node's own keys are stored before its styles are looked up, so they survive a style that
    // does not exist.
    Guard("style or frame", [&] { AddKeys(json); });
    Take("name");
    Take("repeat");
    if (Has("use")) Guard("use", [&] { Use(Take("use").AsText()); });
    if (const auto parent = object.GetParent(); parent && parent->FindRect()) object.GetRect();

    // Components from words come before those listed by class. As a field's name is looked up in
    // the last component first, the listed ones get the first say.
    RunWords();
    if (Has("class")) Guard("class", [&] { AddComponent(Take("class"), {}); });
    Guard("components", [&] {
        for (const JsonView frame : frames) AddComponents(frame["components"]);
        AddComponents(Take("components"));
    });
    Guard("place", [&] { PlaceNode(*this); });
    Guard("children", [&] { TakeChildren(object); });
    // After the children, since a layer is passed on to the whole subtree.
    Guard("active, tag or layer", [&] { ReadObjectKeys(); });
    if (Has("slot")) Guard("slot", [&] { FillSlot(Take("slot").AsText()); });
    // No link from outside leads into what another template would have given.
    if (!isFaulty || lacksTemplate) return;
    for (TemplateNode* around = outer; around; around = around->outer) around->lacksParts = true;
}

// A key that is there already stays. So the node's own keys come first, then its styles from the last to the first,
// and then its frame.
void TemplateNode::AddKeys(JsonView json) {
    for (const auto& [name, value] : json.GetMembers()) {
        if (name != "style" && name != "frame" && !Has(name)) keys.push_back({name, value});
    }
    const std::vector<std::string_view> styles = SplitNameList(json["style"].AsText(""));
    std::for_each(styles.rbegin(), styles.rend(), [this](std::string_view name) { AddStyle(name); });
    if (json["frame"]) AddFrame(json["frame"].AsText());
}

// A frame's children and components come before the node's own, instead of being overruled by them.
void TemplateNode::AddFrame(std::string_view name) {
    const std::string file = fmt::format("templates/frames/{}.json", name);
    const JsonView frame = tree.documents.emplace_back(Assets::ReadJson(file)).GetRoot();
    // Empty entries keep AddKeys from taking the frame's lists as the node's own, which would
    // build them twice. They also let TakeChildren find its key when the node has no children
    // itself.
    for (const std::string_view added : {"children", "components"}) {
        if (!Has(added)) keys.push_back({added, JsonView()});
    }
    AddKeys(frame);
    // Only after AddKeys, which has by then added the frame that this one stands on.
    frames.push_back(frame);
}

// The nodes for a slot stand under its name in the nearest node that has a frame.
void TemplateNode::FillSlot(std::string_view name) {
    TemplateNode* framed = this;
    while (framed && framed->frames.empty()) framed = framed->outer;
    if (!framed) Throw("Only a frame can have slots");
    // Taking the key keeps it from being read as a field later. It also means that a second slot
    // of the same name finds nothing and is switched off.
    const JsonView nodes = framed->Take(name);
    BuildChildren(nodes);
    if (!nodes) object.SetActive(false);
}

void TemplateNode::AddComponents(JsonView entries) {
    for (const JsonView entry : entries.GetElements()) {
        // An entry is either just a class name or an object with "class" and fields. Each has its
        // own guard, so an unknown class costs only its own entry.
        Guard("class",
              [&] { AddComponent(entry.IsText() ? entry : entry["class"], entry.IsText() ? JsonView() : entry); });
    }
}

// By index: a word may add keys.
void TemplateNode::RunWords() {
    for (size_t i = 0; i < keys.size(); ++i) {
        // A copy, since keys added by the word may move the list while this name is still needed.
        const Key key = keys[i];
        const auto word = GetWords().find(key.name);
        if (key.isTaken || word == GetWords().end()) continue;
        Guard(key.name, [&] { word->second(*this, Take(key.name)); });
        if (object.GetName().empty()) object.SetName(std::string(key.name));
    }
}

void TemplateNode::AddComponent(JsonView className, JsonView fields) {
    const ComponentClass* componentClass = ComponentClass::Find(className.AsText());
    if (!componentClass) Throw("There is no class of components named {}", className.AsText());
    // The fields wait until SetFields, when ids are bound and the objects they may name exist.
    componentFields.emplace_back(object.AddComponent(*componentClass).Get(), fields);
}

void TemplateNode::ReadObjectKeys() {
    // A missing key writes back the present value, so what a used template has set remains.
    object.SetActive(Take("active").AsBool(object.IsActiveSelf()));
    object.SetTag(std::string(Take("tag").AsText(object.GetTag())));
    if (Has("layer")) object.SetLayerOfSubtree(Take("layer").AsInt());
}

void TemplateNode::BindId() {
    if (!Has("id")) return;
    Guard("id", [&] {
        const std::string_view id = Take("id").AsText();
        FieldPlace link;
        // The nearest object with a free link wins. The search may climb past the template's root,
        // and the node's own components are asked last.
        for (auto around = object.GetParent(); around && !link; around = around->GetParent()) {
            link = FindLink(*around, id);
        }
        if (!link) link = FindLink(object, id);
        if (!link) Throw("No component around it has a free link \"{}\"", id);
        if (link.type->Link(link.address, object)) return;
        // The code around it counts on that component, so a plain one keeps the rest of the screen alive.
        const std::string missing = GetTypeName(link.type->target);
        if (const ComponentClass* plain = ComponentClass::Find(missing)) {
            object.AddComponent(*plain);
            link.type->Link(link.address, object);
        }
        // Thrown even if the plain component has been linked, so that the fault is reported and
        // the node is completed at the end.
        Throw("It has no {}", missing);
    });
}

// From the last key to the first: what a style sets can be refined by the node, like "tint" by "tint.pressed".
void TemplateNode::SetFields() {
    // Taken before the loop, which would otherwise read "set" itself as a field. Its entries
    // follow the plain keys and overrule them, and those of a component's own entry come last of
    // all.
    const JsonView set = Take("set");
    for (auto key = keys.rbegin(); key != keys.rend(); ++key) {
        if (!key->isTaken) SetField(key->name, key->value, nullptr);
    }
    Guard("set", [&] {
        // Names are not checked against words here, so this also reaches a field that shares its
        // name with a word.
        for (const auto& [path, value] : set.GetMembers()) SetField(path, value, nullptr);
    });
    for (const auto& [component, fields] : componentFields) {
        for (const auto& [path, value] : fields.GetMembers()) {
            if (path != "class") SetField(path, value, component);
        }
    }
}

void TemplateNode::SetField(std::string_view path, JsonView value, Component* component) {
    Guard(path, [&] {
        // With a component, only that one is searched. Without, the path may lead to any component
        // of the object or to an object below it.
        const FieldPlace place = component ? FindField(*component, path) : FindField(object, path);
        if (!place) Throw("This is neither a word nor a field");
        place.type->Read(place.address, value, object);
    });
}
