#include "resources/audio/QelSoundPlayer.h"

#include "SoundTest.h"
#include "core/util/QelRandom.h"
#include "engine/storage/Preferences.h"
#include "engine/templates/Templates.h"
#include "resources/audio/QelAudioManager.h"
#include "resources/audio/QelAudioSource.h"

namespace {

class QelSoundPlayerTest : public SoundTest {
protected:
    const AudioClip a = MakeClip("a");
    const AudioClip b = MakeClip("b");
    const Ref<QelSoundPlayer> player = Build(R"({"class": "QelSoundPlayer", "genericSoundList": ["a", "a"],
        "enableSoundArrayList": true, "soundArrayList": [{"sounds": []}, {"sounds": ["b"]}], "expLoopSound": "b",
        "sfxPitchGroupList": [{}]})")
                                           ->GetComponent<QelSoundPlayer>();
};

TEST_F(QelSoundPlayerTest, AClipStartsOnceAFrameAndTwentyPlayAtMost) {
    for (size_t frame = 1; frame <= 25; ++frame) {
        player->PlayOneShot(a);
        player->PlayOneShot(a);
        player->Play(a);
        EXPECT_EQ(GetPlaying().size(), std::min<size_t>(frame, 20));
        RunFrames();
    }
    ASSERT_TRUE(RunUntil([] { return GetPlaying().size() == 19; }));
    player->PlayOneShot(b);
    EXPECT_EQ(GetPlaying().back(), "b");
    EXPECT_EQ(player->GetObject().GetComponents<AudioSource>().size(), 20u);
}

TEST_F(QelSoundPlayerTest, ReusesTheLeastRecentlyUsedSourceWithoutItsPast) {
    const Ref<AudioSource> first = player->PlaySound(a, {.loop = true, .pitch = 2});
    const Ref<AudioSource> second = player->PlaySound(b, {});
    player->StopSound(a);
    player->StopSound(b);
    EXPECT_EQ(GetPlaying(), Names{});

    player->PlayOneShot(b);
    player->StopSound(a);
    EXPECT_TRUE(first->IsPlaying());
    EXPECT_EQ(GetNewestVoice().pitch, 1);
    RunSeconds(1.1);
    EXPECT_EQ(player->PlaySound(a, {}), second);
}

TEST_F(QelSoundPlayerTest, AFullPoolDropsItsOldestSourceButLoopsLast) {
    const auto play = [&](bool loop) { return player->PlaySound(SceneObject::Create("Thing"), a, {.loop = loop}); };
    const Ref<AudioSource> oldLoop = play(true);
    const Ref<AudioSource> plain = play(false);
    for (size_t i = 2; i < AudioSourcePool::maxTrackedAudioSources; ++i) play(true);
    EXPECT_TRUE(plain);

    play(true);
    EXPECT_FALSE(plain);
    EXPECT_TRUE(oldLoop);
    EXPECT_TRUE(play(false));
    EXPECT_FALSE(oldLoop);
}

TEST_F(QelSoundPlayerTest, LeavesASourceAloneThatAlreadyPlaysTheClip) {
    const Ref<AudioSource> source = player->PlaySound(a, {});
    RunFrames(6);
    QelSoundPlayer::PlaySound(source, a, {.dontPlayIfAlreadyPlaying = true});
    EXPECT_GT(source->GetTime(), 0);
    QelSoundPlayer::PlaySound(source, a, {});
    EXPECT_EQ(source->GetTime(), 0);
}

TEST_F(QelSoundPlayerTest, ALoopPlaysUntilItIsStopped) {
    player->PlayExpBarSound(true);
    player->PlayExpBarSound(true);
    RunSeconds(2.5);
    EXPECT_EQ(GetPlaying(), (Names{"b", "b"}));
    player->PlayExpBarSound(false);
    EXPECT_EQ(GetPlaying(), Names{});
}

