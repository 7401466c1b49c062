#include "engine/rendering/ScenePainter.h"

#include "engine/base/Guard.h"
#include "engine/canvas/Canvas.h"
#include "engine/graphics/Display.h"
#include "engine/graphics/DrawState.h"
#include "engine/graphics/Gl.h"
#include "engine/graphics/RenderTexture.h"
#include "engine/rendering/AboveFader.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/Light.h"
#include "engine/rendering/Renderer.h"
#include "engine/scene/LiveComponents.h"
#include "engine/scene/Transform.h"

namespace {

bool Sees(const Camera& camera, const Component& component) {
    return component.IsActiveAndEnabled() && camera.DrawsLayer(component.GetObject().GetLayer());
}

Rect GetPixelRect(const Camera& camera) {
    if (camera.target) return {Vec2(0), camera.target->GetSize()};
    const Rect picture = Display::GetPictureRect();
    return Rect::FromCorners(glm::round(picture.min + camera.viewport.min * picture.size),
                             glm::round(picture.min + camera.viewport.GetMax() * picture.size));
}

DrawContext MakeContext(const Camera& camera) {
    DrawContext context{camera.GetViewMatrix(), camera.GetProjectionMatrix(), GetPixelRect(camera)};
    for (const Component* light : LiveComponents::Of<Light>()) {
        if (Sees(camera, *light)) static_cast<const Light*>(light)->AddTo(context);
    }
    return context;
}

void BindWindow(const Rect& pixels) {
    RenderTexture::BindWindow();
    glViewport(pixels.min.x, pixels.min.y, pixels.size.x, pixels.size.y);
}

void ClearDepth() {
    DrawState::Solid().Apply();
    glClear(GL_DEPTH_BUFFER_BIT);
}

void Clear(const Camera& camera, const Rect& pixels) {
    if (camera.clear == Camera::Clear::Nothing) return;
    if (!camera.target) {
        glEnable(GL_SCISSOR_TEST);
        glScissor(pixels.min.x, pixels.min.y, pixels.size.x, pixels.size.y);
    }
    if (camera.clear == Camera::Clear::Color) {
        const auto [r, g, b, a] = camera.background;
        glClearColor(r * a, g * a, b * a, camera.target ? a : 1);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    ClearDepth();
    glDisable(GL_SCISSOR_TEST);
}

}  // namespace

void ScenePainter::PaintWindow() {
    Canvas::HideCoveredOverlays();
    CollectCameras();
    for (const FaderSide side : {FaderSide::Below, FaderSide::Above}) {
        for (Camera* camera : cameras) {
            if (side == FaderSide::Below || !camera->target) Guarded(camera, "Drawing", [&] { Paint(*camera, side); });
        }
        BindWindow(Display::GetPictureRect());
        Canvas::DrawOverlays(side);
    }
}

void ScenePainter::PaintTarget(Camera& camera) {
    Paint(camera, FaderSide::Below);
}

void ScenePainter::CollectCameras() {
    cameras.clear();
    const auto drawsBefore = [](const Camera* a, const Camera* b) {
        // Textures come first, because the window shows them.
        return std::pair(!a->target, a->depth) < std::pair(!b->target, b->depth);
    };
    for (Component* component : LiveComponents::Of<Camera>()) {
        auto* camera = static_cast<Camera*>(component);
        if (!camera->IsActiveAndEnabled()) continue;
        if (camera->target && Canvas::IsCovered(*camera->target->GetTexture())) continue;
        if (camera->TakeTurn()) cameras.insert(std::ranges::upper_bound(cameras, camera, drawsBefore), camera);
    }
}

/// A texture lies on one side of the fader as a whole, so its camera draws everything at once.
void ScenePainter::Paint(Camera& camera, FaderSide side) {
    DrawContext context = MakeContext(camera);
    if (context.viewport.IsEmpty()) return;
    CollectRenderers(camera, context.view, side);
    PaintDepthTexture(camera, context);

    if (camera.target) {
        camera.target->Bind();
    } else {
        BindWindow(context.viewport);
    }
    if (side == FaderSide::Below) Clear(camera, context.viewport);
    if (side == FaderSide::Above && !entries.empty()) ClearDepth();
    for (const Entry& entry : entries) Guarded(entry.renderer, "Drawing", [&] { entry.renderer->Draw(context); });
    Canvas::DrawFor(camera, side);
    if (!camera.target) return;
    Canvas::DrawFor(camera, FaderSide::Above);
    camera.target->Resolve();
}

void ScenePainter::CollectRenderers(const Camera& camera, const Mat4& view, FaderSide side) {
    entries.clear();
    const auto drawsBefore = [](const Entry& a, const Entry& b) {
        return std::tie(a.sortingOrder, a.isSeeThrough, a.viewZ) < std::tie(b.sortingOrder, b.isSeeThrough, b.viewZ);
    };
    for (Component* component : LiveComponents::Of<Renderer>()) {
        if (!Sees(camera, *component)) continue;
        if (!camera.target && AboveFader::Lifts(component->GetObject()) != (side == FaderSide::Above)) continue;
        auto* renderer = static_cast<Renderer*>(component);
        Entry entry{renderer, renderer->GetSortingOrder(), renderer->IsSeeThrough()};
        if (entry.isSeeThrough) entry.viewZ = (view * Vec4(renderer->GetTransform().GetPosition(), 1)).z;
        entries.insert(std::ranges::upper_bound(entries, entry, drawsBefore), entry);
    }
}

void ScenePainter::PaintDepthTexture(Camera& camera, DrawContext& context) {
    const auto takesPart = [](const Entry& entry) { return entry.renderer->UsesDepthTexture(); };
    if (std::ranges::none_of(entries, takesPart)) return;

    RenderTexture& depths = camera.GetDepthTarget(context.viewport.size);
    DrawContext depthContext = context;
    depthContext.viewport.min = Vec2(0);
    depths.Bind();
    ClearDepth();
    for (const Entry& entry : entries) {
        if (takesPart(entry)) Guarded(entry.renderer, "Drawing", [&] { entry.renderer->DrawDepth(depthContext); });
    }
    context.depthTexture = depths.GetTexture().get();
}
