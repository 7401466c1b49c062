#include "engine/app/Application.h"

#include "engine/app/Frame.h"
#include "engine/app/LinkSocket.h"
#include "engine/app/LowMemory.h"
#include "engine/app/SidePicture.h"
#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "engine/base/Workers.h"
#include "engine/canvas/Canvas.h"
#include "engine/files/Assets.h"
#include "engine/graphics/Display.h"
#include "engine/graphics/Gl.h"
#include "engine/graphics/GlContext.h"
#include "engine/graphics/RenderTexture.h"
#include "engine/input/SdlInput.h"
#include "engine/network/Browser.h"
#include "engine/rendering/ScenePainter.h"
#include "engine/robot/Robot.h"
#include "engine/scene/Lifecycle.h"
#include "engine/scene/World.h"
#include "engine/sound/Speakers.h"
#include "engine/storage/Preferences.h"
#include "engine/storage/UserFolder.h"
#include "engine/templates/Theme.h"

#include <SDL.h>

#include <thread>

#ifdef __GLIBC__
#include <malloc.h>
#endif

namespace {

constexpr double headlessFrameTime = 1.0 / 60;
constexpr int defaultHeadlessFrames = 60;
/// Keeps the loop from racing where the display does not pace it.
constexpr std::chrono::microseconds shortestFrame{8000};
/// Without a graphics card each frame is dear: 60 a second, and 30 once the player has looked on for a while.
constexpr std::chrono::microseconds shortestSoftwareFrame{16600};
constexpr std::chrono::seconds timeUntilIdle{20};
/// After a longer stall the game goes on where it was; only real time has passed.
constexpr double longestFrameTime = 0.25;
/// A minimised game looks this often for a link.
constexpr int millisecondsBetweenLinks = 250;
constexpr int stripColumns = 6;
constexpr int exitForWrongUse = 2;

/// After so long, a program that has opened the user's folder surely listens for links.
constexpr std::chrono::milliseconds timeUntilListening{500};

/// Without one of these, the player sees nothing, or cannot read it.
constexpr const char* vitalFiles[] = {"sorting-layers.json", "text/fonts.json", "theme/colors.json"};

bool isQuitting = false;
bool hasDamagedFiles = false;
std::chrono::microseconds targetFrame{0};

Int2 ParseSize(std::string_view text) {
    const size_t cross = text.find('x');
    if (cross == text.npos) Throw("\"{}\" is not a size like 640x1138", text);
    return {CommandLine::ParseCount(text.substr(0, cross)), CommandLine::ParseCount(text.substr(cross + 1))};
}

/// Else the C library soon takes even big blocks from its heap, which never shrinks past a block that stays.
void ReturnFreedPictures() {
#ifdef __GLIBC__
    constexpr int bigBlock = 256 * 1024;
    mallopt(M_MMAP_THRESHOLD, bigBlock);
#endif
}

}  // namespace

Application::Application(Settings settings) : settings(std::move(settings)) {
    DeclareOptions();
}

Application::~Application() = default;

void Application::DeclareOptions() {
    commandLine.AddFlag("--help", "show this list", options.help);
    commandLine.Add("--profile", "NAME", "play as another player, with a folder of their own", options.profile);
    commandLine.Add("--size", "WxH", "the window's size in pixels",
                    [this](std::string_view text) { options.size = ParseSize(text); });
    commandLine.AddFlag("--headless", "no window, steps of 1/60 s; fails if an error was logged", options.headless);
    commandLine.AddFlag("--software", "in the quality of a window without a graphics card", options.software);
    commandLine.Add("--frames", "N", "stop after N frames (headless: 60 if not given)", options.frames);
    commandLine.Add("--script", "FILE", "let the robot play this script, then stop", options.script);
    commandLine.Add("--picture", "FILE.png", "write a picture of the last frame", options.picture);
    commandLine.Add("--strip", "N", "the picture shows N frames side by side, from the last one on", options.strip);
    commandLine.Add("--strip-step", "N", "frames from one of those to the next (3)", options.stripStep);
    commandLine.Add("--sound", "FILE.wav", "write what is played into a file, not to the sound card", options.sound);
}

void Application::AddLinkOption(std::string help, std::function<void(const std::string& link)> open) {
    commandLine.Add("--link", "URL", std::move(help), options.link);
    openLink = std::move(open);
}

