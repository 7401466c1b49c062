/*
 * Runs whole applications without a window and judges them by their exit code and by what they
 * write to the error stream. Each run happens in the child process of a death test, which can
 * report nothing else to its parent. That is why the helpers log their findings as one line, which
 * the parent then matches.
 */
#include "engine/app/Application.h"

#include <gmock/gmock.h>

#include <cstdlib>
#include <thread>

#include "engine/app/LinkSocket.h"
#include "engine/base/Log.h"
#include "engine/files/Assets.h"
#include "engine/files/ReadFile.h"
#include "engine/files/TemporaryFolder.h"
#include "engine/rendering/Camera.h"
#include "engine/scene/World.h"
#include "engine/storage/UserFolder.h"

namespace {

/// Turns the screen redder with every frame.
struct Reddener : Component {
    // The red of a pixel read back is thus the number of its frame, up to 255.
    void OnFrame() override { GetComponent<Camera>()->background = {World::GetClock().GetFrame() / 255.0f, 0, 0}; }
};

struct Quitter : Component {
    void OnFrame() override { Application::Quit(); }
    void OnProgramQuitting() override { Log::Info("Quitting in frame {}", World::GetClock().GetFrame()); }
};

int RunHeadless(std::vector<const char*> arguments, const std::function<void()>& start) {
    // Sends the log to the error stream, which the death tests match.
    Log::Redirect(nullptr);
    // The program's name has to come first, as in the arguments of main.
    arguments.insert(arguments.begin(), {"program", "--headless"});
    return Application({"Test", "art/side-curtain.svg"}).Run(arguments.size(), arguments.data(), start);
}

/// An application needs a process of its own, for its window.
struct ApplicationDeathTest : testing::Test {
    // This style starts the test program anew for the child instead of only forking it, so the
    // child inherits no threads or state of other tests.
    ApplicationDeathTest() { GTEST_FLAG_SET(death_test_style, "threadsafe"); }
};

void ReportStrip() {
    const TemporaryFolder folder;
    const std::string file = folder.GetPath() / "strip.png";
    // Two pictures, each 200 wide and five frames apart, make a strip of 400 that shows frames 10
    // and 15.
    RunHeadless({"--size", "200x100", "--frames", "10", "--strip", "2", "--strip-step", "5", "--picture", file.c_str()},
                [] {
                    const Ref<SceneObject> object = SceneObject::Create("Camera");
                    object->AddComponent<Camera>();
                    object->AddComponent<Reddener>();
                });
    const Bitmap strip = Bitmap::FromPng(ReadWholeFile(file).value());
    // Pixels 100 and 300 are the middles of the two pictures. At 20 and 180 the background would
    // have a red of only 10, so more than 128 comes from the side pictures.
    Log::Info("width {}, frames {} and {}, curtains {}", strip.GetSize().x, strip.At({100, 50}).r,
              strip.At({300, 50}).r, strip.At({20, 50}).r > 128 && strip.At({180, 50}).r > 128);
}

TEST_F(ApplicationDeathTest, WritesAStripOfFramesBetweenTheSidePictures) {
    // The temporary folder is removed when the function returns; exiting inside it would skip
    // that, as exit does not unwind the stack.
    EXPECT_EXIT((ReportStrip(), std::exit(0)), testing::ExitedWithCode(0),
                "width 400, frames 10 and 15, curtains true");
}

TEST_F(ApplicationDeathTest, ItsExitCodeTellsHowTheRunWent) {
    const auto quit = [] { SceneObject::Create("Quitter")->AddComponent<Quitter>(); };
    // Adds nothing that quits, so the logged error has to end the run by itself.
    const auto fail = [] { Log::Error("Broken"); };
    EXPECT_EXIT(std::exit(RunHeadless({}, quit)), testing::ExitedWithCode(0), "Quitting in frame 1\n");
    EXPECT_EXIT(std::exit(RunHeadless({}, fail)), testing::ExitedWithCode(1), "Broken");
    EXPECT_EXIT(std::exit(RunHeadless({"--picture", "/no/folder.png"}, quit)), testing::ExitedWithCode(1),
                "Cannot write");
    EXPECT_EXIT(std::exit(RunHeadless({"--size", "640"}, quit)), testing::ExitedWithCode(2), "not a size");
    const auto runWithoutFonts = [&] {
        // The damage lasts as long as this is held, which covers the whole run.
        const Hold damage = Assets::Damage("text/fonts.json", "");
        return RunHeadless({}, quit);
    };
    EXPECT_EXIT(std::exit(runWithoutFonts()), testing::ExitedWithCode(1), "files of Test are damaged");
}

/// The other program has opened the player's folder, and listens for links a moment later.
void StartBesideOneThatHasJustBegun() {
    const TemporaryFolder home;
    // Comes before the path is asked for, so that the profile lies in the temporary folder. The
    // setting stays within the child process.
    setenv("XDG_DATA_HOME", home.GetPath().c_str(), 1);
    const std::filesystem::path folder = UserFolder::GetPathOfProfile("anna");
    // Keeps the profile taken while nobody listens for links yet, so the second program cannot
    // open it and must try again to hand over its link.
    const Hold running = UserFolder::Open(folder);
    std::unique_ptr<LinkSocket> socket;
    std::thread other([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
        socket = std::make_unique<LinkSocket>(folder);
    });
    Application application({"Test", ""});
    application.AddLinkOption("", [](const std::string&) {});
    Log::Redirect(nullptr);
    const char* arguments[] = {"program", "--headless", "--profile", "anna", "--link", "a-shop"};
    // The start function must not run: its error would show in the output and in the exit code.
    const int code = application.Run(std::size(arguments), arguments, [] { Log::Error("There are two now"); });
    // The thread makes the socket, so it may be read only after the thread has ended.
    other.join();
    Log::Info("code {}, heard {}", code, socket->Receive().value_or("nothing"));
}

TEST_F(ApplicationDeathTest, ASecondClickOnALinkReachesTheFirstOnesProgram) {
    EXPECT_EXIT((StartBesideOneThatHasJustBegun(), std::exit(0)), testing::ExitedWithCode(0), "code 0, heard a-shop");
}

}  // namespace
