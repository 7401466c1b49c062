/*
 * Gives a story its sounds, its music, its announcements of quests and a question about the
 * player's wrestlers. AddTags enters these by name in the screen's dictionary, each with the
 * private method that does it. PlayMusic goes through StopMusic, so both silence the game's own
 * music, and they share the hold on its volume in loweredMusic.
 */
#include "core/events/GlobalEvent.h"
#include "engine/sound/AudioSource.h"
#include "engine/templates/Fields.h"
#include "profile/inventory/GRResourceData.h"
#include "resources/audio/QelMusicController.h"
#include "resources/audio/SoundEffect.h"
#include "story/narrative/StoryTagDictionary.h"

namespace {

/// The sounds and the music of a story's scene, and what it announces. Its music plays in place of the game's, which
/// comes back when the scene is over.
class StoryEffects : public Component, public IStoryTags {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, music);
    }

    void AddTags(StoryTagDictionary& tags) override {
        tags.Add("PlaySFX(sound)", "A sound of assets/sounds, such as fight/bell", this, &StoryEffects::PlaySFX);
        tags.Add("PlaySFXWait(sound)", "The same, and the words wait until it is over", this,
                 &StoryEffects::PlaySFXWait);
        tags.Add("PlayMusic(sound)", "Music, such as BGM/Music_01", this, &StoryEffects::PlayMusic);
        tags.Add("StopMusic", "Silence until the scene ends or other music begins", this, &StoryEffects::StopMusic);
        tags.Add("ShowQuest", "Announces the latest quest", this, &StoryEffects::ShowQuest);
        tags.Add("ShowQuestById(quest)", "Announces that quest", this, &StoryEffects::ShowQuestById);
        tags.AddFunction("HasFriend(name)", "The player has that wrestler", this, &StoryEffects::HasFriend);
    }

private:
    void PlaySFX(std::string sound) { PlaySoundEffect(AudioClip::Load(sound)); }

    // As a routine it gives the dictionary a handle that the story can wait for, while the void
    // methods give an empty one. An empty clip waits 0 seconds.
    Routine PlaySFXWait(std::string sound) {
        const AudioClip clip = AudioClip::Load(sound);
        PlaySoundEffect(clip);
        co_await Seconds(clip ? clip.GetLength() : 0);
    }

    void PlayMusic(std::string sound) {
        const AudioClip clip = AudioClip::Load(sound);
        // Leaving before StopMusic keeps the present music playing when the new clip is empty.
        if (!clip) return;
        StopMusic();
        music->SetClip(clip);
        music->Play();
    }

    void StopMusic() {
        music->Stop();
        const Ref<QelMusicController> gameMusic = QelMusicController::Instance();
        // Only the first call takes a hold. Nothing here gives it up, so the game's music stays
        // lowered between two pieces of the story's.
        if (gameMusic && !loweredMusic) loweredMusic = gameMusic->LowerMusicVolume();
    }

    bool HasFriend(std::string name) const { return GRResourceData::Current().GetWrestlerBySSGroupID(name) != nullptr; }

    void ShowQuest() { GlobalEvent::Invoke("QUEST_SHOW"); }
    void ShowQuestById(std::string quest) { GlobalEvent::Invoke("QUEST_SHOW", quest); }

    Ref<AudioSource> music;
    Hold loweredMusic;
};

}  // namespace

COMPONENT(StoryEffects);
