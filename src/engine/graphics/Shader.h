#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"
#include "engine/graphics/GlName.h"

#include <map>
#include <memory>
#include <span>
#include <string>
#include <string_view>

class Texture;

/// A GLSL ES 3.00 program, compiled when first used. One text holds both stages, told apart by `#ifdef VERTEX` and
/// `#ifdef FRAGMENT`; the version and high precision are put in front of it. Colours leave it premultiplied.
class Shader {
public:
    Shader(std::string name, std::string source);
    /// The asset shaders/NAME.glsl, shared by all who ask for it. One that is missing is reported and draws nothing.
    static std::shared_ptr<Shader> Load(std::string_view name);
    /// The text of an asset in shaders/, with each line `#include "file"` replaced by that file's text.
    static std::string ReadSource(std::string_view file);

    /// Comes before any `Set`. Throws with the compiler's message when the text is wrong.
    void Use();

    // A uniform that the shader does not have is ignored.
    void Set(std::string_view uniform, int value);
    void Set(std::string_view uniform, float value);
    void Set(std::string_view uniform, Vec2 value);
    void Set(std::string_view uniform, Vec3 value);
    void Set(std::string_view uniform, Vec4 value);
    /// As a vec4, not premultiplied.
    void Set(std::string_view uniform, const Color& value);
    void Set(std::string_view uniform, const Mat4& value);
    void Set(std::string_view uniform, std::span<const int> values);
    void Set(std::string_view uniform, std::span<const Vec4> values);
    void Set(std::string_view uniform, std::span<const Mat4> values);
    void Set(std::string_view sampler, Texture& texture, int unit);

private:
    void Link();
    void AttachStage(unsigned stage, const char* define);
    int Locate(std::string_view uniform);

    std::string name;
    std::string source;
    bool linked = false;
    std::map<std::string, int, std::less<>> locations;
    GlName program{GlName::Kind::Program};
};
