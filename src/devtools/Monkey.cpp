// The robot's command `monkey SEED STEPS [LINK]`. docs/plays.md describes it.

#include <map>
#include <random>

#include "battle/board/rules/flow/PZGame.h"
#include "battle/level/controller/GRGame.h"
#include "core/platform/Platform.h"
#include "devtools/Belongings.h"
#include "engine/base/Clock.h"
#include "engine/graphics/Display.h"
#include "engine/input/HitTest.h"
#include "engine/input/InputModule.h"
#include "engine/input/PointerHandlers.h"
#include "engine/input/Things.h"
#include "engine/robot/Robot.h"
#include "engine/scene/World.h"
#include "engine/text/Label.h"
#include "engine/text/RichText.h"
#include "engine/widgets/InputField.h"
#include "frontend/links/rules/DeepLink.h"
#include "net/protocol/ProfileRecords.h"
#include "net/transport/PrivateServer.h"
#include "net/transport/QZServerOp.h"
#include "profile/account/GRPlayerData.h"
#include "store/purchase/GRIAPManager.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/UIManager.h"

namespace {

constexpr double longestLock = 10;
/// A long bonus stage fits into this.
constexpr double longestWaitForTurn = 60;
constexpr float longestVideo = 30;
constexpr int mostStepsHome = 600;
constexpr int mostStoreVisits = 20;
constexpr size_t targetsToCompare = 5;
/// Until then, the game still loads what it keeps.
constexpr double minutesToLoad = 10;
constexpr double mostMegabytesAdded = 100;

constexpr std::array serverFaults{"refuse -1", "refuse -3",     "busy",          "busy times 4", "delay 1",
                                  "delay 4",   "delay 16",      "lose",          "lose times 5", "half",
                                  "rubbish",   "twice times 9", "terse times 30"};
constexpr std::array linkPaths{
    "", "CH_comet", "Rookie", "PremiumGacha", "quest=Q_Book_1_A_001", "Event_Pancakes", "League_Book_1_B", "nowhere"};
constexpr std::array absences{"70 seconds", "20 minutes", "5 hours", "2 days", "8 days"};
constexpr std::array typedTexts{"Hello, you idiots!", "42", "<b>50% {0}</b> \\n", "Größe 大きさ 🙂", " "};
/// The buttons that a player who wants to go home would try before the back key.
constexpr std::array exits{"battle_quit_popup/Quit", "general_settings_popup/quit", "Home"};

struct Target {
    std::string path;
    Vec2 point;
};

bool IsAskingToQuit() {
    const Ref<SimplePopupController> popups = SimplePopupController::Instance();
    const PopupData* popup = popups ? popups->GetCurrentPopupData() : nullptr;
    return popup && popup->title == "!!QUIT_GAME_TITLE";
}

bool IsModalOpen() {
    const Ref<SimplePopupController> popups = SimplePopupController::Instance();
    return popups && popups->IsActive();
}

bool IsBoardInView() {
    return GRGame::Instance() && !IsModalOpen() && UIManager::Instance()->GetScreenCount() == 0;
}

std::vector<Ref<SceneObject>> FindWidgets(SceneObject& root) {
    std::vector<Ref<SceneObject>> widgets;
    const auto takesTouches = [](const auto& component) {
        return dynamic_cast<IClickHandler*>(component.get()) || dynamic_cast<IPressHandler*>(component.get());
    };
    const auto collect = [&](SceneObject& object) {
        if (std::ranges::any_of(object.GetAllComponents(), takesTouches)) widgets.push_back(object);
    };
    root.ForEachInSubtree(collect, Inactive::Skip);
    return widgets;
}

bool IsInReach(SceneObject& widget, Vec2 point) {
    if (!Rect{Vec2(0), Display::GetUnitSize()}.Contains(point)) return false;
    const Ref<SceneObject> hit = FindFrontHit(point);
    return hit && hit->IsInside(widget);
}

/// Whether it reads like "Hello, <user_name>!", which nobody has filled in. The monkey itself writes "<b>".
bool HoldsPlaceholder(std::u16string_view text) {
    constexpr std::u16string_view letters = u"ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789_";
    for (size_t at = text.find(u'<'); at != text.npos; at = text.find(u'<', at + 1)) {
        const size_t end = text.find_first_not_of(letters, at + 1);
        if (end != text.npos && text[end] == u'>' && end - at > 2) return true;
    }
    return false;
}

/// Uses the game at random and without patience, and throws as soon as it finds a fault.
class Monkey {
public:
    /// It keeps coming back to where the link leads, unless that is empty.
    Monkey(Robot& owner, uint32_t seed, std::string favouriteLink)
        : robot([this, &owner] {
              owner.RunFrame();
              Watch();
          }),
          dice(seed),
          favouriteLink(std::move(favouriteLink)) {}

