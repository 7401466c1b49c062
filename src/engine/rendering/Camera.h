#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"
#include "engine/scene/Component.h"

#include <memory>

class RenderTexture;

struct Ray {
    Vec3 origin{0};
    /// Of length 1.
    Vec3 direction{0, 0, -1};
};

/// Looks along its object's -z and draws the renderers of its layers, into a part of the screen or into a texture.
/// Enabled cameras draw every frame from low `depth` to high, before the overlay canvases.
class Camera : public Component {
public:
    enum class Clear { Color, Depth, Nothing };

    void Describe(Fields& f) override;
    /// The first enabled camera, in drawing order, that draws the layer.
    static Ref<Camera> FindForLayer(int layer);

    bool DrawsLayer(int layer) const { return (cullingMask >> layer) & 1; }
    /// The part of the screen that it shows on, in screen units.
    Rect GetScreenRect() const;
    float GetAspect() const;
    Mat4 GetViewMatrix() const;
    Mat4 GetProjectionMatrix() const;

    /// x and y are a screen point; z is the distance in front of the camera.
    Vec3 WorldToScreenPoint(Vec3 world) const;
    Vec3 ScreenToWorldPoint(Vec3 screenPoint) const;
    Ray ScreenPointToRay(Vec2 screenPoint) const;

    /// Draws into the target texture now, also while disabled. Does nothing in a program without a window.
    void Render();
    /// Where the depth texture of its renderers is drawn.
    RenderTexture& GetDepthTarget(Int2 size);

    bool orthographic = false;
    /// Half the height that an orthographic camera sees.
    float orthographicSize = 5;
    /// Upright, in degrees.
    float fieldOfView = 60;
    float nearClip = 0.3f;
    float farClip = 1000;
    float depth = 0;
    /// One bit for each layer.
    int cullingMask = ~0;
    /// In shares of the screen. With a target it only tells where that texture is shown.
    Rect viewport{{0, 0}, {1, 1}};
    Clear clear = Clear::Color;
    Color background = Color::Clear();
    /// Null for the screen.
    std::shared_ptr<RenderTexture> target;

private:
    /// Half the width and height of what it sees at a distance.
    Vec2 GetHalfExtent(float distance) const;

    std::shared_ptr<RenderTexture> depthTarget;
};
