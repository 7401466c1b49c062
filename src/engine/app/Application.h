#pragma once

#include "engine/app/CommandLine.h"
#include "engine/base/Hold.h"
#include "engine/base/Math.h"
#include "engine/graphics/Bitmap.h"

#include <chrono>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>

class GlContext;
class LinkSocket;
class SidePicture;
class Speakers;
union SDL_Event;

/// A whole program around a world: its options, its window and its main loop. Headless it runs fixed steps as fast
/// as it can and draws only for pictures.
class Application {
public:
    struct Settings {
        std::string title;
        /// The SVG asset that fills a wide window on both sides.
        std::string sidePicture;
    };

    explicit Application(Settings settings);
    ~Application();

    /// The player's folder unless --profile names another. An option can change it.
    std::string defaultProfile = "default";

    /// For options of the program's own; add them before `Run`.
    CommandLine& GetCommandLine() { return commandLine; }
    /// Adds the option --link. `open` hears the link before the first frame. While the program runs already for this
    /// player, that one hears it, and this one ends.
    void AddLinkOption(std::string help, std::function<void(const std::string& link)> open);
    /// Calls `start` once the world exists, then runs it to the end. The result is the program's exit code.
    int Run(int argc, const char* const* argv, const std::function<void()>& start);

    bool IsHeadless() const { return options.headless; }
    /// A headless or scripted run that names no profile.
    bool IsTrialRun() const { return options.profile.empty() && (options.headless || !options.script.empty()); }

    /// Ends the program after this frame.
    static void Quit();
    /// Also tells the player that files of the program are damaged.
    static void FailForDamagedFiles();
    /// A window shows at most so many frames a second.
    static void SetTargetFrameRate(int framesPerSecond);

    /// Handles the window's events and runs one frame.
    void RunFrame();
    /// The whole window as it looks now.
    Bitmap TakePicture();
    /// `count` pictures side by side, starting with the present one and running `step` frames between them.
    Bitmap TakeStrip(int count, int step);

private:
    struct Options {
        bool help = false;
        bool headless = false;
        bool software = false;
        Int2 size{0};
        std::string profile;
        /// 0 while it was not given.
        int frames = 0;
        std::string script;
        std::string picture;
        std::string sound;
        std::string link;
        int strip = 1;
        int stripStep = 3;
    };

    void DeclareOptions();
    void RunWorld(const std::function<void()>& start);
    std::filesystem::path GetUserFolder() const;
    /// Nothing if the program runs already for this player, and has taken the link.
    std::optional<Hold> OpenUserFolder() const;
    void OpenSpeakers();
    void TellOfFailure(const char* reason);
    void RunFrames();
    void RunWindowFrame();
    void PlayScript();
    void HandleEvents();
    bool TakeEvent(SDL_Event& event);
    void TakeLink();
    void SetPaused(bool shouldPause);
    std::chrono::microseconds GetShortestFrame() const;
    double WaitForNextFrame();
    void MeasureWindow();
    void Draw();

    Settings settings;
    Options options;
    CommandLine commandLine;
    std::unique_ptr<GlContext> window;
    std::unique_ptr<SidePicture> sides;
    std::unique_ptr<Speakers> speakers;
    std::function<void(const std::string& link)> openLink;
    /// None in a program that takes no links.
    std::unique_ptr<LinkSocket> links;
    bool isPaused = false;
    std::chrono::steady_clock::time_point lastFrameStart;
    std::chrono::steady_clock::time_point lastEventTime;
};
