#include "resources/audio/SoundEffect.h"

#include "resources/audio/QelSoundPlayer.h"

void PlaySoundEffect(const AudioClip& clip, float pitch) {
    if (const auto player = QelSoundPlayer::Instance()) player->PlayOneShotWithPitchControl(clip, pitch);
}
