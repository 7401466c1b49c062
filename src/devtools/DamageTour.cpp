// The robot's command `damage SEED FILE`. docs/plays.md describes it.

#include <fstream>
#include <mutex>
#include <random>
#include <set>

#include "core/json/Json.h"
#include "devtools/Belongings.h"
#include "engine/base/Clock.h"
#include "engine/files/Assets.h"
#include "engine/files/AtomicFile.h"
#include "engine/files/ReadFile.h"
#include "engine/files/TemporaryFolder.h"
#include "engine/input/InputModule.h"
#include "engine/input/Things.h"
#include "engine/robot/Robot.h"
#include "engine/scene/World.h"
#include "engine/text/Label.h"
#include "net/protocol/HealingRecords.h"
#include "net/protocol/InventoryRecords.h"
#include "net/protocol/LevelUpRecords.h"
#include "net/protocol/RosterRecords.h"
#include "net/transport/PrivateServer.h"
#include "ui/framework/scenes/SceneFlowManager.h"

namespace {

constexpr double longestBlock = 10;
constexpr float secondsToFill = 0.5f;
constexpr int mostTries = 60;
constexpr float secondsForStep = 0.7f;
constexpr int mostRetries = 8;
constexpr char retryButton[] = "text:Retry";
/// It closes what tells the player that a request was refused.
constexpr char noticeButton[] = "Modal/text:OK";
/// A screen may lack what hangs on the damaged thing, but not more than this share of all.
constexpr double leastShare = 0.6;

/// The file of the only level that the tour plays, as the server names it.
constexpr char tourLevel[] = "content 01-opening-bell.json";

/// From these, the player knows what he owns. If one of them is damaged, he rightly sees what it says.
constexpr std::array messagesWithBelongings{
    AllCurrencyMessage::type,       AllPostersMessage::type,        RankXPMessage::type,
    InventoryUpdateMessage::type,   AllWeaponsMessage::type,        AllWrestlersMessage::type,
    WrestlerRecruitedMessage::type, WrestlerLeveledUpMessage::type, WrestlersHealedMessage::type};

/// A part of the tour's play: a screen or two, and the lines that lead there.
struct Stop {
    std::string name;
    /// Else it goes on where the one before has led.
    bool beginsAtHome = false;
    std::string script;
};

std::vector<Stop> ReadStops() {
    std::ifstream lines(Assets::GetProjectFolder() / "tests/plays/by-hand/tour.play");
    std::vector<Stop> stops;
    for (std::string line; std::getline(lines, line);) {
        if (line.starts_with("##")) {
            const size_t name = line.find(' ') + 1;
            stops.push_back({.name = line.substr(name), .beginsAtHome = name == 3});
        } else if (!stops.empty()) {
            stops.back().script += line + '\n';
        }
    }
    return stops;
}

/// What an undamaged tour has met.
struct SoundTour {
    /// The texts that each stop shows, by its name.
    std::map<std::string, std::vector<std::string>> shown;
    /// What the server has sent, and how often.
    std::map<std::string, int> sent;
    /// The same before home was there: the state of the account, on which the game insists.
    std::map<std::string, int> sentAtStart;
    std::vector<std::string> assets;

    void Describe(WireFields& f) {
        f("shown", shown);
        f("sent", sent);
        f("sent_at_start", sentAtStart);
        f("assets", assets);
    }
};

/// Amounts and times change with whatever comes before, so any number is as good as another.
std::string WithoutNumbers(std::string_view text) {
    std::string result;
    for (const char letter : text) {
        const bool isDigit = letter >= '0' && letter <= '9';
        if (!isDigit) result += letter;
        if (isDigit && !result.ends_with('#')) result += '#';
    }
    return result;
}

std::vector<std::string> ReadScreen() {
    std::vector<std::string> texts;
    for (const Ref<Label>& label : World::GetRoot().GetComponentsInChildren<Label>(Inactive::Skip)) {
        if (!label->GetText().empty()) texts.push_back(WithoutNumbers(label->GetText()));
    }
    std::ranges::sort(texts);
    return texts;
}

bool Holds(std::string_view condition) {
    ScriptLine line(condition);
    return Robot::ReadCondition(line)().empty();
}

class DamageTour {
public:
    DamageTour(Robot& owner, uint32_t seed, std::string file)
        : robot([this, &owner] {
              owner.RunFrame();
              WatchLock();
          }),
          seed(seed),
          file(std::move(file)) {}

