#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Math.h"
#include "engine/canvas/CanvasMesh.h"
#include "engine/scene/Component.h"

class Camera;
class CanvasBatch;
class Graphic;
class Texture;

/// The screen is drawn in two rounds, each with cameras first and overlays last. The veil of a fader is in the first.
enum class FaderSide { Below, Above };

struct CanvasHit {
    Ref<Graphic> graphic;
};

/// Draws the graphics below its object, in sibling order, and finds those under a point. All canvases share one
/// world with 0,0 at the centre of the screen, 640 units wide; one with a camera is seen through that camera instead.
/// A canvas inside another is drawn as a part of it, unless it overrides the sorting.
class Canvas final : public Component {
public:
    /// This sorting layer and those after it are drawn in the second round.
    static constexpr const char* aboveFaderLayer = "Above Fader";

    Canvas();
    ~Canvas() override;
    void Describe(Fields& f) override;

    /// The nearest canvas at or above the object.
    static Ref<Canvas> Of(const SceneObject& object);
    /// Gives the canvases that cover the screen its new height.
    static void FitAllToScreen();
    /// Appends the raycast targets of all canvases under a screen point, from front to back.
    static void Raycast(Vec2 screenPoint, std::vector<CanvasHit>& hits);
    /// Before a frame is drawn: finds what big opaque graphics hide of the overlay canvases, which is then left out.
    static void HideCoveredOverlays();
    /// Whether canvases have the texture, but only where it is hidden.
    static bool IsCovered(const Texture& texture);
    /// Both draw into the viewport that is set: the canvases without a camera, and those of one camera.
    static void DrawOverlays(FaderSide side);
    static void DrawFor(Camera& camera, FaderSide side);

    /// Its place from back to front. Throws for an unknown name.
    static int FindSortingLayer(std::string_view name);
    /// One of the names in the asset sorting-layers.json, which lists them from back to front.
    const std::string& GetSortingLayer() const { return sortingLayer; }
    void SetSortingLayer(std::string name);
    int GetSortingOrder() const { return sortingOrder; }
    void SetSortingOrder(int value) { sortingOrder = value; }
    bool OverridesSorting() const { return overrideSorting; }
    void SetOverrideSorting(bool value);
    /// A nested canvas has the camera of the outermost one.
    Ref<Camera> GetCamera() const;
    void SetCamera(Ref<Camera> value) { camera = value; }
    /// Switched off, nothing on this canvas is hit.
    bool IsHitTesting() const { return hitTesting; }
    void SetHitTesting(bool value) { hitTesting = value; }

    /// The point of the canvas's plane that is seen at a screen point.
    Vec3 ScreenToWorld(Vec2 screenPoint) const;
    Vec2 WorldToScreen(Vec3 world) const;

    /// What the canvas draws itself, gathered anew only if something in it changed.
    CanvasBatch& GetBatch();

    void OnCreate() override;
    void OnEnable() override { GetObject().MarkChanged(); }
    void OnDisable() override { GetObject().MarkChanged(); }
    void OnParentChanged() override;

private:
    /// Everything that a batch depends on.
    struct BatchKey {
        uint64_t revision = 0;
        Mat4 toWorld{0};
        float alpha = 0;
        PixelState pixels;

        bool operator==(const BatchKey&) const = default;
    };

    /// The canvases that draw themselves, from back to front.
    static const std::vector<Canvas*>& GetDrawingOrder();
    static void Draw(Ref<Camera> camera, const Mat4& viewProjection, FaderSide side);
    Ref<Canvas> FindOuter() const;
    bool DrawsItself() const;
    FaderSide GetFaderSide() const;
    void AppendHits(Vec2 screenPoint, std::vector<CanvasHit>& hits);

    std::string sortingLayer = "Default";
    int sortingOrder = 0;
    bool overrideSorting = false;
    bool hitTesting = true;
    Ref<Camera> camera;

    int layerIndex = 0;
    std::unique_ptr<CanvasBatch> batch;
    BatchKey batchKey;
};