int Application::Run(int argc, const char* const* argv, const std::function<void()>& start) {
    ReturnFreedPictures();
    try {
        commandLine.Parse(std::span(argv, argc).subspan(1));
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n--help lists the options.\n", error.what());
        return exitForWrongUse;
    }
    if (options.help) {
        fmt::print("{}\n\n{}", settings.title, commandLine.GetHelp());
        return EXIT_SUCCESS;
    }

    try {
        const std::optional<Hold> userFolder = OpenUserFolder();
        if (!userFolder) return EXIT_SUCCESS;
        // Before the window, which takes long: until the socket is there, another start can hand nothing over.
        if (openLink && !IsTrialRun()) links = std::make_unique<LinkSocket>(UserFolder::GetPath());
        window = std::make_unique<GlContext>(
            GlContext::Settings{settings.title, options.size, options.headless, options.software});
        sides = std::make_unique<SidePicture>(settings.sidePicture);
        MeasureWindow();
        OpenSpeakers();
        for (const char* path : vitalFiles) hasDamagedFiles |= !Assets::TryReadJson(path);
        if (!hasDamagedFiles) RunWorld(start);
        if (hasDamagedFiles) Throw("The files of {} are damaged. Please install it again.", settings.title);
    } catch (const std::exception& error) {
        Log::Error("{}", error.what());
        TellOfFailure(error.what());
        return EXIT_FAILURE;
    }
    return options.headless && Log::GetErrorCount() > 0 ? EXIT_FAILURE : EXIT_SUCCESS;
}

// Whoever started the game with a click sees no terminal.
void Application::TellOfFailure(const char* reason) {
    if (options.headless || !options.script.empty()) return;
    links.reset();
    speakers.reset();
    sides.reset();
    window.reset();
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, settings.title.c_str(), reason, nullptr);
}

std::filesystem::path Application::GetUserFolder() const {
    return UserFolder::GetPathOfProfile(options.profile.empty() ? defaultProfile : options.profile);
}

// A headless or scripted run starts from nothing and leaves nothing, unless it names a profile.
std::optional<Hold> Application::OpenUserFolder() const {
    if (IsTrialRun()) return Hold();
    const auto handOver = [this] { return !options.link.empty() && LinkSocket::Send(GetUserFolder(), options.link); };
    if (handOver()) return std::nullopt;
    try {
        return UserFolder::Open(GetUserFolder());
    } catch (const std::exception&) {
        // A program that has only just begun has the folder a moment before it listens.
        std::this_thread::sleep_for(timeUntilListening);
        if (handOver()) return std::nullopt;
        throw;
    }
}

void Application::OpenSpeakers() {
    if (!options.sound.empty()) {
        speakers = Speakers::OpenRecording(options.sound);
    } else if (!options.headless) {
        speakers = Speakers::OpenSoundCard();
    }
}

void Application::RunWorld(const std::function<void()>& start) {
    const Hold closedBrowser = options.headless || !options.script.empty() ? KeepBrowserClosed() : Hold();
    const Hold jobs = options.headless ? Workers::AwaitJobs() : Hold();
    const World world;
    start();
    if (!options.link.empty()) openLink(options.link);
    lastEventTime = lastFrameStart = std::chrono::steady_clock::now();
    options.script.empty() ? RunFrames() : PlayScript();
    links.reset();
    if (!options.picture.empty()) TakeStrip(options.strip, options.stripStep).SavePng(options.picture);
    Lifecycle::TellAll(&Component::OnProgramQuitting);
}

void Application::RunFrames() {
    const int limit = options.frames == 0 && options.headless ? defaultHeadlessFrames : options.frames;
    for (int64_t frame = 0; !isQuitting && (limit == 0 || frame < limit); ++frame) RunFrame();
}

// A script's pictures go below the user's temporary folder unless their paths are absolute.
void Application::PlayScript() {
    const auto takePath = [](ScriptLine& line) {
        const auto path = std::filesystem::temp_directory_path() / "slambuckle-pictures" / line.TakeWord("the file");
        std::filesystem::create_directories(path.parent_path());
        Log::Info("Picture: {}", path.string());
        return path.string();
    };
    Robot::AddCommand("picture", [=, this](Robot&, ScriptLine& line) { TakePicture().SavePng(takePath(line)); });
    Robot::AddCommand("strip", [=, this](Robot&, ScriptLine& line) {
        const std::string path = takePath(line);
        const int count = CommandLine::ParseCount(line.TakeWord("the count"));
        const int step = line.TakeIf("every") ? CommandLine::ParseCount(line.TakeWord("the step")) : options.stripStep;
        TakeStrip(count, step).SavePng(path);
    });

    Robot robot([this] {
        if (isQuitting) Throw("the program has quit");
        RunFrame();
    });
    robot.waitsForWallClock = true;
    try {
        robot.PlayFile(options.script);
    } catch (const std::exception&) {
        if (!options.picture.empty()) TakePicture().SavePng(options.picture);
        throw;
    }
}

