#include "resources/audio/SoundEffect.h"

#include "core/util/QelRandom.h"
#include "resources/audio/QelSoundPlayer.h"

void PlaySoundEffect(const AudioClip& clip, float pitch) {
    if (const auto player = QelSoundPlayer::Instance()) player->PlayOneShotWithPitchControl(clip, pitch);
}

void PlayVariedSoundEffect(const AudioClip& clip) {
    constexpr float spread = 0.07f;
    const QelRandom::Background ownDice;
    PlaySoundEffect(clip, QelRandom::GetValue(1 - spread, 1 + spread));
}
