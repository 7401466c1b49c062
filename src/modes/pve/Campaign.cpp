#include "modes/pve/Campaign.h"

#include "core/params/MiscParams.h"
#include "core/text/QelLocalization.h"
#include "loot/RewardEvents.h"
#include "loot/rules/RewardRecords.h"
#include "modes/fightcards/IFightCards.h"
#include "modes/pve/GRPVEProgressionData.h"
#include "modes/pve/QuestMatch.h"
#include "modes/pve/QuestScreens.h"
#include "modes/pve/rules/CampaignAccess.h"
#include "modes/pve/rules/CampaignRoute.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "net/api/MessageHandlers.h"
#include "net/protocol/CampaignRecords.h"
#include "net/transport/QZServerOp.h"
#include "profile/save/Saved.h"
#include "profile/tables/CurrencyData.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIManager.h"

namespace {

int GetDifficulty() {
    return GRPlayerData::Current().GameDifficulty;
}

void OnPVEProgress(const PVEProgressMessage& message) {
    if (message.progress) Campaign::Progress().DeserializePVEProgress(*message.progress);
}
MESSAGE_HANDLER(OnPVEProgress);

template <class Request>
Request MakeRequestAbout(const QuestData& quest) {
    Request request;
    request.questId = quest.ID;
    if (quest.League) request.leagueId = quest.League->ID;
    if (quest.League && quest.League->IsBook()) request.bookId = quest.League->BookID;
    return request;
}

Routine LoadProgress(Completion loaded) {
    const auto op = MakeOp(GetPVEProgressRequest());
    co_await op->SendAndBlock();
    op->succeeded ? loaded.Done() : loaded.Fail();
}

Routine RefreshLimit(RefreshPVELimitRequest request, Completion refreshed) {
    const auto op = MakeOp(request);
    co_await op->SendAndBlock();
    if (!op->succeeded) co_return refreshed.Fail();
    co_await LoadProgress(refreshed);
}

/// Some servers tell the rank XP as a bare number.
std::vector<RewardEntry> ReadSkipped(const JsonArray& match) {
    std::vector<RewardEntry> rewards = RewardRecords::ReadAll(std::span(match.data(), match.size()));
    for (const JsonValue& xp : match) {
        if (xp.is_number()) rewards.emplace_back(CurrencyIds::PlayerRankXP, FromWire<int>(xp));
    }
    return rewards;
}

/// Where somebody goes on who has won the main road at every difficulty: the first quest that still has stars to win,
/// side roads included, or else the last one that can be won now, since that pays best.
const QuestData* FindMatchAfterFinale() {
    const GRPVEProgressionData& progress = Campaign::Progress();
    const std::vector<const LeagueData*> leagues = CampaignRoute::GetChainFrom(QuestData::FIRST_QUEST_ID);
    const QuestData* last = CampaignRoute::FindFinale();
    for (int difficulty = 0; difficulty < LeagueDifficulties::count; ++difficulty) {
        for (const LeagueData* league : leagues) {
            for (const QuestData* quest : league->GetQuests(difficulty)) {
                const auto limit = progress.GetLimitedPlayInfo(difficulty, quest);
                if (!progress.IsQuestUnlocked(difficulty, quest) || (limit && limit->remaining < 1)) continue;
                if (progress.GetQuestStarCount(difficulty, quest) < MiscParams::QuestResultStarCount()) return quest;
                last = quest;
            }
        }
    }
    return last;
}

Routine Skip(SimulateMatchRequest request, const QuestData* quest, Callback<const std::vector<RewardEntry>&> skipped) {
    const auto op = MakeOp(request);
    co_await op->SendAndBlock();
    if (!op->succeeded) co_return;
    Campaign::Progress().EarnedFactionXP = op->reply.factionXP;
    Campaign::Progress().ProcessUnlocks(quest->Difficulty, quest, MiscParams::QuestResultStarCount());
    if (quest->ReplayLimit > 0 || quest->League->IsFightCard) co_await LoadProgress(Completion());
    std::vector<RewardEntry> rewards;
    for (const JsonArray& match : op->reply.rewards) {
        const std::vector<RewardEntry> ofMatch = ReadSkipped(match);
        Analytics::UpdateSimBattleResult(ofMatch);
        rewards.insert(rewards.end(), ofMatch.begin(), ofMatch.end());
    }
    Analytics::TrackSimBattle(GRResourceData::Current().OnGoingTransactionID);
    skipped(rewards);
}

}  // namespace

