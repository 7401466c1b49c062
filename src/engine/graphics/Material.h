#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"
#include "engine/graphics/DrawState.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <variant>

class JsonView;
class Shader;
class Texture;

/// A shader with values for its uniforms. Many renderers may share one; a copy has values of its own.
class Material {
public:
    using Value = std::variant<float, Vec2, Vec4, Color, std::shared_ptr<Texture>>;

    explicit Material(std::shared_ptr<Shader> shader, DrawState state = DrawState::Solid());

    const DrawState& GetState() const { return state; }
    void SetState(DrawState value) { state = value; }
    void SetShader(std::shared_ptr<Shader> value) { shader = std::move(value); }

    bool HasProperty(std::string_view name) const { return properties.contains(name); }
    /// Adds the property if it is new.
    void Set(std::string_view name, Value value);
    /// Throws if there is no such property of that type.
    template <class T>
    const T& Get(std::string_view name) const {
        return std::get<T>(GetValue(name));
    }

    /// Makes the shader, the state and the values current. Textures take the units from `firstTextureUnit` on.
    Shader& Use(int firstTextureUnit = 0) const;

private:
    const Value& GetValue(std::string_view name) const;

    std::shared_ptr<Shader> shader;
    DrawState state;
    std::map<std::string, Value, std::less<>> properties;
};

/// In a template: `{"shader": "toon", "blend": "Alpha", "cull": "None", "depthTest": true, "depthWrite": false,
/// "properties": {"tint": "gold", "shade": 0.6}}`. A property is a number, a colour, or two or four numbers.
void ReadField(JsonView json, std::shared_ptr<Material>& material);
