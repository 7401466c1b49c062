#include "modes/pvp/PVPHubController.h"

#include "battle/GameStateData.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "engine/base/WhenDone.h"
#include "engine/routines/Waits.h"
#include "engine/storage/Preferences.h"
#include "modes/pve/tables/QuestData.h"
#include "modes/pvp/rules/StoredLineUp.h"
#include "modes/pvp/tables/PVPLeaderboardData.h"
#include "modes/pvp/tables/PVPRewardData.h"
#include "net/api/MessageHandlers.h"
#include "net/api/YKMultiplayer.h"
#include "net/protocol/FightRecords.h"
#include "net/transport/QZServerOp.h"
#include "profile/account/OfPlayer.h"
#include "profile/inventory/FreshNews.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/save/GRMultiplayerData.h"
#include "profile/save/Saved.h"
#include "profile/tables/Cells.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/UIManager.h"

GAME_FEATURE(PVPHubController);

namespace {

constexpr std::string_view lastLeagueKey = "__pvpLeaderboardData_ID";
constexpr std::string_view lastSeasonKey = "PVP_LAST_TOURNAMENT_START";

/// The player's league as of the last time that the server told it.
struct SavedLeague {
    static constexpr std::string_view saveKey = "TournamentData";

    std::string CurrentLeague = "Unranked";

    void Describe(WireFields& f) { f("CurrentLeague", CurrentLeague); }
};

/// The first tournament runs. One without an id only does if no other has one.
std::shared_ptr<PVPTournamentEntry> FindRunningTournament(const std::vector<JsonObject>& rows) {
    if (rows.empty()) return nullptr;
    const auto hasId = [](const JsonObject& row) { return !Cells::LoadText(row, "TournamentID").empty(); };
    const auto named = std::ranges::find_if(rows, hasId);
    return std::make_shared<PVPTournamentEntry>(named == rows.end() ? rows.front() : *named);
}

void OnTournaments(const TournamentsMessage& message) {
    const auto tournaments = PVPHubController::Instance();
    if (!tournaments) return;
    const auto running = FindRunningTournament(message.tournaments);
    const auto last = std::exchange(tournaments->ActiveTournament, running);
    // The record belongs to the tournament before.
    if (last && running && last->TournamentID != running->TournamentID) tournaments->Player.reset();
    tournaments->changed.Raise();
}
MESSAGE_HANDLER(OnTournaments);

void OnTournamentPlayer(const TournamentPlayerMessage& message) {
    const auto tournaments = PVPHubController::Instance();
    if (!tournaments || !FreshNews::IsFresh(message.type)) return;
    tournaments->Player = message.player;
    // The server may have given the player another name.
    if (!message.player.playerName.empty()) GRPlayerData::Current().MultiplayerPlayerName = message.player.playerName;
    std::string& league = tournaments->Player->leagueID;
    if (league.empty()) league = PVPLeaderboardData::unrankedId;
    Saved<SavedLeague>().CurrentLeague = league;
    tournaments->changed.Raise();
}
MESSAGE_HANDLER(OnTournamentPlayer);

void OnOpponents(const RequestOpponentsRequest::Reply& message) {
    const auto tournaments = PVPHubController::Instance();
    if (!tournaments) return;
    tournaments->RequestedOpponents = message.opponents;
    // Nobody can attack a player who has chosen no team.
    std::erase_if(tournaments->RequestedOpponents, [](const auto& opponent) { return opponent.wrestlerData.empty(); });
    tournaments->changed.Raise();
}
MESSAGE_HANDLER(OnOpponents);

void OnBattleLog(const GetBattleLogRequest::Reply& message) {
    const auto tournaments = PVPHubController::Instance();
    if (!tournaments || !FreshNews::IsFresh(message.type)) return;
    tournaments->BattleLog = FromWire<std::vector<GRBattleLogEntry>>(ToWire(message.entries));
    tournaments->changed.Raise();
}
MESSAGE_HANDLER(OnBattleLog);

void OnMatchCooldownCleared(const ClearMatchCooldownRequest::Reply&) {
    const auto tournaments = PVPHubController::Instance();
    if (!tournaments || !tournaments->Player) return;
    tournaments->Player->matchCooldown = 0;
    tournaments->changed.Raise();
}
MESSAGE_HANDLER(OnMatchCooldownCleared);

/// Whoever has entered a tournament before has a defence. Of others the server has no record.
bool IsNewcomer() {
    return Saved<GRMultiplayerData>().DefensiveSS.empty();
}

/// Runs the request and opens the screen if the server has agreed.
template <class Request>
void FetchAndOpen(const Request& request, std::string screen) {
    MakeOp(request, WhenDone([screen] { UIManager::Instance()->QueuePush(screen); }))->ExecuteBlocking();
}

SetDefenceRequest MakeDefenceRequest(const PVPHubController::LineUp& lineUp) {
    SetDefenceRequest request{.playerName = GRPlayerData::Current().MultiplayerPlayerName,
                              .talent = GRResourceData::SumTalent(lineUp)};
    for (const WrestlerPtr& wrestler : lineUp) {
        if (wrestler) request.wrestlerData.push_back(StoredLineUp::Write(*wrestler));
    }
    return request;
}

}  // namespace

