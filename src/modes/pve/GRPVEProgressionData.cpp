#include "modes/pve/GRPVEProgressionData.h"

#include "modes/events/IAchievements.h"
#include "modes/fightcards/IFightCards.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/rules/CampaignRoute.h"
#include "modes/pve/rules/CircuitTileCell.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "net/protocol/CampaignRecords.h"
#include "profile/PlayerInfoScript.h"

namespace {

constexpr std::string_view newLabelsKey = "QuestNewStatus-2.0";
constexpr char unlockQueueKey[] = "unlock_seq";

/// The keys that lead to an object of the tree. An empty path leads nowhere.
using Path = std::vector<std::string>;

Path GetPath(int difficulty, const LeagueData* league) {
    if (!league) return {};
    return {std::string(GetEnumName(league->QuestLine)), std::to_string(difficulty), league->ID};
}

Path GetPath(int difficulty, const QuestData* quest) {
    Path path = GetPath(difficulty, quest ? quest->League : nullptr);
    if (!path.empty()) path.push_back(quest->ID);
    return path;
}

Path GetQueuePath(std::string_view type) {
    return {unlockQueueKey, std::string(type)};
}

template <class Object>
Object* Find(Object& tree, const Path& path) {
    Object* node = path.empty() ? nullptr : &tree;
    for (const std::string& key : path) {
        auto* child = node ? node->if_contains(key) : nullptr;
        node = child ? child->if_object() : nullptr;
    }
    return node;
}

void Set(JsonObject& tree, const Path& path, std::string_view key, JsonValue value) {
    if (path.empty()) return;
    JsonObject* node = &tree;
    for (const std::string& step : path) {
        JsonValue& child = (*node)[step];
        node = child.is_object() ? &child.get_object() : &child.emplace_object();
    }
    (*node)[key] = std::move(value);
}

void Remove(JsonObject& tree, const Path& path, std::string_view key) {
    if (JsonObject* node = Find(tree, path)) node->stable_erase(key);
}

}  // namespace

JsonObject GRPVEProgressionData::ToDict() const {
    return {{newLabelsKey, NewLabelStatus}};
}

void GRPVEProgressionData::LoadFromDict(const JsonObject& section) {
    LastActiveQuest = QZUtils::LoadString(section, "LastActiveQuest", "");
    if (const JsonObject* labels = QZUtils::TryLoadDict(section, newLabelsKey)) NewLabelStatus = *labels;
}

void GRPVEProgressionData::DeserializePVEProgress(const PVEProgressRecord& progress) {
    ReadRecord(progress.current);
    MapNodePersistentStatus.ReadRecord(progress.lifetime);
    Neighbour<IFightCards>().OnProgressRead(progress.current);
    if (!progress.lastActiveQuest.empty()) LastActiveQuest = progress.lastActiveQuest.back();
    if (!progress.lastActiveQuestMain.empty()) LastActiveQuestMain = progress.lastActiveQuestMain.back();
}

void GRPVEProgressionData::AddQuestToCompList(int difficulty, const QuestData* quest, int star) {
    if (!quest || !quest->League) return;
    const LeagueData& league = *quest->League;
    const Unlocks unlocks = RecordResult(difficulty, quest, star);
    for (const QuestData* next : unlocks.quests) AddQuestToNewList(difficulty, next, NEW_LABEL_KEY);
    if (unlocks.nextDifficulty) {
        const LeagueData* book = LeagueDataManager::Instance().GetData(league.GetBookOrLeagueID(), AllowNull);
        AddLeagueToNewList(difficulty + 1, &league, NEW_LABEL_KEY);
        AddLeagueToNewList(difficulty + 1, book, NEW_DIFFICULTY_KEY);
        SetUnlockFeature(UNLOCK_DIFFICULTY_KEY, league.ID, std::to_string(difficulty + 1));
    }
    if (const LeagueData* next = unlocks.league) {
        AddLeagueToNewList(difficulty, next, NEW_LABEL_KEY);
        const bool opensBook = next->IsBook() && league.IsBook() && next->BookID != league.BookID;
        SetUnlockFeature(opensBook ? UNLOCK_BOOK_KEY : UNLOCK_LEAGUE_KEY, opensBook ? next->BookID : next->ID);
    }
    if (unlocks.dailyLeagueCleared) SetUnlockFeature(CLEAR_DAILY_LEAGUE_KEY, league.ID);
    Neighbour<IAchievements>().CheckLeagueProgressAchievement();
}