TEST_F(QelSoundPlayerTest, FindsSoundsByIndexOrPlaysNothing) {
    player->PackageSoundInit("baker", {a, {}});
    player->PackageSoundInit("baker", {b});
    player->AbilityPackageSoundInit(PlayerType::Opponent, 2, {a, b});
    const std::pair<std::function<void()>, Names> cases[] = {
        {[&] { player->PlayIndexedGenericSound(0); }, {"a"}},
        {[&] { player->PlayIndexedGenericSound(1); }, {"b"}},
        {[&] { player->PlayIndexedGenericSound(2); }, {}},
        {[&] { player->PlayIndexedGenericSound(-1); }, {}},
        {[&] { player->PlayPackageSound("baker", 0); }, {"a"}},
        {[&] { player->PlayPackageSound("baker", 1); }, {}},
        {[&] { player->PlayPackageSound("baker", 2); }, {}},
        {[&] { player->PlayPackageSound("nobody", 0); }, {}},
        {[&] { player->PlayAbilitySoundFromPackage(PlayerType::Opponent, 2, 1); }, {"b"}},
        {[&] { player->PlayAbilitySoundFromPackage(PlayerType::User, 2, 1); }, {}},
        {[&] { player->PlayRandomImpactSound(); }, {}},
    };
    for (const auto& each : cases) {
        each.first();
        EXPECT_EQ(GetPlaying(), each.second) << "case " << &each - cases;
        RunSeconds(1.1);
    }
}

TEST_F(QelSoundPlayerTest, APitchGroupClimbsAndStartsAgain) {
    for (int step = 0; step < 21; ++step) EXPECT_NEAR(player->GetSFXPitch(0), 1 + 0.1 * step, 0.001);
    EXPECT_EQ(player->GetSFXPitch(0), 1);
    EXPECT_EQ(player->GetSFXPitch(1), 1);

    Build(R"({"components": [{"class": "AudioSource", "clip": "a", "playOnEnable": true}, "SFXPitch"]})");
    EXPECT_FLOAT_EQ(GetNewestVoice().pitch, 1.1f);
}

TEST_F(QelSoundPlayerTest, TheGamesPlayerStartsWithTheSavedVolume) {
    Destroy(Ref(player->GetObject()));
    Preferences::SetFloat("SFX_Volume", 0.25);
    Instantiate<QelSoundPlayer>("audio/Sound")->PlayErrorSound();
    EXPECT_EQ(GetPlaying(), Names{"ui/refusal"});
    EXPECT_NEAR(AudioMixer::Get().GetGain(GetNewestVoice().group), 0.25, 0.001);
}

TEST_F(QelSoundPlayerTest, ATemplatesSoundPlaysOnceWhenItAppearsAndEndsWithIt) {
    const Ref<SceneObject> effect =
        Build(R"({"class": "QelAudioSource", "clip": "a", "minPitch": 1.5, "maxPitch": 1.5, "active": false})");
    EXPECT_EQ(GetPlaying(), Names{});
    effect->SetActive(true);
    ASSERT_EQ(GetPlaying(), Names{"a"});
    EXPECT_EQ(GetNewestVoice().pitch, 1.5);
    effect->SetActive(false);
    effect->SetActive(true);
    EXPECT_EQ(GetPlaying(), Names{});
}

TEST_F(QelSoundPlayerTest, AlternativesAreAsLikelyAsTheMainClip) {
    QelRandom::SetSeed(1);
    const Ref<SceneObject> effect =
        Build(R"({"class": "QelAudioSource", "clip": "a", "additionalClips": ["b"], "oneShot": true})");
    for (int i = 1; i < 200; ++i) effect->GetComponent<QelAudioSource>()->Play();
    EXPECT_EQ(GetPlaying().size(), 200u);
    EXPECT_NEAR(std::ranges::count(GetPlaying(), "b"), 100, 20);
}

TEST_F(QelSoundPlayerTest, TheManagerFadesOneWayAtATimeAndThenPlaysWhatFollows) {
    const Ref<QelAudioManager> manager = QelAudioManager::Instance();
    const Ref<AudioSource> source = manager->PlayGUISound(a, {.loop = true});
    manager->FadeOut(source, 2);
    RunFrames(60);
    EXPECT_NEAR(source->GetVolume(), 0.5, 0.02);
    manager->FadeIn(source, 2);
    RunFrames(65);
    EXPECT_EQ(source->GetVolume(), 1);

    manager->FadeOutAndPlay({.audioSourceToFade = source,
                             .fadeTime = 0.5,
                             .audioSourceToPlay = source,
                             .audioClip = b,
                             .musicVolume = 0.75});
    RunFrames(28);
    EXPECT_EQ(GetPlaying(), Names{"a"});
    RunFrames(6);
    EXPECT_EQ(GetPlaying(), Names{"b"});
    EXPECT_EQ(source->GetVolume(), 0.75);
}

}  // namespace
