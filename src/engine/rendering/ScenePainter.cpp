/*
 * Paints a frame in two passes, below and above the fader, each with the cameras first and the
 * overlay canvases on top. `PaintWindow` sends a camera with a texture to `PaintView`, the others
 * to `Paint`. Either way a context is made, the renderers are collected in order, the depth
 * texture is painted, and then the target is bound and drawn into. `entries` is refilled for each
 * of these, so it holds only the current camera's renderers, while `views` remembers between
 * frames which textures are half drawn.
 */
#include "engine/rendering/ScenePainter.h"

#include "engine/base/Guard.h"
#include "engine/canvas/Canvas.h"
#include "engine/graphics/Display.h"
#include "engine/graphics/DrawState.h"
#include "engine/graphics/Gl.h"
#include "engine/graphics/RenderQuality.h"
#include "engine/graphics/RenderTexture.h"
#include "engine/rendering/AboveFader.h"
#include "engine/rendering/Camera.h"
#include "engine/rendering/Light.h"
#include "engine/rendering/Renderer.h"
#include "engine/scene/LiveComponents.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"

namespace {

bool Sees(const Camera& camera, const Component& component) {
    return component.IsActiveAndEnabled() && camera.DrawsLayer(component.GetObject().GetLayer());
}

Rect GetPixelRect(const Camera& camera) {
    if (camera.target) return {Vec2(0), camera.target->GetSize()};
    const Rect picture = Display::GetPictureRect();
    // Corners are rounded, not sizes, so neighbours meet without a gap: in a picture 101 wide, the
    // left half ends and the right one begins at the same rounded 50.5.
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
    // A clear obeys the depth mask, which a see-through material may have left off.
    DrawState::Solid().Apply();
    glClear(GL_DEPTH_BUFFER_BIT);
}

void Clear(const Camera& camera, const Rect& pixels) {
    if (camera.clear == Camera::Clear::Nothing) return;
    if (!camera.target) {
        // A clear ignores the viewport, so without this a camera on part of the window would wipe
        // all of it.
        glEnable(GL_SCISSOR_TEST);
        glScissor(pixels.min.x, pixels.min.y, pixels.size.x, pixels.size.y);
    }
    if (camera.clear == Camera::Clear::Color) {
        const auto [r, g, b, a] = camera.background;
        // Colours are multiplied by alpha: red at 0.5 becomes (0.5, 0, 0, 0.5). The window stays
        // opaque.
        glClearColor(r * a, g * a, b * a, camera.target ? a : 1);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    ClearDepth();
    glDisable(GL_SCISSOR_TEST);
}

void FinishTarget(Camera& camera) {
    for (const FaderSide side : {FaderSide::Below, FaderSide::Above}) Canvas::DrawFor(camera, side);
    // Comes after the canvases, or the texture would be shown without them.
    camera.target->Resolve();
}

}  // namespace

void ScenePainter::PaintWindow() {
    Canvas::HideCoveredOverlays();
    CollectCameras();
    for (const FaderSide side : {FaderSide::Below, FaderSide::Above}) {
        for (Camera* camera : cameras) {
            // A texture gets its one turn in the pass below.
            if (camera->target && side == FaderSide::Above) continue;
            Guarded(camera, "Drawing", [&] { camera->target ? PaintView(*camera) : Paint(*camera, side); });
        }
        // The last camera may have left its texture or its own part of the window bound.
        BindWindow(Display::GetPictureRect());
        Canvas::DrawOverlays(side);
    }
}

void ScenePainter::PaintTarget(Camera& camera) {
    // `Below` is the side that clears, and with a target no renderer is filtered out by side.
    Paint(camera, FaderSide::Below);
}

void ScenePainter::CollectCameras() {
    cameras.clear();
    // False sorts before true, hence the negation.
    const auto drawsBefore = [](const Camera* a, const Camera* b) {
        // Textures come first, because the window shows them.
        return std::pair(!a->target, a->depth) < std::pair(!b->target, b->depth);
    };
    for (Component* component : LiveComponents::Of<Camera>()) {
        auto* camera = static_cast<Camera*>(component);
        if (!camera->IsActiveAndEnabled()) continue;
        if (camera->target && Canvas::IsCovered(*camera->target->GetTexture())) continue;
        // The upper bound keeps cameras of equal rank in the order of the live list.
        cameras.insert(std::ranges::upper_bound(cameras, camera, drawsBefore), camera);
    }
}

/// A texture lies on one side of the fader as a whole, so its camera draws everything at once.
void ScenePainter::Paint(Camera& camera, FaderSide side) {
    DrawContext context = MakeContext(camera);
    if (context.viewport.IsEmpty()) return;
    CollectRenderers(camera, context.view, side);
    // Binds a texture of its own, so it has to come before the target is bound.
    PaintDepthTexture(camera, context);

    if (camera.target) {
        camera.target->Bind();
    } else {
        BindWindow(context.viewport);
    }
    if (side == FaderSide::Below) Clear(camera, context.viewport);
    // What was drawn below must not hide the lifted renderers by its depth.
    if (side == FaderSide::Above && !entries.empty()) ClearDepth();
    Draw(entries, context);
    camera.target ? FinishTarget(camera) : Canvas::DrawFor(camera, side);
}

/// A view that is new, or was not drawn in the frame before, has no picture to show meanwhile and is drawn whole.
void ScenePainter::PaintView(Camera& camera) {
    const uint64_t frame = World::GetClock().GetFrame();
    // A view drawn in frame 9 is kept in frame 10 and dropped in frame 11, as 9 + 1 < 11.
    std::erase_if(views, [&](const View& view) { return view.frame + 1 < frame; });
    // Views are known by their texture, so one that got a new texture for a new size counts as
    // new.
    const auto known = std::ranges::find(views, camera.target, [](const View& view) { return view.target.lock(); });
    const bool isNew = known == views.end();
    View& view = isNew ? views.emplace_back(View{.target = camera.target}) : *known;
    view.frame = frame;

    // A multisampled target shows its last picture until `Resolve`, which hides the half-drawn
    // one.
    const bool maySpread = WorldService<RenderQuality>().spreadsViews && camera.target->IsMultisampled();
    if (maySpread && !isNew) return PaintHalf(camera, view);
    // Forgets a half begun earlier, or the next frame would add a second half to this whole
    // picture.
    view.begun.reset();
    Paint(camera, FaderSide::Below);
}

void ScenePainter::PaintHalf(Camera& camera, View& view) {
    const bool isFirst = !view.begun;
    // The second half takes the matrices and lights of the first, so the halves fit together even
    // if the camera has moved. It is not cleared either, since it needs the colours and depths
    // already there.
    DrawContext context = isFirst ? MakeContext(camera) : *view.begun;
    CollectRenderers(camera, context.view, FaderSide::Below);
    PaintDepthTexture(camera, context);
    camera.target->Bind();
    if (isFirst) {
        Clear(camera, context.viewport);
        Draw(std::span(entries).first(CountFirstHalf()), context);
        // Made anew because `context` may point to the depth texture by now, and that has to be
        // null when the next half draws its depth.
        view.begun = MakeContext(camera);
    } else {
        Draw(std::span(entries).subspan(CountFirstHalf()), context);
        FinishTarget(camera);
        view.begun.reset();
    }
}

/// The work is in the solid things, so half of those come first.
size_t ScenePainter::CountFirstHalf() const {
    size_t count = 0;
    // For solid, see-through, solid, solid, solid, half of the 4 solids is 2, and the count stops
    // at 3, taking the see-through one along. An odd number rounds up; with no solids the first
    // half is empty.
    for (auto solids = (std::ranges::count(entries, false, &Entry::isSeeThrough) + 1) / 2; solids > 0; ++count) {
        if (!entries[count].isSeeThrough) --solids;
    }
    return count;
}

void ScenePainter::Draw(std::span<const Entry> some, const DrawContext& context) {
    for (const Entry& entry : some) Guarded(entry.renderer, "Drawing", [&] { entry.renderer->Draw(context); });
}

void ScenePainter::CollectRenderers(const Camera& camera, const Mat4& view, FaderSide side) {
    entries.clear();
    const auto drawsBefore = [](const Entry& a, const Entry& b) {
        // Solid comes before see-through, as false is less than true. Farther things have a lower
        // z in view space, so -10 is drawn before -2. Solids share one `viewZ` and keep the order
        // of the live list.
        return std::tie(a.sortingOrder, a.isSeeThrough, a.viewZ) < std::tie(b.sortingOrder, b.isSeeThrough, b.viewZ);
    };
    for (Component* component : LiveComponents::Of<Renderer>()) {
        if (!Sees(camera, *component)) continue;
        // In the window each renderer belongs to one of the two passes; for a texture the side is
        // not asked.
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
    // The texture begins at 0 wherever the camera's part of the window lies, so shaders must count
    // from there.
    depthContext.viewport.min = Vec2(0);
    depths.Bind();
    ClearDepth();
    for (const Entry& entry : entries) {
        if (takesPart(entry)) Guarded(entry.renderer, "Drawing", [&] { entry.renderer->DrawDepth(depthContext); });
    }
    // Set only now, after `depthContext` was copied, so that no renderer reads the texture while
    // it is drawn into.
    context.depthTexture = depths.GetTexture().get();
}