GRPVEProgressionData& Campaign::Progress() {
    return Saved<GRPVEProgressionData>();
}

std::string& Campaign::LastActiveQuest() {
    return Progress().LastActiveQuest;
}

void Campaign::RecordResult(const QuestData* quest, int stars) {
    if (quest) Progress().AddQuestToCompList(quest->Difficulty, quest, stars);
}

void Campaign::UnlockLeague(const LeagueData* league) {
    Progress().AddUnlockedLeague(0, league);
}

void Campaign::RefreshPVEProgress(Completion loaded) {
    PlayerInfoScript::Instance()->StartRoutine(LoadProgress(std::move(loaded)));
}

void Campaign::RefreshPVELimitByHC(const QuestData& quest, Completion refreshed) {
    auto request = MakeRequestAbout<RefreshPVELimitRequest>(quest);
    request.difficulty = LeagueDifficulties::names[quest.Difficulty];
    GRResourceData::Current().OnGoingTransactionSubType = quest.ID;
    PlayerInfoScript::Instance()->StartRoutine(RefreshLimit(request, std::move(refreshed)));
}

bool Campaign::CanSkip(const QuestData& quest) {
    return CampaignAccess::CanSkip(quest, Progress(), Progress().MapNodePersistentStatus);
}

void Campaign::SimulateMatch(const QuestData& quest, int count, Callback<const std::vector<RewardEntry>&> skipped) {
    auto request = MakeRequestAbout<SimulateMatchRequest>(quest);
    request.difficulty = quest.Difficulty;
    request.matchCount = count;
    // The opponents of a fight card are as strong as the line-up that the player has locked into it.
    request.totalOpponentTalent = GRResourceData::SumTalent(QuestScreens::GetOpponents(quest));
    GRResourceData::Current().OnGoingTransactionSubType = quest.ID;
    PlayerInfoScript::Instance()->StartRoutine(Skip(request, &quest, std::move(skipped)));
}

const QuestData* Campaign::FindQuest(std::string_view questId) {
    return QuestDataManager::GetDataWithDifficulty(questId, GetDifficulty());
}

Campaign::QuestReward Campaign::GetQuestReward(std::string_view questId) {
    const QuestData* quest = QuestDataManager::GetDataWithDifficulty(questId, 0);
    if (!quest) return {};
    const RewardEntry prize = quest->GuaranteedDrop.value_or(RewardEntry());
    return {prize.GetItemID(), prize.Amount, quest->XPReward};
}

bool Campaign::IsLeagueActive(const LeagueData* league) {
    if (!league || !league->IsActive()) return false;
    return league->ID != LeagueData::tutorialLeagueId || !Neighbour<ITutorial>().IsFTUEComplete();
}

const LeagueData* Campaign::FindFurthestLeague(int difficulty) {
    const bool isInTutorial = !Neighbour<ITutorial>().IsFTUEComplete();
    return Progress().FindFurthestLeague(difficulty,
                                         isInTutorial ? QuestData::FIRST_FTUE_QUEST_ID : QuestData::FIRST_QUEST_ID);
}

const QuestData* Campaign::FindFurthestQuest(const LeagueData* league) {
    return Progress().FindFurthestQuest(league ? GetDifficulty() : 0, league ? league : FindFurthestLeague(0));
}

const QuestData* Campaign::FindNextMatch() {
    const GRPVEProgressionData& progress = Progress();
    const QuestData* furthest = FindFurthestQuest();
    if (progress.GetQuestStarCount(0, furthest) < 1) return furthest;
    for (int difficulty = 1; LeagueDifficulties::IsDifficultyOpen(difficulty, QuestLineEnum::Main); ++difficulty) {
        for (const LeagueData* league : CampaignRoute::GetChainFrom(QuestData::FIRST_QUEST_ID)) {
            const QuestData* quest = progress.FindFurthestQuest(difficulty, league);
            const bool isOpen = progress.IsQuestUnlocked(difficulty, quest);
            if (isOpen && progress.GetQuestStarCount(difficulty, quest) < 1) return quest;
        }
    }
    return FindMatchAfterFinale();
}

void Campaign::SelectDifficulty(int difficulty) {
    GRPlayerData& player = GRPlayerData::Current();
    player.GameDifficulty = player.SelectedDifficulty = difficulty;
}

std::string Campaign::GetDifficultyName(int difficulty) {
    return QelLocalization::Get(std::array{"!!MODE_NORMAL", "!!MODE_HARD", "!!MODE_HELL"}.at(difficulty));
}

