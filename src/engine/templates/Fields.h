#pragma once

#include <array>
#include <vector>

#include "engine/templates/FieldType.h"
#include "engine/templates/FieldValues.h"
#include "engine/templates/TemplateRef.h"

/// The template fields and actions of one class, as its `Describe` names them. The one list serves loading,
/// cloning, calls by name and the tests. A field is a plain value (FieldValues.h), a `Ref`,
/// a `TemplateRef`, a record with a `Describe` of its own, or a vector or array of those.
class Fields {
public:
    struct Field {
        std::string_view name;
        std::ptrdiff_t offset;
        const FieldType* type;

        /// `owner` is the `Component*`, or the record's address.
        FieldPlace In(void* owner) const { return {static_cast<char*>(owner) + offset, type}; }
    };

    template <class Owner>
    static Fields Of(Owner& sample) {
        Fields fields(&sample);
        sample.Describe(fields);
        return fields;
    }

    const std::vector<Field>& GetAll() const { return fields; }
    const Field* Find(std::string_view name) const;
    const std::vector<Action>& GetActions() const { return actions; }
    const Action* FindAction(std::string_view name) const;
    void Copy(void* toOwner, const void* fromOwner) const;
    /// Fills a record from an object of the template file.
    void Read(void* owner, JsonView json, SceneObject& node) const;

    template <class... Members>
    void Add(std::string_view names, Members&... members);
    void AddActions(std::string_view names, std::initializer_list<Action> unnamed);

private:
    explicit Fields(const void* sample) : sample(sample) {}
    void AddPlaces(std::string_view names, std::initializer_list<FieldPlace> places);

    const void* sample;  // only while `Describe` runs
    std::vector<Field> fields;
    std::vector<Action> actions;
};

/// Follows a path like "price", "slots[2].costLabel" or "caption.text" through lists, records and links.
/// Empty where it leads nowhere.
FieldPlace FindField(Component& component, std::string_view path);
/// Asks the object's components, the last first; then takes the path's first step as the name of an object below.
FieldPlace FindField(SceneObject& object, std::string_view path);
/// Calls `visit` for each single field of the component, also inside lists and records, with its path.
void VisitFields(Component& component, const std::function<void(const std::string& path, FieldPlace)>& visit);
/// Points a link at the nearest object that `json` names, seen from `node`; "." is `node` itself.
void ReadLink(FieldPlace link, JsonView json, SceneObject& node);

#define FIELDS(f, ...) (f).Add(#__VA_ARGS__, __VA_ARGS__)
#define ACTIONS(f, ...) (f).AddActions(#__VA_ARGS__, {ACTIONS_RESCAN(ACTIONS_EACH(__VA_ARGS__))})

// The preprocessor has no loop: each rescan unfolds one more name, up to 64.
#define ACTIONS_EACH(name, ...) \
    Action::Of<&std::remove_pointer_t<decltype(this)>::name>(), __VA_OPT__(ACTIONS_AGAIN ACTIONS_BRACKETS(__VA_ARGS__))
#define ACTIONS_AGAIN() ACTIONS_EACH
#define ACTIONS_BRACKETS ()
#define ACTIONS_RESCAN(...) ACTIONS_RESCAN16(ACTIONS_RESCAN16(ACTIONS_RESCAN16(ACTIONS_RESCAN16(__VA_ARGS__))))
#define ACTIONS_RESCAN16(...) ACTIONS_RESCAN4(ACTIONS_RESCAN4(ACTIONS_RESCAN4(ACTIONS_RESCAN4(__VA_ARGS__))))
#define ACTIONS_RESCAN4(...) ACTIONS_RESCAN1(ACTIONS_RESCAN1(ACTIONS_RESCAN1(ACTIONS_RESCAN1(__VA_ARGS__))))
#define ACTIONS_RESCAN1(...) __VA_ARGS__

