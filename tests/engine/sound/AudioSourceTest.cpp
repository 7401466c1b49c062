/*
 * Plays generated tones through AudioSource and the mixer and measures the result by the position
 * in the clip, the number of voices or the level of a recording. The fixture writes a tone as a
 * WAV file into the user folder and loads it as a clip; Listen records the mixer to a file and
 * reads the peaks back. RunFrames moves the voices' time on, and several tests compare two
 * recordings as a ratio, which keeps them independent of the absolute level.
 */
#include "engine/sound/AudioSource.h"

#include "engine/files/Assets.h"
#include "engine/files/AtomicFile.h"
#include "engine/scene/Transform.h"
#include "engine/sound/Speakers.h"
#include "engine/storage/UserFolder.h"
#include "support/LogCapture.h"
#include "support/SceneTest.h"

namespace {

class AudioSourceTest : public SceneTest {
protected:
    // Must be declared before the tone: members are initialised in order, and loading the tone
    // finds its file through this root.
    Hold ownAssets = Assets::AddRoot(UserFolder::GetPath());

    /// A recording of one second at half the full level.
    static AudioClip MakeTone(float hertz) {
        constexpr int rate = 44100;
        std::vector<int16_t> values(rate);
        for (int i = 0; i < rate; ++i)
            values[i] = int16_t(INT16_MAX / 2 * std::sin(glm::radians(360.0) * hertz * i / rate));
        const std::string name = fmt::format("tone{}", hertz);
        std::filesystem::create_directories(UserFolder::Locate("sounds"));
        SoundFile::Create(UserFolder::Locate("sounds/" + name + ".wav"), rate, 1).Write(values);
        return AudioClip::Load(name);
    }

    /// The loudest left and right sample, as shares of the full level, once changes have had time to settle.
    static Vec2 Listen() {
        const std::filesystem::path file = UserFolder::Locate("heard.wav");
        const std::unique_ptr<Speakers> speakers = Speakers::OpenRecording(file);
        speakers->Play(AudioMixer::Get(), 0.2f);
        const std::vector<int16_t> values = SoundFile::Open(file).Read().values;
        Vec2 peak(0);
        // The first half is skipped as the time for settling. Left and right alternate, and the
        // parity of the index tells them apart wherever the half begins.
        for (size_t i = values.size() / 2; i < values.size(); ++i) {
            peak[i % 2] = std::max(peak[i % 2], std::abs(values[i]) / float(INT16_MAX));
        }
        return peak;
    }

