/*
 * Ties playing to being enabled and advances the emission late in each frame, on game time or real
 * time.
 */
#include "engine/effects/Emitter.h"

#include "engine/scene/World.h"
#include "engine/templates/Fields.h"

void Emitter::Describe(Fields& f) {
    Graphic::Describe(f);
    FIELDS(f, sprite, playOnEnable, takesColor, realTime);
}

void Emitter::OnEnable() {
    Graphic::OnEnable();
    if (playOnEnable) Play();
}

void Emitter::OnDisable() {
    Stop();
    Clear();
    Graphic::OnDisable();
}

void Emitter::OnLateFrame() {
    if (!IsPlaying()) return;
    const Clock& clock = World::GetClock();
    Advance(realTime ? clock.GetRealFrameTime() : clock.GetFrameTime());
    // Marked even if this step ended the playing, so that the last particles leave the mesh.
    MarkMeshDirty();
}
