#pragma once

#include "engine/base/Math.h"
#include "engine/graphics/GlName.h"

#include <memory>

class Bitmap;
class Texture;

/// A texture that is drawn into, with a depth buffer of its own.
class RenderTexture {
public:
    struct Settings {
        /// Above 1, edges are smoothed.
        int samples = 1;
        /// The texture receives depth in place of colour.
        bool depthOnly = false;
    };

    explicit RenderTexture(Int2 size) : RenderTexture(size, Settings{}) {}
    RenderTexture(Int2 size, const Settings& settings);

    Int2 GetSize() const;
    /// If so, the texture keeps its picture until `Resolve`.
    bool IsMultisampled() const { return settings.samples > 1; }
    /// Its rows run bottom up.
    const std::shared_ptr<Texture>& GetTexture() const { return texture; }

    /// What is drawn from now on lands here, over the whole size.
    void Bind();
    /// Brings what was drawn into the texture. Another target has to be bound afterwards.
    void Resolve();
    Bitmap ReadPixels();

    /// The same two operations for the window.
    static void BindWindow();
    static Bitmap ReadWindowPixels(Int2 size);

private:
    void Allocate();
    void AttachBuffer(GlName& buffer, unsigned attachment, unsigned format);

    Settings settings;
    std::shared_ptr<Texture> texture;
    GlName textureFrame{GlName::Kind::Framebuffer};
    GlName sampleFrame{GlName::Kind::Framebuffer};
    GlName sampleColors{GlName::Kind::Renderbuffer};
    GlName depths{GlName::Kind::Renderbuffer};
};
