/*
 * Decides how much a player's deed counts for a point method, and puts the method into words.
 * Validate compares a deed with the condition and the two types; GetDescription translates the
 * same fields and fills them into the method's text. Groups hold pointers to methods read from
 * another table, which must therefore be there before the groups' rows are added. The regular and
 * the bonus groups share their row code and differ in their file.
 */
#include "modes/events/tables/RBEPointMethodData.h"

#include "core/tables/RowReferences.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "modes/events/rules/Deed.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"

TABLE(RBEPointMethodDataManager);
TABLE(RBEPointMethodGroupDataManager);
TABLE(RBEPointMethodGroupDataBonusManager);

namespace {

// Maps a condition to the text key of its heading. Several conditions may share a key, as "win"
// and "winFirstAttempt" do, and the names must match in case.
constexpr std::pair<std::string_view, std::string_view> kinds[] = {{"win", "!!MISSION_TYPE_VICTORY"},
                                                                   {"levelSS", "!!MISSION_TYPE_SS_LEVELUP"},
                                                                   {"gacha", "!!MISSION_TYPE_LOOT"},
                                                                   {"item", "!!MISSION_TYPE_USE_ITEM"},
                                                                   {"evo", "!!MISSION_TYPE_ENHANCE"},
                                                                   {"levelAbility", "!!MISSION_TYPE_MOVES"},
                                                                   {"ability", "!!MISSION_TYPE_MOVES_LEVELUP"},
                                                                   {"poster", "!!MISSION_TYPE_POSTERS"},
                                                                   {"factionJoin", "!!MISSION_TYPE_FACTION_JOIN"},
                                                                   {"factionBeg", "!!MISSION_TYPE_FACTION_BEG"},
                                                                   {"factionHelp", "!!MISSION_TYPE_FACTION_HELP"},
                                                                   {"Talent", "!!MISSION_TYPE_TALENT"},
                                                                   {"Rarity", "!!MISSION_TYPE_RARITY"},
                                                                   {"collectStars", "!!MISSION_TYPE_STARS"},
                                                                   {"winMaxStars", "!!MISSION_TYPE_STARS"},
                                                                   {"winFirstAttempt", "!!MISSION_TYPE_VICTORY"},
                                                                   {"block", "!!MISSION_TYPE_PIECES"},
                                                                   {"usePower", "!!MISSION_TYPE_POWERS"},
                                                                   {"usePowerCombo", "!!MISSION_TYPE_POWERS"},
                                                                   {"obtainItem", "!!MISSION_TYPE_LOOT"}};

std::string DescribeDifficulty(std::string_view difficulty) {
    if (difficulty == "normal") return QelLocalization::Get("!!MODE_NORMAL");
    if (difficulty == "hard") return QelLocalization::Get("!!MODE_HARD");
    return difficulty == "hell" ? QelLocalization::Get("!!MODE_HELL") : "";
}

// "Rarity_3" gives "3" as it stands, while "Color_red" looks up the text "!!CLASS_RED". Another
// prefix gives an empty text.
std::string DescribeWrestlers(std::string_view group) {
    constexpr std::string_view colour = "Color_", rarity = "Rarity_";
    if (group.starts_with(rarity)) return std::string(group.substr(rarity.size()));
    if (!group.starts_with(colour)) return "";
    return QelLocalization::Get("!!CLASS_" + ToUpper(group.substr(colour.size())), "");
}

std::string DescribeQuest(std::string_view questId) {
    // The id does not say which difficulty it belongs to, so the three quest tables are tried in
    // turn. The first that knows a league for it supplies both the name and the number.
    for (int difficulty = 0; difficulty <= 2; ++difficulty) {
        const QuestDataManager& quests = QuestDataManager::Of(difficulty);
        const std::string league = quests.GetLeagueNameByQuestID(questId);
        if (!league.empty())
            return fmt::format("{} #{}", QelLocalization::Get(league), quests.GetQuestNumberByQuestID(questId));
    }
    return "";
}

// An empty type sets no limit. Otherwise the type must be among those of the deed or, for a combo,
// be a number that its length reaches: "4" accepts a combo of 5 but not one of 3.
bool IsOfType(const Deed& deed, std::string_view type) {
    if (type.empty() || std::ranges::count(deed.types, type) > 0) return true;
    if (deed.comboLength == 0) return false;
    const std::optional<int> length = QZUtils::TryParseInvariant<int>(type);
    // An empty optional is not greater than 0, so the length is read only after it was parsed.
    return length > 0 && deed.comboLength >= *length;
}

}  // namespace

