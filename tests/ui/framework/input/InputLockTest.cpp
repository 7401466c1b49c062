/*
 * Checks who gets input while locks are held: the whole screen, single buttons, or the back key.
 * Hold and Bypass work through their lifetimes, so the scopes in these tests decide when a lock
 * begins and ends.
 */
#include "ui/framework/input/InputLock.h"

#include "engine/input/HitTest.h"
#include "engine/input/Input.h"
#include "engine/templates/Templates.h"
#include "support/SceneTest.h"
#include "ui/framework/input/BackButtonManager.h"
#include "ui/framework/input/QelTouchInputModule.h"

using testing::ElementsAre;

namespace {

using InputLockTest = SceneTest;

TEST_F(InputLockTest, HoldsFromBeforeAForcedUnlockOpenNoLaterLock) {
    // The optional lets this hold end in the middle of the test. Its lock is already gone by then,
    // so its end must not release the lock that "later" took after the forced unlock.
    std::optional<InputLock::Hold> old(std::in_place);
    EXPECT_EQ(InputLock::ForceUnlock(), 1);
    const InputLock::Hold later;
    old.reset();
    EXPECT_TRUE(QelTouchInputModule::IsInputBlocked());
    const InputLock::Bypass bypass;
    EXPECT_FALSE(QelTouchInputModule::IsInputBlocked());
}

TEST_F(InputLockTest, ButtonLockLeavesOnlyItsExceptionsToHit) {
    const auto canvas = Build(R"({"canvas": 0, "children": [
        {"name": "target", "button": "A", "at": [0, 100]}, {"name": "other", "button": "B"}]})");
    RunFrames();
    // Asks for the front hit at the object's own origin, so a lock shows up here as a missing hit.
    const auto isHit = [&](const char* name) {
        return static_cast<bool>(FindFrontHit(*LocalToScreenPoint(*canvas->FindByName(name), Vec3(0))));
    };
    InputLock::LockButtonInput({canvas->FindByName("target")});
    EXPECT_TRUE(isHit("target"));
    EXPECT_FALSE(isHit("other"));
    InputLock::StopButtonLock();
    EXPECT_TRUE(isHit("other"));
}

TEST_F(InputLockTest, BackKeyRunsTheLatestLivingActionUnlessInputIsLocked) {
    Instantiate("ui/services");
    std::vector<std::string> heard;
    const auto listen = [&](std::string name) {
        const auto listener = SceneObject::Create(name);
        BackButtonManager::Instance()->AddBackCall({listener.Get(), [&heard, name] { heard.push_back(name); }});
        return listener;
    };
    const auto press = [] {
        GetInput().ReportKeyDown(Key::Back);
        GetInput().ReportKeyUp(Key::Back);
        RunFrames(2);
    };
    BackButtonManager::Instance()->nothingToGoBackFrom.Connect(&World::GetRoot(), [&] { heard.push_back("quit"); });
    const auto first = listen("first"), second = listen("second");
    {
        // The first press is swallowed by the lock. The second gets through the bypass and reaches
        // "second", the latest listener.
        const InputLock::Hold lock;
        press();
        const InputLock::Bypass modalPopup;
        press();
    }
    // The first round runs and destroys "second", the next does the same with "first". The
    // repeated entry only adds a third press, which finds no living listener and is heard as
    // "quit".
    for (const auto listener : {second, first, first}) {
        press();
        Destroy(listener);
    }
    EXPECT_THAT(heard, ElementsAre("second", "second", "first", "quit"));
}

}  // namespace
