/*
 * Keeps a camera's target texture as large as the rectangle is in pixels, and shows it as the
 * image. `FitCamera` does this on enabling, on a change of camera or rectangle and in every late
 * frame, but makes a new texture only when the pixel size differs.
 */
#include "engine/rendering/CameraView.h"

#include "engine/canvas/Canvas.h"
#include "engine/graphics/Display.h"
#include "engine/graphics/RenderTexture.h"
#include "engine/rendering/Camera.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"

COMPONENT(CameraView);

namespace {

constexpr float fewestPixels = 2;

}  // namespace

void CameraView::Describe(Fields& f) {
    RawImage::Describe(f);
    FIELDS(f, camera, samples);
}

void CameraView::SetCamera(Ref<Camera> value) {
    if (camera) camera->SetEnabled(false);
    // `FitCamera` returns at once without a camera, so the old picture has to be dropped here.
    SetTexture(nullptr);
    camera = value;
    if (camera) camera->SetEnabled(IsActiveAndEnabled());
    FitCamera();
}

void CameraView::OnEnable() {
    RawImage::OnEnable();
    if (camera) camera->SetEnabled(true);
    FitCamera();
}

void CameraView::OnDisable() {
    if (camera) camera->SetEnabled(false);
    RawImage::OnDisable();
}

void CameraView::OnRectChanged() {
    RawImage::OnRectChanged();
    FitCamera();
}

void CameraView::FitCamera() {
    if (!camera) return;
    const float pixelsPerUnit = Display::GetPixelsPerUnit() * resolution;
    // 200 by 100 units at 1.5 pixels per unit and a resolution of 0.5 give 150 by 75. The lower
    // bound keeps a collapsed rectangle from asking for an empty texture.
    const Int2 pixels = glm::max(glm::round(GetRect().GetSize() * pixelsPerUnit), fewestPixels);
    if (!camera->target || camera->target->GetSize() != pixels) {
        camera->target = std::make_shared<RenderTexture>(pixels, RenderTexture::Settings{.samples = samples});
    }
    SetTexture(camera->target->GetTexture());

    const Ref<Canvas> canvas = Canvas::Of(GetObject());
    if (!canvas) return;
    const Rect shown = GetRect().GetWorldRect();
    const auto toShare = [&](Vec2 corner) { return canvas->WorldToScreen({corner, 0}) / Display::GetUnitSize(); };
    // The camera draws into the whole texture, but its screen points are counted from this
    // viewport.
    camera->viewport = Rect::FromCorners(toShare(shown.min), toShare(shown.GetMax()));
}