namespace FieldDetail {

template <class T>
const FieldType& TypeOf();

template <class T>
struct Type final : FieldType {
    Type() : FieldType(Kind::Value, typeid(T)) {}
    void Read(void* field, JsonView json, SceneObject&) const override { ReadField(json, *static_cast<T*>(field)); }
    void Copy(void* to, const void* from) const override { *static_cast<T*>(to) = *static_cast<const T*>(from); }
    Argument GetValue([[maybe_unused]] const void* field) const override {
        if constexpr (NamedEnum<T>) return std::string(GetEnumName(*static_cast<const T*>(field)));
        if constexpr (std::is_convertible_v<T, Argument>) return *static_cast<const T*>(field);
        return {};
    }
};

template <class T>
struct Type<Ref<T>> final : FieldType {
    Type() : FieldType(Kind::Link, typeid(T)) {}
    void Read(void* field, JsonView json, SceneObject& node) const override {
        *static_cast<Ref<T>*>(field) = nullptr;
        ReadLink({field, this}, json, node);
    }
    void Copy(void* to, const void* from) const override {
        *static_cast<Ref<T>*>(to) = Ref<T>::FromId(ObjectTable::MapToCopy(static_cast<const Ref<T>*>(from)->GetId()));
    }
    Argument GetValue(const void* field) const override { return Ref<Object>(*static_cast<const Ref<T>*>(field)); }
    bool Link(void* field, SceneObject& object) const override {
        Ref<T>& link = *static_cast<Ref<T>*>(field);
        if constexpr (std::is_same_v<T, SceneObject>) {
            link = object;
        } else if constexpr (std::is_same_v<T, RectTransform>) {
            link = object.GetRect();
        } else {
            link = object.GetComponent<T>();
        }
        return static_cast<bool>(link);
    }
};

template <class T>
struct Type<TemplateRef<T>> final : FieldType {
    Type() : FieldType(Kind::Template, typeid(T)) {}
    void Read(void* field, JsonView json, SceneObject&) const override {
        static_cast<TemplateRef<T>*>(field)->Read(json);
    }
    void Copy(void* to, const void* from) const override {
        *static_cast<TemplateRef<T>*>(to) = *static_cast<const TemplateRef<T>*>(from);
    }
    Argument GetValue(const void* field) const override {
        return Ref<Object>(static_cast<const TemplateRef<T>*>(field)->FindPrototype());
    }
};

template <class List>
struct ListType : FieldType {
    using Element = typename List::value_type;

    ListType() : FieldType(Kind::List, typeid(List)) {}
    void Read(void* field, JsonView json, SceneObject& node) const override {
        const std::vector<JsonView> elements = json.GetElements();
        List& list = *static_cast<List*>(field);
        Resize(list, elements.size());
        if (elements.size() > list.size()) Throw("The list has only {} places", list.size());
        for (size_t i = 0; i < elements.size(); ++i) TypeOf<Element>().Read(&list[i], elements[i], node);
    }
    void Copy(void* to, const void* from) const override {
        List& copy = *static_cast<List*>(to);
        const List& original = *static_cast<const List*>(from);
        Resize(copy, original.size());
        for (size_t i = 0; i < original.size(); ++i) TypeOf<Element>().Copy(&copy[i], &original[i]);
    }
    const FieldType* GetElementType() const override { return &TypeOf<Element>(); }
    size_t GetCount(const void* field) const override { return static_cast<const List*>(field)->size(); }
    FieldPlace GetElement(void* field, size_t index) const override {
        List& list = *static_cast<List*>(field);
        if (index >= list.size()) Resize(list, index + 1);
        return index < list.size() ? FieldPlace{&list[index], GetElementType()} : FieldPlace();
    }
    static void Resize([[maybe_unused]] List& list, [[maybe_unused]] size_t size) {
        if constexpr (requires { list.resize(size); }) list.resize(size);
    }
};

template <class T>
struct Type<std::vector<T>> final : ListType<std::vector<T>> {};
template <class T, size_t size>
struct Type<std::array<T, size>> final : ListType<std::array<T, size>> {};

template <class T>
concept Record = requires(T record, Fields fields) {
    record.Describe(fields);
};

template <Record T>
struct Type<T> final : FieldType {
    Type() : FieldType(Kind::Record, typeid(T)) {}
    void Read(void* field, JsonView json, SceneObject& node) const override {
        GetRecordFields()->Read(field, json, node);
    }
    void Copy(void* to, const void* from) const override { GetRecordFields()->Copy(to, from); }
    const Fields* GetRecordFields() const override {
        static const Fields fields = Fields::Of(*std::make_unique<T>());
        return &fields;
    }
};

template <class T>
const FieldType& TypeOf() {
    static const Type<T> type;
    return type;
}

}  // namespace FieldDetail

template <class... Members>
void Fields::Add(std::string_view names, Members&... members) {
    AddPlaces(names, {FieldPlace{&members, &FieldDetail::TypeOf<Members>()}...});
}
