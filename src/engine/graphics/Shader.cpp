/*
 * Loads GLSL files, compiles both stages from one source and sets uniforms. Load reads the text
 * and keeps one Shader for each file, while compiling waits for the first Use, which needs a
 * context. The setters write to the program in use, so Use has to come before them. Uniform
 * locations are looked up once and remembered.
 */
#include "engine/graphics/Shader.h"

#include "engine/base/Log.h"
#include "engine/files/Assets.h"
#include "engine/graphics/Gl.h"
#include "engine/graphics/Texture.h"

namespace {

// The version directive must open the source, so the string starts with it directly and
// AttachStage passes this part first.
constexpr const char* preamble = R"(#version 300 es
precision highp float;
precision highp int;
precision highp sampler2DArray;
precision highp sampler2DShadow;
)";

/// Takes the place of a shader that is missing.
constexpr const char* drawsNothing = R"(
#ifdef VERTEX
void main() { gl_Position = vec4(2., 2., 2., 1.); }
#else
out vec4 result;
void main() { result = vec4(0.); }
#endif
)";

using Message = std::array<char, 2048>;

// Covers only failures to read. Source that does not compile or link throws later, from Use.
std::string ReadOrReplace(std::string_view file) {
    try {
        return Shader::ReadSource(file);
    } catch (const std::exception& fault) {
        Assets::Report("The shader {}: {}", file, fault.what());
        return drawsNothing;
    }
}

}  // namespace

Shader::Shader(std::string name, std::string source) : name(std::move(name)), source(std::move(source)) {}

std::shared_ptr<Shader> Shader::Load(std::string_view name) {
    static std::map<std::string, std::shared_ptr<Shader>> loaded;
    const std::string file = fmt::format("{}.glsl", name);
    // Adds an empty entry for a new file and fills it below. A replacement is kept too, so a
    // missing file is reported once and not on each Load.
    std::shared_ptr<Shader>& shader = loaded[file];
    if (!shader) shader = std::make_shared<Shader>(file, ReadOrReplace(file));
    return shader;
}

std::string Shader::ReadSource(std::string_view file) {
    constexpr std::string_view opening = "#include \"";
    std::string text = Assets::ReadText(fmt::format("shaders/{}", file));
    // Each include directive is replaced by the named file's text, in which the recursive call has
    // already expanded further includes. The name is taken relative to the shaders folder,
    // extension included.
    for (size_t start = text.find(opening); start != text.npos; start = text.find(opening, start)) {
        const size_t nameStart = start + opening.size();
        const size_t nameEnd = text.find('"', nameStart);
        text.replace(start, nameEnd + 1 - start, ReadSource(text.substr(nameStart, nameEnd - nameStart)));
    }
    return text;
}

void Shader::Use() {
    if (!linked) Link();
    glUseProgram(program.Get());
}

void Shader::Link() {
    // After a failure the program is made but not linked. Later calls skip the compiling and throw
    // again.
    if (!program.IsMade()) {
        // The define picks one half of the shared source. The line directive restarts the count,
        // so that the lines put before the source do not shift the numbers in error messages.
        AttachStage(GL_VERTEX_SHADER, "#define VERTEX\n#line 1\n");
        AttachStage(GL_FRAGMENT_SHADER, "#define FRAGMENT\n#line 1\n");
        glLinkProgram(program.Get());
    }
    GLint succeeded = GL_FALSE;
    glGetProgramiv(program.Get(), GL_LINK_STATUS, &succeeded);
    linked = succeeded;
    if (linked) return;
    Message message{};
    glGetProgramInfoLog(program.Get(), message.size(), nullptr, message.data());
    Throw("Shader {} does not link: {}", name, message.data());
}

void Shader::AttachStage(unsigned stage, const char* define) {
    const GLuint owner = program.Get();
    const GLuint shader = glCreateShader(stage);
    const std::array parts{preamble, define, source.c_str()};
    glShaderSource(shader, parts.size(), parts.data(), nullptr);
    glCompileShader(shader);

    GLint compiled = GL_FALSE;
    Message message{};
    glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
    glGetShaderInfoLog(shader, message.size(), nullptr, message.data());
    glAttachShader(owner, shader);
    // Only marks the stage for deletion: it lives on while attached and goes with the program.
    // Doing so before the check frees it on failure as well.
    glDeleteShader(shader);
    if (!compiled) Throw("Shader {} does not compile: {}", name, message.data());
}

int Shader::Locate(std::string_view uniform) {
    if (const auto known = locations.find(uniform); known != locations.end()) return known->second;
    const std::string key(uniform);
    // An unknown uniform gives -1, which is remembered too. OpenGL ignores values set at -1, so a
    // material may hold properties that its shader does not use.
    return locations[key] = glGetUniformLocation(program.Get(), key.c_str());
}

void Shader::Set(std::string_view uniform, int value) {
    glUniform1i(Locate(uniform), value);
}

void Shader::Set(std::string_view uniform, float value) {
    glUniform1f(Locate(uniform), value);
}

void Shader::Set(std::string_view uniform, Vec2 value) {
    glUniform2f(Locate(uniform), value.x, value.y);
}

void Shader::Set(std::string_view uniform, Vec3 value) {
    glUniform3f(Locate(uniform), value.x, value.y, value.z);
}

void Shader::Set(std::string_view uniform, Vec4 value) {
    glUniform4f(Locate(uniform), value.x, value.y, value.z, value.w);
}

void Shader::Set(std::string_view uniform, const Color& value) {
    glUniform4f(Locate(uniform), value.r, value.g, value.b, value.a);
}

void Shader::Set(std::string_view uniform, const Mat4& value) {
    Set(uniform, std::span(&value, 1));
}

void Shader::Set(std::string_view uniform, std::span<const int> values) {
    glUniform1iv(Locate(uniform), values.size(), values.data());
}

void Shader::Set(std::string_view uniform, std::span<const Vec4> values) {
    glUniform4fv(Locate(uniform), values.size(), reinterpret_cast<const float*>(values.data()));
}

void Shader::Set(std::string_view uniform, std::span<const Mat4> values) {
    // The count is in matrices, not floats. GL_FALSE takes them column by column, without
    // transposing.
    glUniformMatrix4fv(Locate(uniform), values.size(), GL_FALSE, reinterpret_cast<const float*>(values.data()));
}

void Shader::Set(std::string_view sampler, Texture& texture, int unit) {
    texture.Bind(unit);
    // A sampler uniform holds the number of the texture unit, not the texture's own name.
    Set(sampler, unit);
}
