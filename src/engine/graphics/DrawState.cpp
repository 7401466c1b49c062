/*
 * Maps a DrawState onto OpenGL's global switches, setting blending, culling and depth on each
 * call.
 */
#include "engine/graphics/DrawState.h"

#include "engine/graphics/Gl.h"

namespace {

void Switch(GLenum capability, bool on) {
    if (on) {
        glEnable(capability);
    } else {
        glDisable(capability);
    }
}

}  // namespace

void DrawState::Apply() const {
    Switch(GL_BLEND, blend != Blend::Opaque);
    if (blend == Blend::Additive) {
        glBlendFuncSeparate(GL_ONE, GL_ONE, GL_ZERO, GL_ONE);
    } else {
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    }
    Switch(GL_CULL_FACE, cull != Cull::None);
    glCullFace(cull == Cull::Front ? GL_FRONT : GL_BACK);
    // OpenGL writes no depth while the test is off, so writing alone still turns it on, with
    // GL_ALWAYS.
    Switch(GL_DEPTH_TEST, depthTest || depthWrite);
    glDepthFunc(depthTest ? GL_LEQUAL : GL_ALWAYS);
    glDepthMask(depthWrite);
}
