#pragma once

#include <memory>

#include "engine/base/EnumNames.h"
#include "engine/canvas/CanvasMesh.h"
#include "engine/scene/Component.h"

class Material;

enum class PictureEffect { None, Grey, Red };
ENUM_NAMES(PictureEffect, None, Grey, Red);

/// Something that a canvas draws in its object's rectangle: a picture, a text, a swarm of particles.
/// A subclass builds its quads when asked; moving, fading and tinting reuse them.
class Graphic : public Component {
public:
    void Describe(Fields& f) override;

    Color GetColor() const { return color; }
    void SetColor(Color value);
    void SetAlpha(float alpha) { SetColor(color.WithAlpha(alpha)); }
    /// Multiplies everything that is drawn, on top of the colour. Widgets show their state with it.
    Color GetTint() const { return tint; }
    void SetTint(Color value);
    PictureEffect GetEffect() const { return effect; }
    void SetEffect(PictureEffect value);
    /// From 0, as painted, to 1, a white shape.
    float GetFlash() const { return flash; }
    void SetFlash(float value);
    /// Adds its light to what lies behind it in place of covering it.
    bool IsAdditive() const { return additive; }
    /// Draws with a shader of its own, which costs a draw call. Empty for the canvas's shader.
    const std::shared_ptr<Material>& GetMaterial() const { return material; }
    void SetMaterial(std::shared_ptr<Material> value);

    bool IsRaycastTarget() const { return raycastTarget; }
    void SetRaycastTarget(bool value) { raycastTarget = value; }
    /// Whether a point in the object's own space hits: the rectangle, widened by the field `hitPadding`.
    virtual bool IsHitAt(Vec2 localPoint) const;

    /// The object's rectangle in its own space.
    Rect GetLocalRect() const;
    /// The quads, rebuilt first if they are out of date.
    const CanvasMesh& GetMesh();

    void OnEnable() override;
    void OnDisable() override;
    void OnRectChanged() override;

protected:
    /// Fills the empty `mesh`. The canvas multiplies in the colour's alpha; its red, green and blue are the
    /// subclass's to use (`GetOpaqueColor`).
    virtual void BuildMesh(CanvasMesh& mesh) = 0;
    void MarkMeshDirty();
    Color GetOpaqueColor() const { return color.WithAlpha(1); }

private:
    template <class T>
    void Change(T& field, T value);

    Color color;
    Color tint;
    PictureEffect effect = PictureEffect::None;
    float flash = 0;
    bool additive = false;
    bool raycastTarget = true;
    float hitPadding = 0;
    std::shared_ptr<Material> material;

    CanvasMesh builtMesh;
    /// What the quads were built for; empty while they are out of date.
    PixelState builtFor;
};
