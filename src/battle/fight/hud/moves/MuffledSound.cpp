/*
 * Sets both low-pass parameters of the mixer; the returned hold puts them back to the open cutoff,
 * whatever they were before.
 */
#include "battle/fight/hud/moves/MuffledSound.h"

#include "engine/sound/AudioMixer.h"

namespace {

void SetCutoffs(float music, float effects) {
    AudioMixer::Get().SetParameter("musicLowPass", music);
    AudioMixer::Get().SetParameter("sfxLowPass", effects);
}

}  // namespace

Hold MuffleSound(float musicCutoff, float effectsCutoff) {
    SetCutoffs(musicCutoff, effectsCutoff);
    return Hold([] { SetCutoffs(AudioMixer::openCutoff, AudioMixer::openCutoff); });
}