bool Campaign::IsRatingRequestRequired() {
    const QuestData* first = QuestDataManager::GetDataWithDifficulty(QuestData::FIRST_QUEST_ID, 0);
    const QuestData* boss = first && first->League ? first->League->GetBossQuest(0) : nullptr;
    if (Progress().GetQuestStarCount(0, boss) < 1) return false;
    const LeagueData* next = LeagueDataManager::Instance().GetData(boss->UnlockLeagueID, AllowNull);
    return next && Progress().LeagueQuestCompRate(0, next).CurrentStars > 0;
}

void Campaign::StageQuest(const QuestData& quest, std::shared_ptr<MatchKind> kind) {
    SelectDifficulty(quest.Difficulty);
    GameStateData& battle = GameStateData::Current();
    battle.SetActiveQuest(quest.ToBattleQuest());
    const bool isOnCard = quest.League && quest.League->IsFightCard;
    if (!kind) kind = isOnCard ? Neighbour<IFightCards>().MakeMatch(quest) : std::make_shared<QuestMatch>(quest);
    battle.Kind = std::move(kind);
    battle.ActiveQuestBonus = quest.League ? quest.League->GetBonusStatus().type : QuestBonusType::None;
    battle.OpponentWrestlers = {};
    if (isOnCard) {
        std::ranges::copy(Neighbour<IFightCards>().GetMatch(quest.League->ID, quest.ID).opponents,
                          battle.OpponentWrestlers.begin());
    } else if (const auto waves = quest.BuildWaves(); !waves.empty()) {
        std::ranges::copy(waves[0], battle.OpponentWrestlers.begin());
    }
    battle.OpponentWrestler = battle.OpponentWrestlers[0];
    battle.NextQuests.clear();
    for (const QuestData* next : CampaignRoute::GetNextQuests(quest)) battle.NextQuests.push_back(next->ID);
}

const QuestData* Campaign::GetActiveQuest() {
    const std::optional<BattleQuest>& quest = GameStateData::Current().CurrentActiveQuest;
    return quest ? FindQuest(quest->ID) : nullptr;
}

std::optional<int> Campaign::GetActiveQuestTeamSize() {
    const std::optional<BattleQuest>& quest = GameStateData::Current().CurrentActiveQuest;
    return quest ? std::optional(quest->format.playerTeamSize) : std::nullopt;
}

bool Campaign::IsActiveQuestOneOnOne() {
    const GameStateData& battle = GameStateData::Current();
    return battle.CurrentActiveQuest && battle.GetMatchType().EqualsWaveMatchup(1, 1, battle.CurrentWave);
}

void Campaign::OnQuestStarted(std::string_view questId) {
    const QuestData* quest = FindQuest(questId);
    if (!quest) return;
    GRPVEProgressionData& progress = Progress();
    progress.AddQuestToCompList(quest->Difficulty, quest, 0);
    progress.RemoveQuestFromNewList(quest->Difficulty, quest, GRPVEProgressionData::NEW_LABEL_KEY);
    progress.RemoveLeagueFromNewList(quest->Difficulty, quest->League, GRPVEProgressionData::NEW_LABEL_KEY);
    progress.LastActiveQuest = quest->ID;
}

void Campaign::ProcessUnlocks(std::string_view questId, int stars) {
    const QuestData* quest = FindQuest(questId);
    if (!quest || !IsLeagueActive(quest->League)) return;
    GRPVEProgressionData& progress = Progress();
    progress.ProcessUnlocks(quest->Difficulty, quest, stars);
    // The tutorial names quests that no path of a map leads to.
    for (const std::string& nextId : GameStateData::Current().NextQuests)
        progress.AddQuestToCompList(quest->Difficulty, FindQuest(nextId), QuestStatus::neverPlayed);
    if (!quest->League->IsFightCard) progress.WonQuestInLastPVEBattle = quest->ID;
}

void Campaign::ReturnToModeSelect() {
    const Ref<UIManager> screens = UIManager::Instance();
    const Ref<UIScreen> modeSelect = screens->GetScreen(modeSelectName);
    if (!modeSelect) {
        const QuestData* last = FindQuest(LastActiveQuest());
        const LeagueData* league = last ? last->League : nullptr;
        screens->QueuePop();
        return QuestScreens::OpenLeagueList(league && league->QuestLine == QuestLineEnum::Event, league);
    }
    for (int index = 0; screens->GetScreen(index) != modeSelect; ++index)
        screens->QueuePopOf(*screens->GetScreen(index));
}