void Application::Quit() {
    isQuitting = true;
}

void Application::FailForDamagedFiles() {
    hasDamagedFiles = true;
    Quit();
}

// The frame is a little shorter than its share of a second, so that a display of that very rate sets the pace.
void Application::SetTargetFrameRate(int framesPerSecond) {
    targetFrame = std::chrono::microseconds(980'000 / framesPerSecond);
}

void Application::RunFrame() {
    HandleEvents();
    if (options.headless) {
        ::RunFrame(headlessFrameTime);
    } else {
        RunWindowFrame();
    }
    if (speakers) speakers->Play(AudioMixer::Get(), World::GetClock().GetRealFrameTime());
}

void Application::RunWindowFrame() {
    const double seconds = WaitForNextFrame();
    World::GetClock().SkipRealTime(std::max(seconds - longestFrameTime, 0.0));
    ::RunFrame(std::min(seconds, longestFrameTime), [this] {
        Draw();
        window->Present();
    });
}

std::chrono::microseconds Application::GetShortestFrame() const {
    if (!GlContext::IsShownBySoftware()) return shortestFrame;
    const bool isIdle = options.script.empty() && lastFrameStart - lastEventTime > timeUntilIdle;
    return isIdle ? 2 * shortestSoftwareFrame : shortestSoftwareFrame;
}

double Application::WaitForNextFrame() {
    std::this_thread::sleep_until(lastFrameStart + std::max(GetShortestFrame(), targetFrame));
    const auto now = std::chrono::steady_clock::now();
    return std::chrono::duration<double>(now - std::exchange(lastFrameStart, now)).count();
}

void Application::TakeLink() {
    const std::optional<std::string> link = links ? links->Receive() : std::nullopt;
    if (!link) return;
    window->Raise();
    Guarded(nullptr, "Opening a link", [&] { openLink(*link); });
}

bool Application::TakeEvent(SDL_Event& event) {
    while (isPaused && !isQuitting) {
        if (SDL_WaitEventTimeout(&event, millisecondsBetweenLinks)) return true;
        TakeLink();
    }
    return SDL_PollEvent(&event);
}

void Application::HandleEvents() {
    TakeLink();
    SDL_Event event;
    while (TakeEvent(event)) {
        lastEventTime = lastFrameStart;
        HandleSdlEvent(event);
        if (event.type == SDL_QUIT) Quit();
        if (event.type == SDL_APP_LOWMEMORY) WorldService<LowMemory>().reported.Raise();
        if (event.type == SDL_WINDOWEVENT) {
            MeasureWindow();
            SetPaused(window->IsMinimized());
        }
    }
}

void Application::SetPaused(bool shouldPause) {
    if (std::exchange(isPaused, shouldPause) == shouldPause) return;
    if (speakers) speakers->SetPaused(isPaused);
    Lifecycle::TellAll(isPaused ? &Component::OnProgramPaused : &Component::OnProgramResumed);
    if (isPaused) Preferences::Save();  // no frame runs that would save them, and the program may never resume
}

void Application::MeasureWindow() {
    Display::SetWindowSize(window->GetPixelSize(), window->GetPixelDensity());
    Canvas::FitAllToScreen();
}

void Application::Draw() {
    RenderTexture::BindWindow();
    const Color background = Theme::FindColor("ink").value_or(Color::Black());
    glClearColor(background.r, background.g, background.b, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    WorldService<ScenePainter>().PaintWindow();
    Guarded(nullptr, "Drawing the sides", [this] { sides->Draw(); });
}

Bitmap Application::TakePicture() {
    Draw();
    return RenderTexture::ReadWindowPixels(Display::GetWindowSize());
}

Bitmap Application::TakeStrip(int count, int step) {
    const Int2 cell = Display::GetWindowSize();
    const int rows = (count + stripColumns - 1) / stripColumns;
    const int columns = (count + rows - 1) / rows;
    Bitmap strip(cell * Int2(columns, rows));
    for (int i = 0; i < count; ++i) {
        for (int frame = 0; i > 0 && frame < step; ++frame) RunFrame();
        strip.Paste(TakePicture(), cell * Int2(i % columns, i / columns));
    }
    return strip;
}
