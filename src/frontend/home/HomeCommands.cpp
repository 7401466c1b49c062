#include "app/session/SessionManager.h"
#include "engine/robot/Robot.h"
#include "frontend/home/MainMenuController.h"
#include "frontend/home/MainMenuStackRoot.h"
#include "profile/PlayerInfoScript.h"
#include "profile/tables/CurrencyData.h"
#include "services/platform/IAgeGate.h"
#include "services/platform/IPlatformIdentity.h"
#include "superstars/tables/WrestlerData.h"
#include "ui/framework/scenes/SceneFlowManager.h"
#include "ui/framework/screens/UIManager.h"

// The robot's commands `go-home`, `close-notices` and `stock-up`, and its condition `at-home`, which docs/home.md
// describes; `say-age` and `new-device` stand in docs/accounts.md.
namespace {

constexpr float longestStartUp = 60;

Robot::Check IsAtHome(ScriptLine&) {
    return [] {
        const Ref<MainMenuController> home = MainMenuController::Instance();
        return home && home->IsAtRest() ? "" : "the home screen is not at rest";
    };
}
ROBOT_CONDITION("at-home", IsAtHome);

// Which events run depends on the date, and so does what home announces.
void CloseNotices(Robot& robot, ScriptLine& line) {
    const auto hasHome = [] { return UIManager::Instance() && UIManager::Instance()->GetScreen<MainMenuStackRoot>(); };
    robot.WaitFor([&] { return hasHome() ? "" : "home has not opened"; }, longestStartUp);
    const Robot::Check isAtHome = IsAtHome(line);
    const auto isUnderNotice = [] { return !MainMenuStackRoot::IsTop() && !UIManager::Instance()->IsScreenBusy(); };
    while (!isAtHome().empty()) {
        robot.WaitFor(
            [&] { return isUnderNotice() || isAtHome().empty() ? "" : "home neither rests nor shows a notice"; },
            longestStartUp);
        robot.Hesitate();
        if (!isUnderNotice()) continue;
        robot.StrikeKey(Key::Back);
        robot.RunSeconds(0.5f);
        // The popup of a live event whose reward waits closes only with that.
        for (const char* button : {"frontEnd_rbe_simple_event/Claim", "frontEnd_rbe_simple_event_faction/Claim"}) {
            ScriptLine condition(fmt::format("reachable {}", button));
            if (Robot::ReadCondition(condition)().empty()) robot.Play(fmt::format("tap {}", button));
        }
    }
}
ROBOT_COMMAND("close-notices", CloseNotices);

bool IsAskedForAge() {
    const Ref<UIManager> screens = UIManager::Instance();
    return screens && screens->GetScreen("frontEnd_ageGate") && !Neighbour<IAgeGate>().PlayerAgeStatusSetYet();
}

void SayAge(Robot& robot, ScriptLine& line) {
    const std::string age = line.TakeWord("an age");
    robot.WaitFor([] { return IsAskedForAge() ? "" : "nobody asks for the age"; }, longestStartUp);
    for (const char digit : age) robot.Play(fmt::format("tap frontEnd_ageGate/Digit{}", digit));
    robot.Play("tap frontEnd_ageGate/OK");
}
ROBOT_COMMAND("say-age", SayAge);

// A new player is turned away before the first level's scene stands, so no heart is spent, and counts as taught. Any
// other is welcomed with the daily reward.
void GoHome(Robot& robot, ScriptLine& line) {
    const auto isStarted = [] { return SceneFlowManager::InFrontEnd() || SceneFlowManager::InBattleScene(); };
    robot.WaitFor([&] { return isStarted() || IsAskedForAge() ? "" : "the game is still starting"; }, longestStartUp);
    if (IsAskedForAge()) robot.Play("say-age 30");
    robot.WaitFor([&] { return isStarted() ? "" : "the game is still starting"; }, longestStartUp);
    if (SceneFlowManager::InBattleScene()) SceneFlowManager::Instance()->LoadFrontEndScene();
    robot.Play("skip-lessons");
    CloseNotices(robot, line);
}
ROBOT_COMMAND("go-home", GoHome);

void UseNewDevice(Robot& robot, ScriptLine& line) {
    Neighbour<IPlatformIdentity>().Logout();
    LoginIdentity::GenerateNewPlayerName();
    const Ref<SessionManager> old = SessionManager::Instance();
    SceneFlowManager::ReloadGame();
    robot.WaitFor([old] { return old ? "the game has not started over" : ""; });
    GoHome(robot, line);
}
ROBOT_COMMAND("new-device", UseNewDevice);

int GetStockOf(const CurrencyData& currency) {
    if (currency.ID == CurrencyIds::SoftCurrency) return 200'000;
    if (currency.ID == CurrencyIds::HardCurrency) return 2'000;
    using enum CurrencyCategoryEnum;
    const auto category = currency.CurrencyCategory;
    return category == CharacterXPCurrency || category == AbilityToken || category == Gear ? 50 : 0;
}

/// Returns the first form of every other group of the table, if the player has none of that group.
std::vector<std::string> ChooseWrestlers() {
    std::vector<std::string> groups;
    std::vector<std::string> chosen;
    for (const WrestlerData* form : WrestlerDataManager::Instance().GetDatabase()) {
        if (std::ranges::count(groups, form->SSGroupID) > 0) continue;
        const bool isOwned = GRResourceData::Current().GetWrestlerBySSGroupID(form->SSGroupID) != nullptr;
        if (groups.size() % 2 == 0 && !isOwned) chosen.push_back(form->ID);
        groups.push_back(form->SSGroupID);
    }
    return chosen;
}

void StockUp(Robot& robot, ScriptLine& line) {
    for (const std::string& id : ChooseWrestlers()) robot.Play("server give " + id);
    for (const CurrencyData* currency : CurrencyDataManager::Instance().GetDatabase()) {
        if (const int amount = GetStockOf(*currency))
            robot.Play(fmt::format("server give {} {}", currency->ID, amount));
    }
    robot.RunFrame();
    robot.WaitFor(IsAtHome(line));
}
ROBOT_COMMAND("stock-up", StockUp);

}  // namespace