    const AudioClip tone = MakeTone(440);
    const Ref<AudioSource> source = SceneObject::Create("Source")->AddComponent<AudioSource>();
};

TEST_F(AudioSourceTest, LastsTheClipsLengthOverItsPitchEvenWhileTheGameIsPaused) {
    const Hold paused = World::GetClock().HoldTimeScale(0);
    source->SetClip(tone);
    source->Play();
    source->SetPitch(2);
    // 27 frames of 1/60 second are 0.45 seconds, or 0.9 of the clip at pitch 2. Four more reach
    // 1.03, past its end.
    RunFrames(27);
    EXPECT_NEAR(source->GetTime(), 0.9, 0.001);
    RunFrames(4);
    EXPECT_FALSE(source->IsPlaying());
    EXPECT_TRUE(AudioMixer::Get().GetVoices().empty());
}

TEST_F(AudioSourceTest, OnlyTheClipLoopsAndEverythingEndsWithTheObject) {
    source->SetClip(tone);
    source->SetLooping(true);
    source->Play();
    source->PlayOneShot(MakeTone(880));
    EXPECT_EQ(AudioMixer::Get().GetVoices().size(), 2u);
    // 75 frames are 1.25 seconds: the one-shot of one second is over, and the loop is 0.25 into
    // its second round.
    RunFrames(75);
    EXPECT_EQ(AudioMixer::Get().GetVoices().size(), 1u);
    EXPECT_NEAR(source->GetTime(), 0.25, 0.001);

    source->PlayOneShot(tone);
    Destroy(Ref(source->GetObject()));
    RunFrames();
    EXPECT_TRUE(AudioMixer::Get().GetVoices().empty());
}

TEST_F(AudioSourceTest, IsHeardThroughItsGroupAndTheMaster) {
    AudioMixer& mixer = AudioMixer::Get();
    source->PlayOneShot(tone);
    const float full = Listen().x;
    EXPECT_GT(full, 0.25);

    mixer.SetParameter("musicVol", -144);
    mixer.SetParameter("sfxVol", -14);
    mixer.SetParameter("masterVol", -6);
    source->SetVolume(0.5);
    // -14 and -6 decibels add up to -20, a factor of 0.1, and the volume halves it to 0.05. The
    // silenced music group has no part in it yet.
    EXPECT_NEAR(Listen().x / full, 0.05, 0.002);
    source->SetGroup(MixerGroup::Music);
    EXPECT_LT(Listen().x, 0.001);
    EXPECT_FALSE(mixer.SetParameter("voiceVol", 0));
}

TEST_F(AudioSourceTest, AClipIsTurnedDownWhileItAlreadyPlaysElsewhere) {
    source->PlayOneShot(tone);
    const float alone = Listen().x;
    SceneObject::Create("Second")->AddComponent<AudioSource>()->PlayOneShot(tone);
    // Silencing the first voice leaves the second alone to be measured, which is lower by the
    // square root of one half.
    source->SetVolume(0);
    EXPECT_NEAR(Listen().x / alone, 0.707, 0.01);
}

TEST_F(AudioSourceTest, TheLowPassTakesOnlyTheTreble) {
    AudioMixer::Get().SetParameter("sfxLowPass", 1500);
    source->PlayOneShot(MakeTone(8000));
    EXPECT_LT(Listen().x, 0.03);
    source->PlayOneShot(tone);
    EXPECT_GT(Listen().x, 0.2);
}

TEST_F(AudioSourceTest, APositionalSourceIsHeardFromItsSide) {
    SceneObject::Create("Ears")->AddComponent<AudioListener>();
    const Ref<SceneObject> object =
        Build(R"({"class": "AudioSource", "clip": "tone440", "positional": true, "playOnEnable": true})");
    object->GetTransform().SetPosition({5, 0, -1});
    RunFrames();
    const Vec2 heard = Listen();
    EXPECT_GT(heard.y, heard.x * 3);
}

TEST_F(AudioSourceTest, ASoundThatBeganLateIsHeardToItsEndUnlessItIsStopped) {
    const std::filesystem::path file = UserFolder::Locate("heard.wav");
    const auto isHeardAfterASecond = [&](bool isStopped) {
        const std::unique_ptr<Speakers> speakers = Speakers::OpenRecording(file);
        const std::shared_ptr<Voice> voice = AudioMixer::Get().Play({.clip = tone, .time = 0.15f});
        // The voice starts at 0.15, which leaves it 0.85 seconds or 51 frames. The recording lasts
        // 58 frames, about 0.97 seconds, and must still sound at its very end unless the voice was
        // stopped at frame 40.
        for (int frame = 0; frame < 58; ++frame) {
            speakers->Play(AudioMixer::Get(), frameTime);
            if (isStopped && frame == 40) voice->playing = false;
            RunFrames();
        }
        const std::vector<int16_t> values = SoundFile::Open(file).Read().values;
        return *std::max_element(values.end() - 1000, values.end()) > INT16_MAX / 8;
    };
    EXPECT_TRUE(isHeardAfterASecond(false));
    EXPECT_FALSE(isHeardAfterASecond(true));
}

TEST_F(AudioSourceTest, AMissingOrBrokenClipPlaysNothing) {
    ASSERT_TRUE(WriteFileAtomically(UserFolder::Locate("sounds/broken.ogg"), "no sound"));
    const LogCapture log;
    source->PlayOneShot(AudioClip::Load("missing"));
    source->PlayOneShot(AudioClip::Load("broken"));
    EXPECT_FALSE(source->IsPlaying());
    // The missing file gives no error; only the unreadable one does.
    EXPECT_THAT(log.errors, testing::ElementsAre(testing::HasSubstr("broken")));
}

}  // namespace
