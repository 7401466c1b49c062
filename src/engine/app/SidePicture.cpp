/*
 * Draws the strips that the upright picture leaves free at the left and right of the window.
 * Texture and mesh are kept between frames and fitted again only when the window's size differs
 * from the one they were made for. If the picture is as wide as the window, nothing is drawn or
 * loaded.
 */
#include "engine/app/SidePicture.h"

#include "engine/app/SideVeil.h"
#include "engine/files/Assets.h"
#include "engine/graphics/Bitmap.h"
#include "engine/graphics/Display.h"
#include "engine/graphics/DrawState.h"
#include "engine/graphics/Gl.h"
#include "engine/graphics/Shader.h"
#include "engine/graphics/Texture.h"

namespace {

struct Vertex {
    Vec2 position;
    Vec2 uv;
};

// Vertices 0 to 3 are the left strip and 4 to 7 the right one, each as two triangles.
constexpr std::array<uint32_t, 12> twoQuads{0, 1, 2, 2, 1, 3, 4, 5, 6, 6, 5, 7};

}  // namespace

SidePicture::SidePicture(std::string asset)
    : asset(std::move(asset)), mesh({{2, offsetof(Vertex, position)}, {2, offsetof(Vertex, uv)}}) {}

SidePicture::~SidePicture() = default;

void SidePicture::Draw() {
    const Int2 window = Display::GetWindowSize();
    if (Display::GetPictureRect().size.x == window.x) return;
    if (window != fittedWindow) FitToWindow();

    const auto shader = Shader::Load("sides");
    shader->Use();
    shader->Set("picture", *texture, 0);
    shader->Set("veil", SideVeil::MixAll());
    DrawState{.blend = DrawState::Blend::Opaque}.Apply();
    glViewport(0, 0, window.x, window.y);
    mesh.Draw();
}

void SidePicture::FitToWindow() {
    const Int2 window = Display::GetWindowSize();
    // The drawing's scale depends on the height alone, so a change of width only rebuilds the
    // mesh.
    if (window.y != fittedWindow.y) {
        const std::string drawing = Assets::ReadText(asset);
        const Bitmap bitmap = Bitmap::FromSvg(drawing, window.y / Bitmap::MeasureSvg(drawing).y);
        texture = std::make_unique<Texture>(bitmap);
    }
    fittedWindow = window;

    std::vector<Vertex> vertices;
    const auto addSide = [&](float innerEdge, float outerEdge) {
        for (const float x : {innerEdge, outerEdge}) {
            // Counts texture widths outwards from the inner edge, which makes the two strips
            // mirror each other. A strip of 300 pixels with a texture 200 wide ends at 1.5, half
            // way through the second repeat.
            const float u = std::abs(x - innerEdge) / texture->GetSize().x;
            vertices.push_back({{2 * x / window.x - 1, 1}, {u, 0}});
            vertices.push_back({{2 * x / window.x - 1, -1}, {u, 1}});
        }
    };
    const Rect picture = Display::GetPictureRect();
    addSide(picture.min.x, 0);
    addSide(picture.GetMax().x, window.x);
    mesh.Set(vertices, twoQuads);
}