Ref<PVPHubController> PVPHubController::Instance() {
    return GameFeatureManager::Find<PVPHubController>();
}

std::vector<GameFeature::LoadStep> PVPHubController::GetServerLoadSteps() {
    return {Callback<Completion>(this, &PVPHubController::FollowDefenders)};
}

void PVPHubController::FollowDefenders(Completion done) {
    sentDefence = ToWire(MakeDefenceRequest(Saved<GRMultiplayerData>().DefensiveSS));
    GRResourceData::Current().onWrestlerUpdated.Connect(this, &PVPHubController::OnWrestlerUpdated);
    done.Done();
}

void PVPHubController::OnWrestlerUpdated(const WrestlerPtr& wrestler) {
    const bool isDefender = std::ranges::count(Saved<GRMultiplayerData>().DefensiveSS, wrestler) > 0;
    if (isDefender && !resending.IsActive()) resending = StartRoutine(ResendDefence());
}

// Some servers keep the defenders as they were sent, and not as they are by now.
Routine PVPHubController::ResendDefence() {
    co_await NextFrame();  // One reply may change several defenders.
    if (GRPlayerData::Current().MultiplayerPlayerName.empty()) co_return;
    const SetDefenceRequest request = MakeDefenceRequest(Saved<GRMultiplayerData>().DefensiveSS);
    if (ToWire(request) == sentDefence) co_return;
    sentDefence = ToWire(request);
    MakeOp(request)->ExecuteQuietly();
}

void PVPHubController::EnterTournament(Completion entered) {
    StartRoutine(Enter(std::move(entered)));
}

Routine PVPHubController::Enter(Completion entered) {
    if (GetSecondsUntilTournamentEnd() == 0) {
        const auto tournaments = MakeOp(GetTournamentsRequest());
        co_await tournaments->SendAndBlock();
        if (!tournaments->succeeded) co_return entered.Fail();
    }
    if (!ActiveTournament) {
        SimplePopupController::PlayErrorSound();
        SimplePopupController::Instance()->ShowMessage("!!NO_ACTIVE_TOURN_TITLE", "!!NO_ACTIVE_TOURN_DESC");
        co_return entered.Fail();
    }

    auto player = MakeOp(GetTournamentPlayerRequest());
    player->tellsRefusal = false;
    if (!IsNewcomer()) co_await player->SendAndBlock();
    if (!player->succeeded) {
        const LineUp defence = IsNewcomer() ? GetDefaultDefence() : Saved<GRMultiplayerData>().DefensiveSS;
        Outcome stored = Outcome::Failed;
        co_await Answer([this, &defence](Completion done) { SetDefence(defence, done); }, &stored);
        if (stored != Outcome::Done) co_return entered.Fail();
    }
    const auto join = MakeOp(JoinTournamentRequest());
    co_await join->SendAndBlock();
    if (!join->succeeded) co_return entered.Fail();

    player = MakeOp(GetTournamentPlayerRequest());
    co_await player->SendAndBlock();
    if (!player->succeeded) co_return entered.Fail();
    const auto log = MakeOp(GetBattleLogRequest());
    co_await log->SendAndBlock();
    log->succeeded ? entered.Done() : entered.Fail();
}

void PVPHubController::OnClickLeaderboard() {
    UIManager::Instance()->QueuePush("frontEnd_pvp_leaderboard");
}