    void Romp(int steps) {
        for (int step = 0; step < steps; ++step) {
            if (Chance(faultPercent)) SpoilServer();
            if (Chance(2)) FollowLink();
            if (!favouriteLink.empty() && Chance(4)) Do("follow-link " + favouriteLink);
            if (Chance(2)) ForgetLessons();
            // What others do takes place only when the server's clock is moved.
            if (Chance(4)) Do("server clock 5 seconds");
            if (Chance(1)) Do(fmt::format("server clock {}", Pick(absences)));
            if (IsTyping() && Chance(50)) {
                Type();
            } else if (IsMoveDue() && Chance(60)) {
                PlayLevel();
            } else if (Holds("my-turn") && Chance(60)) {
                PlayFight();
            } else {
                Chance(backPercent) ? PressBack() : UseFinger();
            }
            // Most faults hide in transitions, so many pauses are shorter than one.
            RunFrames(Chance(50) ? Roll(12) : Roll(70));
            if (Chance(1)) robot.RunSeconds(longestVideo);
            // A headless game draws only for pictures, and drawing has faults and needs memory, too.
            if (Chance(10)) {
                robot.Play("picture monkey.png");
                ReadTexts();
            }
        }
    }

    void FindHome() {
        for (int step = 0; step < mostStepsHome; ++step) {
            if (Holds("at-home") && !IsModalOpen() && Holds("answered"))
                return robot.Play("skip-lessons \n wait no-lesson");
            if (!TapExit()) Chance(70) ? PressBack() : UseFinger();
            robot.RunSeconds(0.7f);
        }
        Throw("neither taps nor the back key lead home");
    }

    void CompareBelongings() {
        PrivateServer::Get().StopSpoiling();
        AwaitAnswers();
        CollectPurchases();
        CollectGift();
        if (const std::string fault = Belongings::FindWrongAmount(); !fault.empty()) Throw("{}", fault);
    }

private:
    /// The player may still be asked to retry what the server has spoiled.
    void AwaitAnswers() {
        for (int step = 0; step < mostStepsHome; ++step) {
            if (Holds("saved") && Holds("answered")) return;
            if (const std::optional<Vec2> retry = FindReach("Modal/buttonYes").point) Tap({"Retry", *retry});
            robot.RunSeconds(0.7f);
        }
        Throw("the server has not answered all requests");
    }

    /// The player was told that what he has paid for arrives when he next opens the store.
    void CollectPurchases() {
        for (int visit = 0; visit < mostStoreVisits; ++visit) {
            if (PendingPurchases::ReadOf(GRPlayerData::Current().ID).empty()) return;
            GRIAPManager::Instance()->GetAllProductData();
            robot.RunSeconds(0.7f);
            AwaitAnswers();
        }
        Throw("the server does not deliver what the player has paid for");
    }

    /// If the answer about the gift of the day was lost, home asks again when it is next shown.
    void CollectGift() {
        MakeOp(GetDailyRewardsRequest{GRPlayerData::Current().DailyRewardNotificationProgress})->Execute();
        AwaitAnswers();
        FindHome();
    }

    // The distributions of the standard library may differ between its versions, so the dice are read directly.
    int Roll(size_t count) { return static_cast<int>(dice() % count); }
    bool Chance(int percent) { return Roll(100) < percent; }
    template <class List>
    std::ranges::range_value_t<const List> Pick(const List& list) {
        return list[Roll(std::size(list))];
    }
    Vec2 RollShare() { return Vec2{Roll(100), Roll(100)} / 100.0f; }