void GRPVEProgressionData::ProcessUnlocks(int difficulty, const QuestData* quest, int star) {
    if (!quest || !Campaign::IsLeagueActive(quest->League)) return;
    const bool isFirstWin = GetQuestStarCount(difficulty, quest) < 1;
    const bool hadAllStars = CircuitTileCell::CountCampaignStars(*this).IsFull();
    if (isFirstWin) AddQuestToNewList(difficulty, quest, CLEAR_FIRSTTIME_KEY);
    AddQuestToCompList(difficulty, quest, star);
    const bool hasLastStar = !hadAllStars && CircuitTileCell::CountCampaignStars(*this).IsFull();
    if (hasLastStar || (isFirstWin && quest == CampaignRoute::FindFinale()))
        SetUnlockFeature(CLEAR_CAMPAIGN_KEY, quest->ID);
}

void GRPVEProgressionData::AddQuestToNewList(int difficulty, const QuestData* quest, std::string_view flag) {
    Set(NewLabelStatus, GetPath(difficulty, quest), flag, 1);
}

void GRPVEProgressionData::RemoveQuestFromNewList(int difficulty, const QuestData* quest, std::string_view flag) {
    Remove(NewLabelStatus, GetPath(difficulty, quest), flag);
}

bool GRPVEProgressionData::IsQuestInNewList(int difficulty, const QuestData* quest, std::string_view flag) const {
    const JsonObject* flags = Find(NewLabelStatus, GetPath(difficulty, quest));
    return flags && flags->contains(flag);
}

void GRPVEProgressionData::AddLeagueToNewList(int difficulty, const LeagueData* league, std::string_view flag) {
    Set(NewLabelStatus, GetPath(difficulty, league), flag, 1);
}

void GRPVEProgressionData::RemoveLeagueFromNewList(int difficulty, const LeagueData* league, std::string_view flag) {
    Remove(NewLabelStatus, GetPath(difficulty, league), flag);
}

void GRPVEProgressionData::ClearAllFlagInLeague(std::string_view flag, int difficulty, const LeagueData* league) {
    if (!league) return;
    for (const QuestData* quest : league->GetQuests(difficulty)) RemoveQuestFromNewList(difficulty, quest, flag);
}

void GRPVEProgressionData::SetUnlockFeature(std::string_view type, std::string_view feature, std::string_view value) {
    Set(NewLabelStatus, GetQueuePath(type), feature, JsonValue(value));
}

std::optional<GRPVEProgressionData::UnlockFeature> GRPVEProgressionData::GetUnlockFeature(std::string_view type) const {
    const JsonObject* queue = Find(NewLabelStatus, GetQueuePath(type));
    if (!queue || queue->empty()) return std::nullopt;
    const std::string feature = queue->begin()->key();
    return UnlockFeature{feature, QZUtils::LoadString(*queue, feature, "")};
}

void GRPVEProgressionData::RemoveUnlockFeature(std::string_view type, std::string_view feature) {
    Remove(NewLabelStatus, GetQueuePath(type), feature);
}

bool GRPVEProgressionData::ClearAllUnlockFeatures(std::string_view type) {
    const bool hadAny = GetUnlockFeature(type).has_value();
    Remove(NewLabelStatus, {unlockQueueKey}, type);
    return hadAny;
}

void GRPVEProgressionData::ClearAllUnlockFeatures() {
    bool hadAny = false;
    for (const std::string_view type :
         {UNLOCK_BOOK_KEY, UNLOCK_LEAGUE_KEY, CLEAR_DAILY_LEAGUE_KEY, UNLOCK_DIFFICULTY_KEY, CLEAR_CAMPAIGN_KEY})
        hadAny |= ClearAllUnlockFeatures(type);
    if (hadAny) PlayerInfoScript::SaveGR();
}