void PVPHubController::OnClickLeaderboardReward() {
    FetchAndOpen(GetTournamentPlayerRequest(), "frontEnd_pvp_leaderboard_rewards");
}

void PVPHubController::OnClickFameReward() {
    FetchAndOpen(GetTournamentPlayerRequest(), "frontEnd_pvp_milestone_rewards");
}

void PVPHubController::OnClickBattleLog() {
    FetchAndOpen(GetBattleLogRequest(), "frontEnd_pvp_battle_log");
}

void PVPHubController::SetDefence(const LineUp& lineUp, Completion stored) {
    const SetDefenceRequest request = MakeDefenceRequest(lineUp);
    sentDefence = ToWire(request);
    const auto op = MakeOp(request, [lineUp, stored](bool success, const JsonObject&) {
        if (!success) return stored.Fail();
        LineUp& defence = Saved<GRMultiplayerData>().DefensiveSS;
        defence = lineUp;
        std::erase(defence, nullptr);
        PlayerInfoScript::SaveGR();
        stored.Done();
    });
    op->ExecuteBlocking();
}

PVPHubController::LineUp PVPHubController::GetDefaultDefence() {
    const auto& roster = GRResourceData::Current().Wrestlers;
    LineUp defence(roster.begin(), roster.end());
    defence.resize(std::min<size_t>(defence.size(), GRMultiplayerData::maxTeamSize));
    return defence;
}

const PVPLeaderboardData& PVPHubController::GetLeague() const {
    const PVPLeaderboardDataManager& leagues = PVPLeaderboardDataManager::Instance();
    const std::string_view id = Player ? std::string_view(Player->leagueID) : PVPLeaderboardData::unrankedId;
    const PVPLeaderboardData* league = leagues.GetData(id, AllowNull);
    return league ? *league : leagues.GetLeagueFor(Player ? Player->rankpoint : 0);
}

std::vector<RewardEntry> PVPHubController::GetLeagueRewards(const PVPLeaderboardData& league) const {
    const PVPLeaderboardRewardData* rewards = ActiveTournament ? ActiveTournament->LeaderboardReward : nullptr;
    const PVPLeaderboardEntry* entry = rewards ? rewards->FindEntry(league.ID) : nullptr;
    return entry ? entry->RewardEntries : std::vector<RewardEntry>();
}

const PVPMilestoneRewardData* PVPHubController::GetMilestones() const {
    return ActiveTournament ? ActiveTournament->MilestoneReward : PVPMilestoneRewardDataManager::Instance().GetData(0);
}

int PVPHubController::GetPaidFame() const {
    return Player ? std::max(Player->fame, Player->fameLastMilestone) : 0;
}

int64_t PVPHubController::GetSecondsUntilTournamentEnd() const {
    return ActiveTournament ? ActiveTournament->GetSecondsUntilTournamentEnd() : 0;
}

int64_t PVPHubController::GetSecondsUntilNextMatch() const {
    return Player ? std::max<int64_t>(Player->matchCooldown / 1000 - QZUtils::EpochTime(), 0) : 0;
}

const PVPLeaderboardData* PVPHubController::GetLastShownLeague() {
    return PVPLeaderboardDataManager::Instance().GetData(Preferences::GetString(OfPlayer(lastLeagueKey)), AllowNull);
}

void PVPHubController::SetLastShownLeague(const PVPLeaderboardData& league) {
    Preferences::SetString(OfPlayer(lastLeagueKey), league.ID);
}

void PVPHubController::MarkSeasonSeen() const {
    if (ActiveTournament) Preferences::SetString(OfPlayer(lastSeasonKey), ActiveTournament->SeasonID);
}

// The cooldown comes with the player's record, which the hub fetches when he is back.
void PVPHubController::ApplyResult(const GRBattleReward& result) {
    RequestedOpponents.clear();
    if (Player) {
        const PVPLeaderboardDataManager& leagues = PVPLeaderboardDataManager::Instance();
        // A server may place its players by more than their points, and then only it knows the league.
        if (leagues.GetLeagueFor(Player->rankpoint).ID == Player->leagueID)
            Player->leagueID = leagues.GetLeagueFor(result.rankpoint).ID;
        Saved<SavedLeague>().CurrentLeague = Player->leagueID;
        Player->fame = result.famepoint;
        Player->rankpoint = result.rankpoint;
        Player->winStreak = result.winstreak;
        Player->winStreakResetTime = result.winstreakresettime;
    }
    changed.Raise();
}