    static bool Holds(std::string_view condition) {
        ScriptLine line(condition);
        return Robot::ReadCondition(line)().empty();
    }

    static bool IsMoveDue() { return IsBoardInView() && GRGame::Instance()->CanAcceptUserInput(true); }

    static void Tell(std::string_view deed) {
        Log::Info("Monkey at {:.2f} s: {}", World::GetClock().GetRealTime(), deed);
    }

    void Do(const std::string& command) {
        Tell(command);
        robot.Play(command);
    }

    void Watch() {
        const double now = World::GetClock().GetRealTime();
        if (Log::GetErrorCount() > 0) Throw("an error was logged");
        if (!GetInputModule().IsBlocked()) lastFreeTime = now;
        if (!IsBoardInView() || GRGame::Instance()->CanAcceptUserInput()) lastTurnTime = now;
        if (now - lastFreeTime > longestLock) Throw("input has been locked for {} s", longestLock);
        if (now - lastTurnTime > longestWaitForTurn) Throw("the level has taken no move for {} s", longestWaitForTurn);
    }

    static void ReadTexts() {
        for (const Ref<Label>& label : World::GetRoot().GetComponentsInChildren<Label>(Inactive::Skip)) {
            const std::string& text = label->GetText();
            const RichText shown = label->IsRichText() ? RichText::Parse(text, 1) : RichText::Plain(text, 1);
            if (HoldsPlaceholder(shown.characters)) Throw("{} reads {}", label->GetObject().GetPath(), text);
        }
    }

    void RunFrames(int count) {
        for (; count > 0; --count) robot.RunFrame();
    }

    void SpoilServer() {
        if (!Chance(12)) return Do(fmt::format("server {}", Pick(serverFaults)));
        Do("server kill");
        for (int i = Roll(4); i > 0; --i) UseFinger();
        Do("server start");
    }

    void FollowLink() {
        Do(fmt::format("follow-link grindle://dat.action.{}/{}", Pick(DeepLinkVerbs::all).name, Pick(linkPaths)));
    }

    /// One begins when the player comes home, or to another of his levels, and lingers.
    void ForgetLessons() {
        Do("forget-lesson");
        TapExit();
        robot.RunSeconds(3);
    }

    static bool IsTyping() {
        const auto fields = World::GetRoot().GetComponentsInChildren<InputField>(Inactive::Skip);
        return std::ranges::any_of(fields, [](const auto& field) { return field->IsFocused(); });
    }

    void Type() {
        Do(fmt::format("type \"{}\"", Pick(typedTexts)));
        if (Chance(60)) Do("key Enter");
    }

    void PlayFight() {
        if (Chance(10)) return Do("rig mine charged");
        if (Chance(4)) return Do(Chance(50) ? "rig mine 0 health 5" : "rig theirs health 5");
        Do(fmt::format("tap-cell {}{} now", static_cast<char>('A' + Roll(7)), 1 + Roll(7)));
    }

    void PlayLevel() {
        PZGame& game = GRGame::Instance()->GetGame();
        if (game.GetScript().IsForcingMove() && Chance(30)) return Do("play-moves 1");
        if (Chance(12)) return Do("charge-power");
        if (Chance(8)) return Do(Chance(50) ? "call GRGame CheatWinGame" : "call GRGame CheatLoseGame");
        Do(fmt::format("tap-cell {}{} now", static_cast<char>('A' + Roll(9)), 1 + Roll(9)));
    }

    void PressBack() {
        Do("key Back");
        if (!Chance(20)) return;
        robot.RunFrame();
        Do("key Back");
    }

    void UseFinger() {
        const Target target = ChooseTarget();
        if (Chance(6)) return Drag(target);
        Tap(target);
        if (!Chance(30)) return;
        // The second tap comes before any reply can, or at the pace of a human double tap.
        RunFrames(Chance(60) ? Roll(2) : Roll(15));
        if (Chance(2 * backPercent)) return Do("key Back");
        Tap(Chance(60) ? target : ChooseTarget());
    }

