#include "resources/audio/QelMusicController.h"

#include "SoundTest.h"
#include "engine/storage/Preferences.h"
#include "engine/templates/Templates.h"
#include "support/LogCapture.h"

namespace {

struct StartUpBand : Component, IStartUpMusic {
    bool IsMusicPlaying() const override { return playing; }
    void StopMusic() override { playing = false; }
    bool playing = true;
};

class QelMusicControllerTest : public SoundTest {
protected:
    QelMusicControllerTest() {
        for (const char* track : {"BGM/a", "BGM/b", "BGM/c"}) MakeClip(track);
    }

    static Ref<QelMusicController> Place(std::string_view fields = R"("playPlaceHolderMusic": false)") {
        constexpr std::string_view lists = R"([{"list": ["a", "b", "c"]}, {"list": ["c"]}, {"list": ["x", "y"]}, {}])";
        Build(fmt::format(R"({{"class": "QelMusicController", "playLists": {}, {}}})", lists, fields));
        return QelMusicController::Instance();
    }

    /// The last letters of the tracks that begin in so much time.
    static std::string Listen(double seconds) {
        std::string tracks;
        for (int frame = 0; frame < seconds / frameTime; ++frame) {
            RunFrames();
            if (!GetPlaying().empty() && GetNewestVoice().time == 0) tracks += GetPlaying().back().back();
        }
        return tracks;
    }