std::optional<IPvp::Tournament> PVPHubController::GetActiveTournament() const {
    if (!ActiveTournament) return {};
    return Tournament{ActiveTournament->SeasonID,
                      ActiveTournament->TournamentID,
                      ActiveTournament->SeasonName,
                      ActiveTournament->BannerArt,
                      ActiveTournament->TournamentEndTime,
                      ActiveTournament->EventCarouselID,
                      ActiveTournament->AdvertisementTemplate,
                      ActiveTournament->LogoArt,
                      Preferences::GetString(OfPlayer(lastSeasonKey)) != ActiveTournament->SeasonID,
                      ActiveTournament->IsNewSeason};
}

std::optional<IPvp::Standing> PVPHubController::GetStanding() const {
    return Player ? std::optional(Standing{Player->rankpoint, Player->fame}) : std::nullopt;
}

void PVPHubController::RequestTournaments() {
    MakeOp(GetTournamentsRequest())->ExecuteQuietly();
}

void PVPHubController::RefreshTournamentAndStanding(Completion loaded) {
    StartRoutine(Refresh(std::move(loaded)));
}

Routine PVPHubController::Refresh(Completion loaded) {
    if (GetSecondsUntilTournamentEnd() == 0) co_await MakeOp(GetTournamentsRequest())->SendQuietly();
    if (ActiveTournament && !Player && !IsNewcomer()) co_await MakeOp(GetTournamentPlayerRequest())->SendQuietly();
    loaded.Done();
}

void PVPHubController::FindPrizes(std::function<bool(const RewardEntry&)> isWanted, std::function<void(Prize)> found) {
    StartRoutine(FindPrizesOnceLoaded(std::move(isWanted), std::move(found)));
}

Routine PVPHubController::FindPrizesOnceLoaded(std::function<bool(const RewardEntry&)> isWanted,
                                               std::function<void(Prize)> found) {
    co_await Answer([this](Completion loaded) { RefreshTournamentAndStanding(loaded); });
    if (!ActiveTournament) co_return;
    const auto holdsWanted = [&](const auto& entry) { return std::ranges::any_of(entry.RewardEntries, isWanted); };
    const Prize prize{.seasonName = QelLocalization::Get(ActiveTournament->SeasonName),
                      .secondsLeft = static_cast<int>(GetSecondsUntilTournamentEnd())};
    const int fame = Player ? Player->fame : 0;
    if (const PVPMilestoneRewardData* milestones = ActiveTournament->MilestoneReward) {
        for (const PVPMilestoneEntry& entry : milestones->MilestoneEntries) {
            if (entry.FamePointRequired <= GetPaidFame() || !holdsWanted(entry)) continue;
            Prize milestone = prize;
            milestone.famePoints = entry.FamePointRequired;
            milestone.missingFame = entry.FamePointRequired - fame;
            found(milestone);
            break;
        }
    }
    if (!ActiveTournament->LeaderboardReward) co_return;
    const int ownStart = GetLeague().RankPointRangeStart;
    for (const PVPLeaderboardEntry& entry : ActiveTournament->LeaderboardReward->LeaderboardEntries) {
        if (entry.LeaderboardLeague->RankPointRangeStart < ownStart || !holdsWanted(entry)) continue;
        Prize league = prize;
        league.leagueId = entry.LeaderboardLeague->ID;
        league.leagueName = QelLocalization::Get(entry.LeaderboardLeague->LeagueName);
        found(league);
        break;
    }
}

void PVPHubController::OpenPageNext(MenuType page) {
    pageToOpen = page;
    changed.Raise();
}

void PVPHubController::ShowReward(std::string_view leagueId, int famePoints) {
    const bool isLeague = !leagueId.empty();
    UIManager::Instance()->QueuePush(isLeague ? "frontEnd_pvp_leaderboard_rewards" : "frontEnd_pvp_milestone_rewards",
                                     ScreenInfo().Add("league", std::string(leagueId)).Add("fame", famePoints));
}
