/*
 * Draws into a texture through a framebuffer that is built on the first Bind. With one sample a
 * pixel, drawing goes straight into the texture. With several it goes into a separate multisampled
 * frame, and Resolve copies the colours over. Reading pixels back resolves first.
 */
#include "engine/graphics/RenderTexture.h"

#include "engine/base/Log.h"
#include "engine/graphics/Bitmap.h"
#include "engine/graphics/Gl.h"
#include "engine/graphics/Texture.h"

namespace {

// OpenGL delivers the bottom row first and Bitmap keeps the top row first, hence the flip.
Bitmap ReadFrame(GLuint frame, Int2 size) {
    Bitmap bitmap(size);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, frame);
    glReadPixels(0, 0, size.x, size.y, GL_RGBA, GL_UNSIGNED_BYTE, bitmap.GetPixels().data());
    bitmap.FlipRows();
    return bitmap;
}

}  // namespace

RenderTexture::RenderTexture(Int2 size, const Settings& settings) : settings(settings) {
    // Resolve copies colour only, so multisampled depth would never reach the texture.
    if (settings.depthOnly && IsMultisampled()) Throw("A depth texture has one sample a pixel");
    const auto format = settings.depthOnly ? Texture::Format::Depth : Texture::Format::Rgba;
    texture = std::make_shared<Texture>(size, Texture::Settings{.format = format, .bottomUp = true});
}

Int2 RenderTexture::GetSize() const {
    return texture->GetSize();
}

void RenderTexture::Bind() {
    if (!textureFrame.IsMade()) Allocate();
    glBindFramebuffer(GL_FRAMEBUFFER, IsMultisampled() ? sampleFrame.Get() : textureFrame.Get());
    glViewport(0, 0, GetSize().x, GetSize().y);
    // A scissor left on would clip clearing, drawing and the copy in Resolve.
    glDisable(GL_SCISSOR_TEST);
}

void RenderTexture::Resolve() {
    if (!IsMultisampled()) return;
    const Int2 size = GetSize();
    // Binds the multisampled frame for reading and drawing; the next line redirects only the
    // drawing side, so the copy runs from samples to texture.
    Bind();
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, textureFrame.Get());
    glBlitFramebuffer(0, 0, size.x, size.y, 0, 0, size.x, size.y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

Bitmap RenderTexture::ReadPixels() {
    // Makes sure the frames exist, since Resolve returns at once without multisampling.
    Bind();
    Resolve();
    return ReadFrame(textureFrame.Get(), GetSize());
}

void RenderTexture::BindWindow() {
    // The viewport stays as it was, unlike in Bind.
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glDisable(GL_SCISSOR_TEST);
}

Bitmap RenderTexture::ReadWindowPixels(Int2 size) {
    return ReadFrame(0, size);
}

void RenderTexture::Allocate() {
    const GLenum attachment = settings.depthOnly ? GL_DEPTH_ATTACHMENT : GL_COLOR_ATTACHMENT0;
    glBindFramebuffer(GL_FRAMEBUFFER, textureFrame.Get());
    glFramebufferTexture2D(GL_FRAMEBUFFER, attachment, GL_TEXTURE_2D, texture->Bind(0), 0);
    if (IsMultisampled()) {
        glBindFramebuffer(GL_FRAMEBUFFER, sampleFrame.Get());
        AttachBuffer(sampleColors, GL_COLOR_ATTACHMENT0, GL_RGBA8);
    }
    // Goes to the frame bound last, which is the one drawn into: sampleFrame with several samples,
    // otherwise textureFrame.
    if (!settings.depthOnly) AttachBuffer(depths, GL_DEPTH_ATTACHMENT, GL_DEPTH_COMPONENT24);
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE) {
        Throw("Cannot draw into a texture of {} x {} pixels", GetSize().x, GetSize().y);
    }
}

void RenderTexture::AttachBuffer(GlName& buffer, unsigned attachment, unsigned format) {
    GLint mostSamples = 0;
    glGetIntegerv(GL_MAX_SAMPLES, &mostSamples);
    // Asking for 8 where the card allows 4 gives 4. Colour and depth get the same count, as a
    // complete framebuffer requires; 0 means plain storage.
    const int samples = IsMultisampled() ? std::min(settings.samples, mostSamples) : 0;
    glBindRenderbuffer(GL_RENDERBUFFER, buffer.Get());
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, GetSize().x, GetSize().y);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, buffer.Get());
}
