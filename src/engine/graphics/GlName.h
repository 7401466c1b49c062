#pragma once

/// Owns one object of the graphics card. It is made on first use and may outlive the context.
class GlName {
public:
    enum class Kind { Texture, Buffer, VertexArray, Framebuffer, Renderbuffer, Program };

    explicit GlName(Kind kind) : kind(kind) {}
    ~GlName();
    GlName(const GlName&) = delete;
    GlName& operator=(const GlName&) = delete;

    bool IsMade() const { return name != 0; }
    unsigned Get();

private:
    Kind kind;
    unsigned name = 0;
};