    void Play() {
        if (seed == 0) return Record();
        const std::optional<JsonValue> json = ParseJson(ReadWholeFile(file).value_or(""));
        if (!json) Throw("{} has no undamaged tour; play `damage 0 {}` first", file, file);
        sound = FromWire<SoundTour>(*json);
        stopName = "the server's start";
        try {
            ChooseDamage();
        } catch (const std::exception& error) {
            Report(error.what());
            throw;
        }
        for (const Stop& stop : stops) Visit(stop);
        if (faultCount > 0) Throw("the tour met {} faults", faultCount);
    }

private:
    /// Plays the tour undamaged, and writes what it meets into the file.
    void Record() {
        PrivateServer::Get().Damage({});
        std::mutex mutex;
        std::set<std::string> assets;
        const Hold watch = Assets::Watch([&](std::string_view path) {
            // Without its scenes there is no program.
            const std::lock_guard lock(mutex);
            if (!path.starts_with("templates/scenes/")) assets.emplace(path);
            return false;
        });
        for (const Stop& stop : stops) {
            GoTo(stop);
            if (sound.shown.empty()) sound.sentAtStart = PrivateServer::Get().Damage({}).counts;
            sound.shown[stop.name] = ReadScreen();
            if (const std::string fault = FindWrongAmount(); !fault.empty()) Throw("{}: {}", stop.name, fault);
        }
        sound.sent = PrivateServer::Get().Damage({}).counts;
        sound.assets.assign(assets.begin(), assets.end());
        if (!WriteFileAtomically(file, WriteJson(ToWire(sound)))) Throw("{} cannot be written", file);
    }

    int Roll(size_t count) { return static_cast<int>(dice() % count); }

    std::vector<std::string> ListSent(std::string_view prefix) const {
        std::vector<std::string> names;
        for (const auto& [name, count] : sound.sent) {
            if (name.starts_with(prefix)) names.push_back(name);
        }
        return names;
    }

    /// First it draws the kind, so that small kinds get their turn.
    void ChooseDamage() {
        const int kind = Roll(100);
        if (kind < 15) return DamageAsset();
        std::string_view prefix = "content blueprints/";
        if (kind < 50) prefix = "message ";
        if (kind < 22) prefix = "reply ";
        if (kind < 20) prefix = "file ";
        if (kind < 18) prefix = tourLevel;
        const std::vector<std::string> names = ListSent(prefix);
        if (names.empty()) Throw("the undamaged tour has met no {}", prefix);
        DamageRequest damage{.target = names[Roll(names.size())], .seed = seed};
        // A game cannot do without its session and its account's state, but should get over a bad reply.
        const bool isNeeded = prefix == "reply " || sound.sentAtStart.contains(damage.target);
        const bool isOnce = prefix == "reply " || (prefix == "message " && (isNeeded || Roll(2) == 0));
        if (isOnce) damage.occurrence = 1 + Roll(sound.sent.at(damage.target));
        damage.alsoForServer = kind >= 90;
        areAmountsWrong = std::ranges::any_of(
            messagesWithBelongings, [&](MessageType type) { return damage.target == fmt::format("message {}", type); });
        // The server tells the place inside it, once it sends that.
        Log::Info("Seed {} is to damage {}{}{}", seed, damage.target,
                  isOnce ? fmt::format(", number {}", damage.occurrence) : "",
                  damage.alsoForServer ? ", also for the server" : "");
        PrivateServer::Get().Damage(damage);
    }

    void DamageAsset() {
        const std::string asset = sound.assets.at(Roll(sound.assets.size()));
        const bool isMissing = Roll(2) == 0;
        Log::Info("Damage {}: the asset {} is {}", seed, asset, isMissing ? "missing" : "empty");
        if (isMissing) {
            assetDamage = Assets::Watch([asset](std::string_view path) { return path == asset; });
        } else {
            std::ignore = WriteFileAtomically(emptyFiles / asset, "");
            assetDamage = Assets::AddRoot(emptyFiles.GetPath());
        }
    }

    void GoTo(const Stop& stop) {
        if (&stop == &stops.front()) AwaitStart();
        if (stop.beginsAtHome && &stop != &stops.front()) FindHome();
        Log::Info("Stop: {}", stop.name);
        robot.Play(stop.script, stop.name);
        robot.RunSeconds(secondsToFill);
    }

