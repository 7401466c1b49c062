#pragma once

#include <optional>
#include <string>

#include "engine/base/Color.h"
#include "engine/base/EnumNames.h"
#include "engine/base/JsonView.h"
#include "engine/base/Log.h"

// How template files write plain values. A further type becomes a field by declaring a `ReadField` beside itself.

void ReadField(JsonView json, bool& value);
void ReadField(JsonView json, int& value);
void ReadField(JsonView json, unsigned& value);
void ReadField(JsonView json, float& value);
void ReadField(JsonView json, double& value);
void ReadField(JsonView json, std::string& value);
void ReadField(JsonView json, Vec2& value);
void ReadField(JsonView json, Vec3& value);
void ReadField(JsonView json, Vec4& value);
/// Euler angles in degrees, or one angle around z.
void ReadField(JsonView json, Quat& value);
/// [x, y, width, height]
void ReadField(JsonView json, Rect& value);
/// "#rrggbb", "#rrggbbaa", a colour of the theme, or one of those with its opacity: ["ink", 0.5].
void ReadField(JsonView json, Color& value);

template <NamedEnum Enum>
void ReadField(JsonView json, Enum& value) {
    const std::optional<Enum> named = ParseEnum<Enum>(json.AsText());
    if (!named) Throw("\"{}\" is not one of the known names", json.AsText());
    value = *named;
}

template <class T>
void ReadField(JsonView json, std::optional<T>& value) {
    if (json.IsNull()) return value.reset();
    ReadField(json, value.emplace());
}
