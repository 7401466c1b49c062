/*
 * Keeps uniform values by name beside a shader and a draw state, and builds such a set from JSON.
 * Use hands all of it to OpenGL just before drawing: first the program, then the state, then each
 * value.
 */
#include "engine/graphics/Material.h"

#include "engine/base/Log.h"
#include "engine/graphics/Shader.h"
#include "engine/graphics/Texture.h"
#include "engine/templates/Fields.h"

ENUM_NAMES(DrawState::Blend, Opaque, Alpha, Additive);
ENUM_NAMES(DrawState::Cull, None, Back, Front);

namespace {

// The JSON's form decides the type: a number is a float, a list of two a Vec2, any other list a
// Vec4, and the rest is read as a colour.
Material::Value ReadValue(JsonView json) {
    if (json.IsNumber()) return json.AsFloat();
    if (json.IsArray()) return json.GetSize() == 2 ? Material::Value(json.AsVec2()) : json.AsVec4();
    Color color;
    ReadField(json, color);
    return color;
}

DrawState ReadState(JsonView json) {
    DrawState state = DrawState::Solid();
    if (json["blend"]) ReadField(json["blend"], state.blend);
    if (json["cull"]) ReadField(json["cull"], state.cull);
    state.depthTest = json["depthTest"].AsBool(true);
    // Depends on the blend read above: with "blend": "Alpha" alone, depth is tested but not
    // written.
    state.depthWrite = json["depthWrite"].AsBool(state.blend == DrawState::Blend::Opaque);
    return state;
}

}  // namespace

Material::Material(std::shared_ptr<Shader> shader, DrawState state) : shader(std::move(shader)), state(state) {}

void Material::Set(std::string_view name, Value value) {
    // A known name takes the new value even if its type differs.
    if (const auto known = properties.find(name); known != properties.end()) {
        known->second = std::move(value);
    } else {
        properties.emplace(name, std::move(value));
    }
}

const Material::Value& Material::GetValue(std::string_view name) const {
    const auto property = properties.find(name);
    if (property == properties.end()) Throw("The material has no property {}", name);
    return property->second;
}

Shader& Material::Use(int firstTextureUnit) const {
    // Comes before the uniforms, because OpenGL sets them on the program in use.
    shader->Use();
    state.Apply();
    int unit = firstTextureUnit;
    for (const auto& property : properties) {
        const auto setUniform = [&]<class T>(const T& value) {
            if constexpr (std::is_same_v<T, std::shared_ptr<Texture>>) {
                // A null texture is drawn as white and still takes a unit. Units follow the order
                // of the names: from 2 on, textures "a" and "b" get 2 and 3.
                shader->Set(property.first, value ? *value : *Texture::White(), unit++);
            } else {
                shader->Set(property.first, value);
            }
        };
        std::visit(setUniform, property.second);
    }
    return *shader;
}

void ReadField(JsonView json, std::shared_ptr<Material>& material) {
    material = std::make_shared<Material>(Shader::Load(json["shader"].AsText()), ReadState(json));
    for (const auto& [name, value] : json["properties"].GetMembers()) material->Set(name, ReadValue(value));
}
