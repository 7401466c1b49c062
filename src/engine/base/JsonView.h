#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Math.h"

namespace boost::json {
class value;
}

/// A look at one value of a `JsonDocument`, or at none where a key or index is absent. The engine reads its own
/// files through it. The `As` operations throw for a value of another kind; their fallbacks serve absent values.
class JsonView {
public:
    struct Member;

    JsonView() = default;
    explicit JsonView(const boost::json::value* value) : value(value) {}

    /// Whether the value is present.
    explicit operator bool() const { return value != nullptr; }
    bool IsNull() const;
    bool IsBool() const;
    bool IsNumber() const;
    bool IsText() const;
    bool IsArray() const;
    bool IsObject() const;

    JsonView operator[](std::string_view key) const;
    JsonView operator[](size_t index) const;
    /// The number of an array's elements or of an object's members.
    size_t GetSize() const;
    /// Both are in the file's order, and empty for an absent value.
    std::vector<JsonView> GetElements() const;
    std::vector<Member> GetMembers() const;

    bool AsBool() const;
    int AsInt() const;
    double AsDouble() const;
    float AsFloat() const { return static_cast<float>(AsDouble()); }
    std::string_view AsText() const;
    /// An array of numbers, or one number for all parts.
    Vec2 AsVec2() const;
    Vec3 AsVec3() const;
    Vec4 AsVec4() const;

    bool AsBool(bool fallback) const { return value ? AsBool() : fallback; }
    int AsInt(int fallback) const { return value ? AsInt() : fallback; }
    float AsFloat(float fallback) const { return value ? AsFloat() : fallback; }
    std::string_view AsText(std::string_view fallback) const { return value ? AsText() : fallback; }
    Vec2 AsVec2(Vec2 fallback) const { return value ? AsVec2() : fallback; }
    Vec3 AsVec3(Vec3 fallback) const { return value ? AsVec3() : fallback; }
    Vec4 AsVec4(Vec4 fallback) const { return value ? AsVec4() : fallback; }

    /// The value as JSON text.
    std::string Serialize() const;

private:
    const boost::json::value* value = nullptr;
};

struct JsonView::Member {
    std::string_view key;
    JsonView value;
};

/// Parsed JSON that may hold comments and trailing commas. Copies share it; its views live as long as one copy does.
class JsonDocument {
public:
    JsonDocument() = default;
    /// Throws for malformed text, naming `source` and the line.
    static JsonDocument Parse(std::string_view text, std::string_view source = "JSON text");

    JsonView GetRoot() const { return JsonView(root.get()); }

private:
    std::shared_ptr<const boost::json::value> root;
};
