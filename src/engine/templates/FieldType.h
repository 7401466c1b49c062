#pragma once

#include <typeinfo>

#include "engine/base/JsonView.h"
#include "engine/templates/Action.h"

class Fields;
class FieldType;

/// One field of one particular component or record.
struct FieldPlace {
    void* address = nullptr;
    const FieldType* type = nullptr;

    explicit operator bool() const { return address != nullptr; }
};

/// What loading and cloning can do with a field, whatever its C++ type. Each operation
/// says which kinds it serves; for the others it finds nothing.
class FieldType {
public:
    enum class Kind { Value, Link, Template, List, Record };

    const Kind kind;
    /// For a link or a template, the class that it points to; otherwise the field's own type.
    const std::type_info& target;

    /// `node` is the object in whose template node the value stands; names of objects are looked up from there.
    virtual void Read(void* field, JsonView json, SceneObject& node) const = 0;
    /// Links into the tree that is being cloned come out as links into the copy.
    virtual void Copy(void* to, const void* from) const = 0;
    /// Values that an argument can hold, and links.
    virtual Argument GetValue(const void*) const { return {}; }

    /// Links: points the field at `object` or at its component; false if that has none of the class.
    virtual bool Link(void*, SceneObject&) const { return false; }

    /// Lists.
    virtual const FieldType* GetElementType() const { return nullptr; }
    virtual size_t GetCount(const void*) const { return 0; }
    /// Lists; one of variable length grows to have the element.
    virtual FieldPlace GetElement(void*, size_t) const { return {}; }

    /// Records.
    virtual const Fields* GetRecordFields() const { return nullptr; }

protected:
    FieldType(Kind kind, const std::type_info& target) : kind(kind), target(target) {}
    ~FieldType() = default;
};
