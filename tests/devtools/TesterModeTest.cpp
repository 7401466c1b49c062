#include "devtools/menu/TesterMode.h"

#include "core/platform/Platform.h"
#include "engine/files/AtomicFile.h"
#include "engine/input/Input.h"
#include "engine/storage/UserFolder.h"
#include "support/PlayTest.h"

namespace {

class TesterModeTest : public PlayTest {
protected:
    TesterModeTest() { TesterMode::Instance(); }
    ~TesterModeTest() override { Platform::iapIgnoreMode = false; }

    static void Touch(int fingers) {
        for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended}) {
            for (int finger = 0; finger < fingers; ++finger)
                GetInput().ReportTouch(finger, phase, Vec2(100 + 60 * finger, 300));
            RunFrames(2);
        }
    }
    static void MakeGesture() {
        for (int touch = 0; touch < 3; ++touch) Touch(5);
    }
    void Enter(std::string_view word) {
        MakeGesture();
        Play(fmt::format("type \"{}\" \n tap text:Click", word));
    }
};

TEST_F(TesterModeTest, OnlyThreeQuickTouchesOfFiveFingersAskForTheWord) {
    for (const int fingers : {4, 6}) {
        for (int touch = 0; touch < 3; ++touch) Touch(fingers);
        RunSeconds(1);
    }
    for (int touch = 0; touch < 3; ++touch) {
        Touch(5);
        RunSeconds(0.25);
    }
    Play("expect gone text:Click");
    RunSeconds(1);
    MakeGesture();
    Play("expect exists text:Click");
}

TEST_F(TesterModeTest, TheAccessWordsSwitchItAndItLasts) {
    Enter("torvik ");
    EXPECT_FALSE(Platform::iapIgnoreMode);
    Enter("Torvik");
    EXPECT_TRUE(Platform::iapIgnoreMode);
    Play("wait exists text:*");

    Platform::iapIgnoreMode = false;
    Destroy(TesterMode::Instance()->GetObject());
    RunFrames();
    TesterMode::Instance();
    EXPECT_TRUE(Platform::iapIgnoreMode);
    Enter("MULDRAN");
    EXPECT_FALSE(Platform::iapIgnoreMode);
    Play("wait gone text:*");
}

TEST_F(TesterModeTest, WithoutAccessWordsNothingSwitchesIt) {
    for (const char* words : {"{}", R"({"on": "", "off": ""})", "damaged"}) {
        ASSERT_TRUE(WriteFileAtomically(UserFolder::Locate("tester_words.json"), words));
        for (const char* word : {"", "torvik"}) Enter(word);
        EXPECT_FALSE(Platform::iapIgnoreMode) << words;
    }
}

}  // namespace