    void Visit(const Stop& stop) {
        if (stop.beginsAtHome) isLost = false;
        if (isLost || isOver) return;
        stopName = stop.name;
        try {
            // Whoever was asked to retry does so, and then comes again. So does one who was told of a refusal.
            if (!TryToReach(stop) && TapFirst({retryButton, noticeButton})) GoTo(stop);
            Compare();
            CompareBelongings();
        } catch (const std::exception& error) {
            isLost = true;
            Report(error.what());
        }
    }

    bool TryToReach(const Stop& stop) {
        try {
            GoTo(stop);
            return true;
        } catch (const std::exception&) {
            if (isOver || (!FindReach(retryButton).point && !FindReach(noticeButton).point)) throw;
            return false;
        }
    }

    void Report(std::string_view fault) {
        ++faultCount;
        Log::Warning("Fault at {}: {}", stopName, fault);
        const std::filesystem::path picture =
            std::filesystem::path(file).replace_filename(fmt::format("{}-{}.png", seed, faultCount));
        robot.Play(fmt::format("picture {}", picture.string()));
    }

    void Compare() {
        const std::vector<std::string> expected = sound.shown[stopName];
        const std::vector<std::string> shown = ReadScreen();
        std::vector<std::string> missing;
        std::ranges::set_difference(expected, shown, std::back_inserter(missing));
        if (missing.size() > expected.size() * (1 - leastShare))
            Report(fmt::format("{} of {} texts are missing, such as {}", missing.size(), expected.size(), missing[0]));
    }

    std::string FindWrongAmount() {
        for (int step = 0; step < mostTries && !Holds("answered"); ++step) robot.RunSeconds(secondsForStep);
        return Holds("answered") ? Belongings::FindWrongAmount() : "";
    }

    void CompareBelongings() {
        if (areAmountsWrong) return;
        const std::string fault = FindWrongAmount();
        areAmountsWrong = !fault.empty();
        if (areAmountsWrong) Report(fault);
    }

    void WatchLock() {
        const double now = World::GetClock().GetRealTime();
        if (!GetInputModule().IsBlocked()) lastFreeTime = now;
        if (now - lastFreeTime < longestBlock) return;
        lastFreeTime = now;
        Throw("input has been locked for {} s", longestBlock);
    }

    bool TapFirst(std::initializer_list<const char*> buttons) {
        for (const char* button : buttons) {
            const std::optional<Vec2> point = FindReach(button).point;
            if (!point) continue;
            if (button == retryButton && ++retryCount > mostRetries) EndTour("the game asks to retry for ever");
            robot.Press(*point);
            robot.Release();
            return true;
        }
        return false;
    }

    void AwaitStart() {
        for (int step = 0; step < mostTries; ++step) {
            if (SceneFlowManager::InFrontEnd() || SceneFlowManager::InBattleScene() || Holds("exists frontEnd_ageGate"))
                return;
            TapFirst({retryButton, noticeButton, "text:Restart"});
            robot.RunSeconds(secondsForStep);
        }
        EndTour("the game does not start");
    }

    void FindHome() {
        for (int step = 0; step < mostTries; ++step) {
            if (Holds("at-home") && Holds("answered")) return;
            if (!TapFirst({retryButton, "battle_quit_popup/Quit", "general_settings_popup/quit", "Home",
                           "frontEnd_rbe_simple_event/Claim"}))
                robot.Play("key Back");
            robot.RunSeconds(secondsForStep);
        }
        EndTour("neither taps nor the back key lead home");
    }

    /// Nothing that comes after this fault would tell anything new.
    [[noreturn]] void EndTour(std::string_view fault) {
        isOver = true;
        Throw("{}", fault);
    }

    Robot robot;
    uint32_t seed;
    std::mt19937 dice{seed};
    std::string file;
    std::vector<Stop> stops = ReadStops();
    SoundTour sound;
    TemporaryFolder emptyFiles;
    Hold assetDamage;
    std::string stopName;
    /// The last stop has not opened, so those that go on from there are left out.
    bool isLost = false;
    bool isOver = false;
    /// The damage itself has changed them, or a fault that was reported before.
    bool areAmountsWrong = false;
    int retryCount = 0;
    int faultCount = 0;
    double lastFreeTime = World::GetClock().GetRealTime();
};

// damage SEED FILE
void PlayDamaged(Robot& robot, ScriptLine& line) {
    const auto seed = static_cast<uint32_t>(line.TakeNumber("the seed"));
    DamageTour(robot, seed, line.TakeWord("the file of the undamaged tour")).Play();
}
ROBOT_COMMAND("damage", PlayDamaged);

}  // namespace
