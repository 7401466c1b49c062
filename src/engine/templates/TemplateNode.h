#pragma once

#include <functional>
#include <vector>

#include "engine/base/JsonView.h"
#include "engine/scene/Component.h"

/// One node of a template while it becomes an object. A word of the template format is a function that gets the node
/// and the word's value. Keys that no word takes are fields, set once the whole tree stands. A fault costs only its own
/// key: it is reported with template, node and key.
class TemplateNode {
public:
    using Word = void (*)(TemplateNode& node, JsonView value);

    static bool AddWord(std::string_view name, Word word);
    /// The tree comes out dormant. `path` is the template's, which also gives its root a name.
    static SceneObject& BuildTree(JsonView json, SceneObject& parent, std::string_view path);

    SceneObject& GetObject() const { return object; }
    /// The value of a further key, from the node or its styles, which is then not read as a field. It is given once.
    JsonView Take(std::string_view key);
    bool Has(std::string_view key) const;
    /// Gives the node those keys of a theme's style that it does not have yet.
    void AddStyle(std::string_view name);
    /// Gives the object the components, children, place and, unless it has one, the name of another template.
    void Use(std::string_view path);
    SceneObject& BuildChild(JsonView json, SceneObject& parent);
    /// `nodes` is an array. They go below `parent`, which is the node's object or lies in it.
    void BuildChildren(JsonView nodes, SceneObject& parent);
    void BuildChildren(JsonView nodes) { BuildChildren(nodes, object); }
    /// Builds what the key `children` lists, the frame's before the node's own. Only the first call does anything.
    void TakeChildren(SceneObject& parent);
    /// Runs when the whole tree stands, with its ids and fields.
    void AfterBuild(std::function<void()> action);

private:
    struct Tree;
    struct Key {
        std::string_view name;
        JsonView value;
        bool isTaken = false;
    };

    TemplateNode(Tree& tree, SceneObject& object, TemplateNode* outer) : tree(tree), object(object), outer(outer) {}

    void Build(JsonView json);
    void AddKeys(JsonView json);
    void AddFrame(std::string_view name);
    void RunWords();
    void AddComponents(JsonView entries);
    void FillSlot(std::string_view name);
    void AddComponent(JsonView className, JsonView fields);
    void ReadObjectKeys();
    void BindId();
    void SetFields();
    void SetField(std::string_view path, JsonView value, Component* component);
    template <class Step>
    void Guard(std::string_view key, Step step);

    Tree& tree;
    SceneObject& object;
    /// The node that this one is written in; null for the root.
    TemplateNode* outer;
    /// The root nodes of the frames that this node stands on, the most basic first.
    std::vector<JsonView> frames;
    std::vector<Key> keys;
    std::vector<std::pair<Component*, JsonView>> componentFields;
    /// What follows from a node's first fault, such as fields of a missing component, is not reported.
    bool isFaulty = false;
    /// There is no template at the path that it uses.
    bool lacksTemplate = false;
    /// A fault in a node below may have cost the objects to which links of this one were to lead.
    bool lacksParts = false;
};

/// Adds a word to the template format: `TEMPLATE_WORD("label", BuildLabel);`
#define TEMPLATE_WORD(name, function) \
    [[maybe_unused]] static const bool function##IsAWord = TemplateNode::AddWord(name, function)