    bool TapExit() {
        for (const char* exit : exits) {
            if (const std::optional<Vec2> point = FindReach(exit).point) {
                Tap({exit, *point});
                return true;
            }
        }
        return false;
    }

    void Tap(const Target& target) {
        if (IsAskingToQuit()) return Do("key Back");
        Tell("tap " + target.path);
        ++tapCounts[target.path];
        robot.Press(target.point);
        robot.Release();
    }

    void Drag(const Target& target) {
        if (IsAskingToQuit()) return;
        Tell("drag " + target.path);
        robot.Press(target.point);
        robot.MoveTo(RollShare() * Display::GetUnitSize(), 0.15f);
        if (Chance(20)) Do("key Back");
        robot.Release();
    }

    /// Mostly it stays on the top screen, since the bars around it lead away at once. Of a few widgets in reach it
    /// takes the one that was tapped least, which leads it into the game's corners. It does not ask whether input is
    /// locked.
    Target ChooseTarget() {
        const Ref<UIManager> screens = UIManager::Instance();
        const Ref<UIScreen> top = screens ? screens->TopScreen() : nullptr;
        std::vector<Target> few;
        if (top && Chance(80)) few = FindTargets(top->GetObject());
        if (few.empty()) few = FindTargets(World::GetRoot());
        if (few.empty() || Chance(8)) return {"anywhere", RollShare() * Display::GetUnitSize()};
        return std::ranges::min(few, {}, [this](const Target& target) { return tapCounts[target.path]; });
    }

    std::vector<Target> FindTargets(SceneObject& root) {
        std::vector<Ref<SceneObject>> widgets = FindWidgets(root);
        std::vector<Target> few;
        while (!widgets.empty() && few.size() < targetsToCompare) {
            std::swap(widgets[Roll(widgets.size())], widgets.back());
            const Ref<SceneObject> widget = widgets.back();
            widgets.pop_back();
            const std::optional<Vec2> point = FindScreenPoint(*widget, 0.2f + 0.6f * RollShare());
            if (point && IsInReach(*widget, *point)) few.push_back({widget->GetPath(), *point});
        }
        return few;
    }

    /// It runs the owner's frames, and watches each.
    Robot robot;
    std::mt19937 dice;
    const std::string favouriteLink;
    /// Each seed has a temper of its own: a calm monkey gets deeper into the game than one who keeps turning back.
    const int backPercent = 1 + Roll(7);
    const int faultPercent = 1 + Roll(8);
    std::map<std::string, int> tapCounts;
    double lastFreeTime = World::GetClock().GetRealTime();
    double lastTurnTime = lastFreeTime;
};

struct MemoryReading {
    double minutes = World::GetClock().GetRealTime() / 60;
    double megabytes = static_cast<double>(Platform::GetMemoryInUse()) / (1 << 20);
};

/// Compares with the first reading after the game has loaded, also if that was in an earlier command.
void CheckMemory() {
    static std::optional<MemoryReading> first;
    const MemoryReading now;
    Log::Info("After {:.0f} minutes, the game uses {:.0f} MB", now.minutes, now.megabytes);
    if (now.minutes < minutesToLoad) return;
    if (!first) first = now;
    const double minutes = now.minutes - first->minutes;
    const double added = now.megabytes - first->megabytes;
    if (minutes > 1)
        Log::Info("That is {:+.0f} MB in {:.0f} minutes, {:+.0f} MB an hour", added, minutes, added * 60 / minutes);
    if (added > mostMegabytesAdded) Throw("the game's memory has grown by {:.0f} MB in {:.0f} minutes", added, minutes);
}

void LetMonkeyPlay(Robot& robot, ScriptLine& line) {
    CheckMemory();
    const auto seed = static_cast<uint32_t>(line.TakeNumber("the seed"));
    const int steps = static_cast<int>(line.TakeNumber("the number of steps"));
    Monkey monkey(robot, seed, line.IsAtEnd() ? "" : line.TakeWord("the link"));
    monkey.Romp(steps);
    monkey.FindHome();
    monkey.CompareBelongings();
    CheckMemory();
}
ROBOT_COMMAND("monkey", LetMonkeyPlay);

}  // namespace
