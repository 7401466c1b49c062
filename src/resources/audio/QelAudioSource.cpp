/*
 * Chooses one clip and hands it to the music controller or the sound player, depending on the play
 * type. The first enabling can trigger this, as can a direct call or the `Play` action.
 */
#include "resources/audio/QelAudioSource.h"

#include "core/util/QelRandom.h"
#include "engine/templates/Fields.h"
#include "resources/audio/QelMusicController.h"
#include "resources/audio/QelSoundPlayer.h"

COMPONENT(QelAudioSource);

void QelAudioSource::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, clip, additionalClips, playType, playOnObject, playOnAwake, oneShot, minPitch, maxPitch,
           dontPlayIfAlreadyPlaying);
    ACTIONS(f, Play);
}

void QelAudioSource::OnEnable() {
    // The flag is set even if `playOnAwake` is off, so enabling the object again does not replay
    // the sound.
    if (!std::exchange(hasAppeared, true) && playOnAwake) Play();
}

void QelAudioSource::Play() {
    const AudioClip chosen = ChooseClip();
    if (playType == PlayType::PlayAsMusic) {
        if (const Ref<QelMusicController> music = QelMusicController::Instance()) music->PlayMusic(chosen);
        return;
    }
    const Ref<QelSoundPlayer> player = QelSoundPlayer::Instance();
    if (!player || !chosen) return;

    const SoundOptions options{.oneshot = oneShot,
                               .dontPlayIfAlreadyPlaying = dontPlayIfAlreadyPlaying,
                               .pitch = QelRandom::GetValue(minPitch, maxPitch)};
    if (playType == PlayType::PlayAsGUISound) {
        player->PlayGUISound(chosen, options);
    } else {
        // Without a `playOnObject`, the player falls back to its own object.
        player->PlaySound(playType == PlayType::PlayOnObject ? playOnObject : Ref(GetObject()), chosen, options);
    }
}

AudioClip QelAudioSource::ChooseClip() const {
    const int count = int(additionalClips.size());
    // The extra index stands for `clip`: with two alternatives, 0 and 1 pick one of them and 2
    // picks `clip`, all from one draw.
    const int index = count == 0 ? 0 : QelRandom::GetRandomIndex(count + 1);
    return index < count ? additionalClips[index] : clip;
}
