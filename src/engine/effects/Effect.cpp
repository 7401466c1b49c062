/*
 * Passes commands on to the emitters found once at creation, so one added below the object later
 * is not reached. Each reference is tested before use, and a frame in which no emitter plays can
 * end the whole object.
 */
#include "engine/effects/Effect.h"

#include "engine/effects/Emitter.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"

COMPONENT(Effect);

Ref<Effect> Effect::Spawn(std::string_view name, Ref<SceneObject> parent, Vec3 position) {
    const Ref<Effect> effect = Instantiate<Effect>(fmt::format("effects/{}", name), parent);
    effect->GetTransform().SetPosition(position);
    return effect;
}

void Effect::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, destroyWhenDone);
    ACTIONS(f, Play, Stop);
}

void Effect::OnCreate() {
    emitters = GetObject().GetComponentsInChildren<Emitter>();
}

void Effect::Play() {
    for (const Ref<Emitter> emitter : emitters) {
        if (emitter && emitter->IsActiveAndEnabled()) emitter->Play();
    }
}

void Effect::Stop() {
    for (const Ref<Emitter> emitter : emitters) {
        // Unlike `Play`, this also reaches emitters that are inactive or disabled.
        if (emitter) emitter->Stop();
    }
}

bool Effect::IsPlaying() const {
    return std::ranges::any_of(emitters, [](Ref<Emitter> emitter) { return emitter && emitter->IsPlaying(); });
}

void Effect::SetColor(Color color) {
    for (const Ref<Emitter> emitter : emitters) {
        if (emitter && emitter->TakesColor()) emitter->SetStartColor(color);
    }
}

void Effect::OnFrame() {
    // An effect whose emitters do not start by themselves must be played before its first frame,
    // or have `destroyWhenDone` off.
    if (destroyWhenDone && !IsPlaying()) Destroy(GetObject());
}
