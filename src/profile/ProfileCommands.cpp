/*
 * Lets a robot script change the profile and test it. The command acts as soon as its line is run.
 * A condition instead takes its arguments from the line once and returns a check, which looks at
 * the profile each time it is called and says in words why it does not hold.
 */
#include "engine/robot/Robot.h"
#include "profile/CurrencyManager.h"
#include "profile/PlayerInfoScript.h"
#include "profile/RankupRewardNoticeNode.h"
#include "superstars/tables/looks/SkinData.h"
#include "ui/framework/screens/UIManager.h"

// The robot's command `profile ...` and its conditions. docs/profile.md lists their forms.
namespace {

int TakeInt(ScriptLine& line, std::string_view what) {
    return static_cast<int>(line.TakeNumber(what));
}

void ControlProfile(Robot&, ScriptLine& line) {
    if (line.TakeIf("convert")) return CurrencyManager::ConvertCurrency(line.TakeWord("the package"));
    if (line.TakeIf("craft")) return CurrencyManager::CurrencyCraft(line.TakeWord("the recipe"));
    if (line.TakeIf("language")) return UIManager::Instance()->QueuePush("frontEnd_switchLanguage");
    if (!line.TakeIf("rank-up")) Throw("the profile knows no such command");
    // Writes the level itself and leaves the rank XP alone. For rank 5, the notice then shows the
    // step from 4 to 5.
    const int rank = GRPlayerData::Current().currentLevel = TakeInt(line, "the rank");
    PlayerInfoScript::SaveGR();
    RankupRewardNoticeNode::Show(rank);
}
ROBOT_COMMAND("profile", ControlProfile);

Robot::Check CheckNumber(int wanted, std::function<int()> read) {
    return [wanted, read]() -> std::string {
        // Before the session is ready, the numbers would not be the player's, so the check fails
        // with a reason instead of comparing them.
        if (!PlayerInfoScript::IsReady()) return "no player is loaded";
        return read() == wanted ? "" : fmt::format("it is {}", read());
    };
}

Robot::Check Holds(ScriptLine& line) {
    const std::string id = line.TakeWord("a currency, superstar or skin");
    // The amount must match exactly, and 1 is meant if none is given. An owned superstar or skin
    // counts as 1, however many there are; any other id is read as a currency. The id is captured
    // by value because the check outlives this call.
    return CheckNumber(line.HasNumberNext() ? TakeInt(line, "the amount") : 1, [id] {
        const GRResourceData& inventory = GRResourceData::Current();
        const bool isOwned = inventory.GetWrestler(id) || std::ranges::count(inventory.Skins, id, &SkinData::ID) > 0;
        return isOwned ? 1 : inventory.GetCurrencyAmount(id);
    });
}
ROBOT_CONDITION("holds", Holds);

Robot::Check HasRank(ScriptLine& line) {
    return CheckNumber(TakeInt(line, "the rank"), [] { return GRPlayerData::Current().GetPlayerRank(); });
}
ROBOT_CONDITION("rank", HasRank);

Robot::Check IsSaved(ScriptLine&) {
    return [] { return PlayerInfoScript::Instance()->HasUnsavedChanges() ? "the server lacks a change" : ""; };
}
ROBOT_CONDITION("saved", IsSaved);

}  // namespace
