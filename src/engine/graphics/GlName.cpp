/*
 * Creates and deletes OpenGL objects by kind, with 0 standing for one that is not made yet. Get
 * generates the name on its first call and returns the same one from then on.
 */
#include "engine/graphics/GlName.h"

#include "engine/base/Log.h"
#include "engine/graphics/Gl.h"
#include "engine/graphics/GlContext.h"

GlName::~GlName() {
    // The context takes its objects with it, so once it is gone there is nothing left to delete
    // and no context to call.
    if (!IsMade() || !GlContext::Exists()) return;
    switch (kind) {
    case Kind::Texture: glDeleteTextures(1, &name); break;
    case Kind::Buffer: glDeleteBuffers(1, &name); break;
    case Kind::VertexArray: glDeleteVertexArrays(1, &name); break;
    case Kind::Framebuffer: glDeleteFramebuffers(1, &name); break;
    case Kind::Renderbuffer: glDeleteRenderbuffers(1, &name); break;
    case Kind::Program: glDeleteProgram(name); break;
    }
}

unsigned GlName::Get() {
    if (IsMade()) return name;
    if (!GlContext::Exists()) Throw("Nothing can be drawn without a window");
    switch (kind) {
    case Kind::Texture: glGenTextures(1, &name); break;
    case Kind::Buffer: glGenBuffers(1, &name); break;
    case Kind::VertexArray: glGenVertexArrays(1, &name); break;
    case Kind::Framebuffer: glGenFramebuffers(1, &name); break;
    case Kind::Renderbuffer: glGenRenderbuffers(1, &name); break;
    case Kind::Program: name = glCreateProgram(); break;
    }
    return name;
}
