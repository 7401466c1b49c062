#include "engine/templates/Fields.h"
#include "engine/widgets/Slider.h"
#include "resources/audio/QelMusicController.h"
#include "resources/audio/QelSoundPlayer.h"

namespace {

/// A plate for each sound and each tune, and the two saved volumes.
class SoundPage : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, music, player, musicVolume, effectsVolume, pops);
        ACTIONS(f, OnClickSound, OnClickPop, OnClickPlayList, OnClickEntrance, OnClickResult, OnClickStop,
                OnMusicVolume, OnEffectsVolume);
    }

    void OnFirstFrame() override {
        musicVolume->SetValueWithoutNotify(QelMusicController::GetVolumeInSetting());
        effectsVolume->SetValueWithoutNotify(QelSoundPlayer::GetVolumeInSetting());
        music->StartPlayListMusic(0, true);
    }

private:
    void OnClickSound(std::string name) { player->PlayOneShot(AudioClip::Load(name)); }
    void OnClickPop() { player->PlayOneShot(pops[popCount++ % pops.size()]); }

    void OnClickPlayList(int index) {
        const bool wasCurrent = music->GetCurrentPlayListIndex() == index;
        music->StartPlayListMusic(index, true);
        if (wasCurrent) music->PlayMusicImmediately();
    }
    void OnClickEntrance() { music->PlayRecruitMusic(); }
    void OnClickResult(bool win) { music->PlayVictoryMusic(win); }
    void OnClickStop() { music->StopMusicImmediately(); }

    void OnMusicVolume(float level) { QelMusicController::SetMusicVolume(level); }
    void OnEffectsVolume(float level) { QelSoundPlayer::SetVolumeInSetting(level); }

    Ref<QelMusicController> music;
    Ref<QelSoundPlayer> player;
    Ref<Slider> musicVolume;
    Ref<Slider> effectsVolume;
    std::vector<AudioClip> pops;
    size_t popCount = 0;
};
COMPONENT(SoundPage);

}  // namespace