void RBEPointMethodData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "PointType", "");
    PointTypeDescription = QZUtils::LoadString(row, "PointTypeDescription", "");
    CompletionCondition = QZUtils::LoadString(row, "CompletionCondition", "");
    CompletionCount = QZUtils::LoadInt(row, "CompletionCount", 0);
    CompletionType1 = QZUtils::LoadString(row, "CompletionType1", "");
    CompletionType2 = QZUtils::LoadString(row, "CompletionType2", "");
    PointTypeLossIcon = QZUtils::LoadString(row, "PointTypeLossIcon", "");
    const int score = QZUtils::LoadInt(row, "Score", 0);
    // A score of 0 counts as not given: a row with Score 0 and BonusPoint 30 scores 30.
    Score = score != 0 ? score : QZUtils::LoadInt(row, "BonusPoint", 0);
    CompletionProgress = QZUtils::LoadInt(row, "CompletionProgress", 0);
}

// Gives how many times the deed counts, or 0 if it does not fit. Neither Score nor CompletionCount
// enters here, so the caller has to apply them.
int RBEPointMethodData::Validate(const Deed& deed) const {
    if (deed.condition != CompletionCondition) return 0;
    // A piece is reported once under each of its names, so a method must say which it counts.
    if (CompletionCondition == "block" && CompletionType1.empty()) return 0;
    // Both types must fit the same deed, and each may be met by any of its types, so their order
    // does not matter.
    return IsOfType(deed, CompletionType1) && IsOfType(deed, CompletionType2) ? deed.count : 0;
}

std::string RBEPointMethodData::GetDescription() const {
    // The values are passed by position, so the description texts depend on this order. One
    // without a wording is passed as an empty text and keeps its place.
    return FillText(PointTypeDescription, {CompletionConditionDisplay(), CompletionCount,
                                           ParseCompletionType(CompletionType1), ParseCompletionType(CompletionType2)});
}

// Gives the text key, not the translated text, and an empty view for a condition that is not
// listed.
std::string_view RBEPointMethodData::GetKind() const {
    const auto kind = std::ranges::find(kinds, CompletionCondition, [](const auto& each) { return each.first; });
    return kind == std::end(kinds) ? "" : kind->second;
}

// Conditions other than these five have no word of their own and give an empty text.
std::string RBEPointMethodData::CompletionConditionDisplay() const {
    if (CompletionCondition == "levelSS" || CompletionCondition == "levelAbility")
        return QelLocalization::Get("!!LEVEL");
    if (CompletionCondition == "Talent") return QelLocalization::Get("!!TALENT");
    if (CompletionCondition == "Rarity") return QelLocalization::Get("!!RARITY");
    return CompletionCondition == "win" ? QelLocalization::Get("!!WIN") : "";
}

// A type such as "difficulty:hard" is split into a kind and a value, and the kind picks the
// wording. Text without a colon is returned unchanged, so a combo length of "4" shows as "4". An
// unknown kind gives an empty text, and pieces after the second are ignored.
std::string RBEPointMethodData::ParseCompletionType(std::string_view type) {
    const std::vector<std::string> pieces = Split(type, ':');
    if (pieces.size() < 2) return std::string(type);
    const std::string& kind = pieces[0];
    const std::string& value = pieces[1];
    if (kind == "difficulty") return DescribeDifficulty(value);
    if (kind == "group") return DescribeWrestlers(value);
    if (kind == "league") return QelLocalization::Get(LeagueDataManager::Instance().GetLeagueNameByID(value));
    return kind == "quest" ? DescribeQuest(value) : "";
}

void RBEPointMethodGroupData::AddRow(const JsonObject& row) {
    const std::string id = QZUtils::LoadString(row, "PointType", "");
    // An id without a method adds nothing, so the list gets no null entries. The pointers do not
    // own the methods; they stay in the point method table.
    if (const auto* method = FindReferencedRow<RBEPointMethodDataManager>(*this, id)) MethodEntries.push_back(method);
}

RBEPointMethodGroupDataManager::RBEPointMethodGroupDataManager()
    : GroupedDataManager("db_RBEPointMethodGroupEvent.json") {
    // AddRow looks up methods while this table's rows are read, hence the dependency.
    AddDependency(RBEPointMethodDataManager::Instance());
}

// A class of its own gives the bonus groups a separate table, so an id found here is never mixed
// with the regular groups.
RBEPointMethodGroupDataBonusManager::RBEPointMethodGroupDataBonusManager()
    : GroupedDataManager("db_RBEPointMethodGroupBonus.json") {
    AddDependency(RBEPointMethodDataManager::Instance());
}
