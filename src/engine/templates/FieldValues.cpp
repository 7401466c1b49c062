/*
 * Converts JSON values from templates into plain C++ field types, one overload per type. Most only
 * pick the matching accessor; rotations, rectangles and colours are assembled from simpler values.
 */
#include "engine/templates/FieldValues.h"

#include "engine/templates/Theme.h"

void ReadField(JsonView json, bool& value) {
    value = json.AsBool();
}

void ReadField(JsonView json, int& value) {
    value = json.AsInt();
}

void ReadField(JsonView json, unsigned& value) {
    // The detour through a signed 64-bit integer keeps values above the range of int, such as
    // 4000000000, and makes -1 wrap to the largest unsigned, where a direct conversion from a
    // negative double would be undefined.
    value = static_cast<unsigned>(static_cast<int64_t>(json.AsDouble()));
}

void ReadField(JsonView json, float& value) {
    value = json.AsFloat();
}

void ReadField(JsonView json, double& value) {
    value = json.AsDouble();
}

void ReadField(JsonView json, std::string& value) {
    value = json.AsText();
}

void ReadField(JsonView json, Vec2& value) {
    value = json.AsVec2();
}

void ReadField(JsonView json, Vec3& value) {
    value = json.AsVec3();
}

void ReadField(JsonView json, Vec4& value) {
    value = json.AsVec4();
}

void ReadField(JsonView json, Quat& value) {
    // A plain 90 becomes the angles (0, 0, 90).
    value = FromEulerDegrees(json.IsNumber() ? Vec3(0, 0, json.AsFloat()) : json.AsVec3());
}

void ReadField(JsonView json, Rect& value) {
    const Vec4 numbers = json.AsVec4();
    value = {{numbers.x, numbers.y}, {numbers.z, numbers.w}};
}

void ReadField(JsonView json, Color& value) {
    if (json.IsArray()) {
        value = Theme::GetColor(json[0].AsText()).WithAlpha(json[1].AsFloat());
    } else {
        value = Theme::GetColor(json.AsText());
    }
}