    static float GetLevel() { return *AudioMixer::Get().GetParameter("musicVol"); }
};

TEST_F(QelMusicControllerTest, TheVolumeIsSavedAndAppliedInDecibels) {
    for (const auto& [level, decibels] : {std::pair(0.f, -144.f), {1, 0}, {0.1, -20}, {0.5, -6.0206}}) {
        QelMusicController::SetMusicVolume(level);
        EXPECT_NEAR(GetLevel(), decibels, 0.001);
        EXPECT_EQ(Preferences::GetFloat("Music_Volume"), level);
    }
    Preferences::SetInt("Music_Disabled", 1);
    QelMusicController::SetMusicVolume(0.1);
    EXPECT_EQ(GetLevel(), -144);
    Place();
    EXPECT_NEAR(GetLevel(), -20, 0.001);
}

TEST_F(QelMusicControllerTest, AListRotatesWithoutPlayingATrackTwiceInARow) {
    Place()->StartPlayListMusic(0, true);
    const std::string tracks = Listen(20);
    EXPECT_TRUE(tracks.starts_with("abc")) << tracks;
    EXPECT_GE(tracks.size(), 18u);
    EXPECT_EQ(std::ranges::adjacent_find(tracks), tracks.end()) << tracks;
}

TEST_F(QelMusicControllerTest, WithoutRotationTheFirstTrackRepeats) {
    const Ref<QelMusicController> music = Place();
    music->StartPlayListMusic(0, false);
    EXPECT_EQ(Listen(0.5), "a");
    for (const int currentEmptyOrUnknown : {0, 3, 4}) music->StartPlayListMusic(currentEmptyOrUnknown, true);
    EXPECT_EQ(Listen(3), "");
    EXPECT_EQ(GetPlaying(), Names{"BGM/a"});
}

TEST_F(QelMusicControllerTest, TheNewestRequestWins) {
    const Ref<QelMusicController> music = Place();
    music->LoadRecruitMusicClip({&*music, [](AudioClip) { ADD_FAILURE(); }});
    music->StartPlayListMusic(0, true);
    music->StartPlayListMusic(1, true);
    EXPECT_EQ(Listen(0.5), "c");

    music->PlayTestMusic();
    music->PlayMusic(AudioClip::Load("BGM/b"));
    RunFrames(5);
    EXPECT_EQ(GetPlaying(), Names{"BGM/b"});
}

TEST_F(QelMusicControllerTest, TheRecruitsMusicGoesToWhoeverAskedIfHeIsStillThere) {
    const Ref<QelMusicController> music = Place();
    for (const bool staysThere : {true, false}) {
        const Ref<SceneObject> asker = SceneObject::Create("Reveal");
        std::string heard;
        music->LoadRecruitMusicClip({&*asker, [&heard](AudioClip clip) { heard = clip.GetName(); }});
        if (!staysThere) Destroy(asker);
        RunFrames(5);
        EXPECT_EQ(heard, staysThere ? "BGM/Music_01" : "");
        EXPECT_EQ(GetPlaying(), Names{});
    }
}

TEST_F(QelMusicControllerTest, MissingTracksLeaveTheMusicAloneAndAreNotTriedForEver) {
    const Ref<QelMusicController> music = Place();
    music->StartPlayListMusic(0, true);
    RunFrames(3);
    const LogCapture log;
    music->StartPlayListMusic(2, true);
    RunFrames(3);
    EXPECT_EQ(GetPlaying(), Names{"BGM/a"});
    RunSeconds(3);
    EXPECT_LE(log.warnings.size(), 4u);
}

TEST_F(QelMusicControllerTest, TheGamesFanfarePlaysOnceAndSilenceFollows) {
    const Ref<QelMusicController> music = Instantiate<QelMusicController>("audio/Music");
    music->StartPlayListMusic(1, false);
    RunFrames(3);
    const Names battleMusic = GetPlaying();
    EXPECT_EQ(battleMusic.size(), 1u);
    music->PlayVictoryMusic(true);
    RunFrames(3);
    EXPECT_EQ(GetPlaying(), Names{"BGM/Victory_01"});
    RunSeconds(35);
    music->OnProgramResumed();
    EXPECT_EQ(GetPlaying(), Names{});

    music->StartPlayListMusic(0, true);
    RunFrames(3);
    EXPECT_THAT(GetPlaying(), testing::ElementsAre(testing::StartsWith("BGM/")));
}

TEST_F(QelMusicControllerTest, EachBattleHasOtherMusicThanTheOneBefore) {
    Names before;
    for (int battle = 0; battle < 5; ++battle) {
        const Ref<QelMusicController> music = Instantiate<QelMusicController>("audio/Music");
        music->StartPlayListMusic(1, false);
        RunFrames(3);
        EXPECT_NE(GetPlaying(), std::exchange(before, GetPlaying()));
        Destroy(Ref(music->GetObject()));
        RunFrames();
    }
}

TEST_F(QelMusicControllerTest, AnImmediateStopHoldsTheListUntilItIsStartedAgain) {
    const Ref<QelMusicController> music = Place();
    music->StartPlayListMusic(0, true);
    RunFrames(3);
    music->StopMusicImmediately();
    EXPECT_EQ(Listen(2), "");
    music->PlayMusicImmediately();
    EXPECT_EQ(GetPlaying(), Names{"BGM/a"});
    EXPECT_EQ(Listen(1.5), "b");
}

TEST_F(QelMusicControllerTest, FadesTakeASecondEvenWhileTheGameIsPaused) {
    const Ref<QelMusicController> music = Place();
    const Hold paused = World::GetClock().HoldTimeScale(0);
    QelMusicController::SetMusicVolume(0.1);
    music->StopMusic();
    RunFrames(30);
    EXPECT_NEAR(GetLevel(), -82, 1);
    music->RestartMusic();
    RunFrames(30);
    EXPECT_NEAR(GetLevel(), -51, 1);
    RunFrames(32);
    EXPECT_NEAR(GetLevel(), -20, 0.001);
}

TEST_F(QelMusicControllerTest, ThePlaceholderWaitsForTheStartUpMusicAndAListStopsThat) {
    const Ref<StartUpBand> band = SceneObject::Create("Band")->AddComponent<StartUpBand>();
    const Ref<QelMusicController> music = Place(R"("placeHolderMusicName": "b")");
    EXPECT_EQ(Listen(0.5), "");
    band->playing = false;
    EXPECT_EQ(Listen(0.5), "b");

    band->playing = true;
    music->StartPlayListMusic(1, true);
    EXPECT_EQ(Listen(0.5), "c");
    EXPECT_FALSE(band->playing);
}

}  // namespace
