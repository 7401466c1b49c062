#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"
#include "engine/scene/Component.h"

class Emitter;

/// The root of a template in effects/. It speaks for all emitters in and below its object, and destroys the object
/// when the last of them has died.
class Effect : public Component {
public:
    /// Plays "effects/NAME" at a point of the world, as the last child of `parent`: a part of a canvas, or of a
    /// `SpriteRenderer` for 3-D.
    static Ref<Effect> Spawn(std::string_view name, Ref<SceneObject> parent, Vec3 position);

    void Describe(Fields& f) override;

    void Play();
    /// What was given off lives out its time.
    void Stop();
    bool IsPlaying() const;
    /// For the emitters with `takesColor`.
    void SetColor(Color color);

    void OnCreate() override;
    void OnFrame() override;

private:
    bool destroyWhenDone = true;

    std::vector<Ref<Emitter>> emitters;
};
