#include "social/feud/FactionFeudManager.h"

#include "core/gates/FeatureSwitches.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "engine/base/Tolerating.h"
#include "frontend/navigation/TabBar.h"
#include "modes/lineup/tables/FightCardSlotTemplateData.h"
#include "net/api/MessageHandlers.h"
#include "profile/PlayerInfoScript.h"
#include "profile/inventory/FreshNews.h"
#include "social/factions/AllianceManager.h"
#include "social/factions/FactionEvents.h"
#include "social/factions/LoadForMembers.h"
#include "social/feud/tables/FactionFeudTrophyData.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/notices/UIScreenNoticeNode.h"
#include "ui/framework/overlays/ToastController.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIManager.h"

GAME_FEATURE(FactionFeudManager);

namespace {

void OnFeudState(const FeudStateMessage& message) {
    const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
    if (!feuds) return;
    // Newer pushes lack the line-ups, which only the player himself changes.
    feuds->SetState(FreshNews::IsFresh(message.type) ? message : FeudStateMessage{.roster = message.roster});
}
MESSAGE_HANDLER(OnFeudState);

/// It shows how a brawl or a feud has ended.
constexpr char resultShow[] = "frontEnd_factionFeud_warAnims";

std::string_view GetKey(FeudShow show) {
    return feudShowKeys[static_cast<size_t>(show)];
}

/// What cannot be read, and what comes after it, is left at its default.
std::shared_ptr<const FactionFeudData> ReadFeud(const JsonObject& row) {
    const auto feud = std::make_shared<FactionFeudData>();
    Guarded(nullptr, "Reading the server's feud", [&] { feud->Read(row); });
    return feud;
}

FeudMatchupPtr ReadPendingTeam(const JsonObject& lineupsByMember) {
    const Ref<AllianceManager> factions = AllianceManager::Instance();
    const auto team = std::make_shared<FactionFeudMatchup>();
    for (const auto& [id, json] : lineupsByMember) {
        const AllianceUserPtr user = factions ? factions->GetAllianceUserData(id) : nullptr;
        std::vector<FeudLineupRecord> lineups;
        Tolerating("A member's line-ups", [&] { lineups = FromWire<decltype(lineups)>(json); });
        team->members.push_back(
            {.ID = id, .name = user ? user->Name : "", .lineups = {lineups.begin(), lineups.end()}});
    }
    return team;
}

std::vector<std::vector<std::string>> ReadRoster(const FeudRosterRecord& roster) {
    std::vector<std::vector<std::string>> groupIds;
    for (const std::vector<std::string>& wrestlerIds : roster.wrestlerIds) {
        groupIds.emplace_back();
        for (const std::string& id : wrestlerIds) {
            const WrestlerData* form = WrestlerDataManager::Instance().GetData(id, AllowNull);
            groupIds.back().push_back(form ? form->SSGroupID : "");
        }
    }
    return groupIds;
}

FeudMatchupPtr ApplyProgress(const FeudMatchupPtr& team, const JsonObject& progress, bool isOpponent) {
    if (!team || team->brawlID.empty()) return team;
    const auto changed = std::make_shared<FactionFeudMatchup>(*team);
    changed->ApplyProgress(progress, isOpponent);
    return changed;
}

std::string GetBrawlId(const FeudMatchupPtr& team) {
    return team ? team->brawlID : "";
}

const std::string& GetPlayerId() {
    return GRPlayerData::Current().ID;
}

AlliancePtr GetPlayerFaction() {
    const Ref<AllianceManager> factions = AllianceManager::Instance();
    return factions ? factions->GetPlayerAlliance() : nullptr;
}

int CountSeconds(TimeSpan time) {
    return std::max(static_cast<int>(std::chrono::floor<std::chrono::seconds>(time).count()), 0);
}

}  // namespace

bool FactionFeudManager::IsFeatureActive() {
    return FeatureSwitches::FactionWars_r14_Active();
}

std::vector<GameFeature::LoadStep> FactionFeudManager::GetServerLoadSteps() {
    return {LoadForMembers<GetFeudStateRequest>()};
}

void FactionFeudManager::OnEnable() {
    GameFeature::OnEnable();
    if (const Ref<AllianceManager> factions = AllianceManager::Instance())
        factions->membershipChanged.Connect(this, &FactionFeudManager::OnMembershipChanged);
    StartRoutine(Watch());
}

// The server tells of every change, but a message may be lost, and the phases of a feud begin without one.
Routine FactionFeudManager::Watch() {
    constexpr int secondsBetweenTries = 5;
    for (int secondsOutOfDate = 0;;) {
        co_await RealSeconds(1);
        if (!PlayerInfoScript::IsReady()) continue;
        if (GetState() != shownState) {
            // For somebody who has lost his faction, it goes on without him.
            if (GetState() == State::Inactive && shownState != State::Upcoming && GetPlayerFaction())
                ToastController::ShowNews(QelLocalization::Get("!!FF_MSG_FEUD_ENDED"), resultShow);
            shownState = GetState();
            if (shownState == State::Inactive) KeepResult();
            changed.Raise();
            // With a feud, new scores begin.
            Refresh();
        }
        if (!IsOutOfDate()) {
            secondsOutOfDate = 0;
        } else if (secondsOutOfDate++ % secondsBetweenTries == 0) {
            Refresh();
        }
    }
}

/// By now the server must have something new to tell. It may also have told it while nobody could hear.
bool FactionFeudManager::IsOutOfDate() const {
    constexpr std::chrono::seconds longestSearch{10};
    constexpr std::chrono::minutes longestSilence{1};
    const DateTime now = QZUtils::ServerTimeUtc();
    if (!feud) return false;
    if (opponentTeam && now >= opponentTeam->endTime) return true;
    if (team && !opponentTeam && now >= team->searchStartTime + longestSearch) return true;
    return now >= newsTime + longestSilence;
}

// The teams and the scores were those of the former faction.
void FactionFeudManager::OnMembershipChanged() {
    team = opponentTeam = pendingTeam = previousTeam = previousOpponentTeam = nullptr;
    // What the new faction has not scored yet, the server may leave out.
    memberLeaderboard.clear();
    factionWarScore = playerWarScore = 0;
    lastResult = {};
    Refresh();
}

// If the answer is lost, `Watch` asks again.
void FactionFeudManager::Refresh() {
    ForgetNewsTime();
    if (refresh && refresh->IsPending()) return;
    refresh = MakeOp(GetFeudStateRequest());
    refresh->ExecuteQuietly();
}

void FactionFeudManager::SetState(const FeudStateMessage& news) {
    const bool wasIn = IsPlayerTeamSet();
    const FeudMatchupPtr oldTeam = team;
    newsTime = QZUtils::ServerTimeUtc();
    if (news.previousFeud && !news.previousFeud->empty()) previousFeud = ReadFeud(*news.previousFeud);
    if (news.feud && !news.feud->empty()) feud = ReadFeud(*news.feud);
    if (!feud) feud = previousFeud;
    if (news.roster) roster = ReadRoster(*news.roster);
    if (news.pendingTeam) pendingTeam = *news.pendingTeam ? ReadPendingTeam(**news.pendingTeam) : nullptr;
    SetTeam(team, Side::Own, news.currentTeam);
    SetTeam(opponentTeam, Side::Other, news.opponentTeam);
    SetTeam(previousTeam, Side::Own, news.previousTeam);
    SetTeam(previousOpponentTeam, Side::Other, news.previousOpponentTeam);
    if (news.progress) {
        team = ApplyProgress(team, *news.progress, false);
        opponentTeam = ApplyProgress(opponentTeam, *news.progress, true);
    }
    // A brawl that does not run any more is over, even if the server still names its teams.
    if (team && opponentTeam && !team->isActive) team = opponentTeam = nullptr;
    SetStandings(news);

    RefreshFeudRoster();
    TellOfNews(oldTeam, wasIn);
    EndWhatIsDecided();
    CheckAndDisplayFactionFeudStartNotification();
    changed.Raise();
}

void FactionFeudManager::SetTeam(FeudMatchupPtr& place, Side side,
                                 const std::optional<std::optional<FeudTeamRecord>>& news) const {
    if (!news) return;
    const bool isThere = feud && *news && !(*news)->memberIds.empty();
    // The player may have changed his faction since the server wrote this.
    const AlliancePtr faction = GetPlayerFaction();
    if (isThere && side == Side::Own && (!faction || (*news)->factionId != faction->ID)) return;
    place = isThere ? std::make_shared<const FactionFeudMatchup>(**news, *feud) : nullptr;
}

void FactionFeudManager::SetStandings(const FeudStateMessage& news) {
    const bool isOpen = GetState() != State::Inactive && GetState() != State::Upcoming;
    // An empty list of members says nothing, so those of the last feud must go before.
    if (isOpen && std::exchange(scoredFeud, feud->ID) != feud->ID) memberLeaderboard.clear();
    const auto& factions = isOpen ? news.factionStandings : news.previousFactionStandings;
    const auto& members = isOpen ? news.memberStandings : news.previousMemberStandings;
    if (factions) leaderboard = *factions;
    std::erase_if(leaderboard, [](const FactionFeudLeaderboardEntryData& entry) { return entry.score <= 0; });
    // Some servers give the same rank to factions that are level, but each has a place of its own.
    for (size_t i = 0; i < leaderboard.size(); ++i) leaderboard[i].rank = static_cast<int>(i + 1);
    if (members && !members->empty()) memberLeaderboard = *members;
    constexpr int unknown = -1;
    if (news.factionWarScore.value_or(unknown) != unknown) factionWarScore = *news.factionWarScore;
    if (news.playerWarScore.value_or(unknown) != unknown) playerWarScore = *news.playerWarScore;
    if (!isOpen && factions) KeepResult();
}

// The standings of the next feud will replace these.
void FactionFeudManager::KeepResult() {
    const auto& ended = GetState() == State::Inactive ? feud : previousFeud;
    if (ended) lastResult = {ended, leaderboard, GetMyFactionRank(), playerWarScore};
}

/// Not every server sees by itself that a line-up or a whole team is beaten.
void FactionFeudManager::EndWhatIsDecided() {
    if (!team || !opponentTeam) return;
    if (const FactionFeudMember* claimed = GetClaimedMember()) {
        const FactionFeudMember::Lineup& target = *claimed->FindLineupClaimedBy(GetPlayerId());
        const FactionFeudMember player = GetPlayerRoster();
        const FactionFeudMember::Lineup* own = player.FindLineup(target.claim->lineupId);
        if (target.IsDefeated() || (own && own->IsDefeated())) ReleaseClaim();
    }
    const bool hasWon = opponentTeam->IsDefeated();
    if (!hasWon && !team->IsDefeated()) return;
    if (std::exchange(decidedBrawl, team->brawlID) != team->brawlID)
        MakeChange(EndBrawlRequest{hasWon})->ExecuteQuietly();
}

void FactionFeudManager::TellOfNews(const FeudMatchupPtr& oldTeam, bool wasIn) const {
    const std::string oldBrawl = GetBrawlId(oldTeam), brawl = GetBrawlId(team);
    const bool hasFoundRivals = oldTeam && oldBrawl.empty() && !brawl.empty();
    if (hasFoundRivals && !feud->Name.empty()) Analytics::TrackAllianceDataV2("join_war");
    // The hub presents all this itself.
    if (UIManager::Instance() && UIManager::Instance()->IsOpen("frontEnd_factionFeud")) return;
    if (hasFoundRivals && IsPlayerTeamSet())
        ToastController::ShowNews(QelLocalization::Get("!!FF_MSG_MATCH_FOUND"), resultShow);
    if (wasIn && !oldBrawl.empty() && oldBrawl != brawl)
        ToastController::ShowNews(QelLocalization::Get("!!FF_MSG_BRAWL_ENDED"), resultShow);
}

FactionFeudManager::State FactionFeudManager::GetState() const {
    const DateTime now = QZUtils::ServerTimeUtc();
    if (!feud || !GetPlayerFaction() || now >= feud->endTime) return State::Inactive;
    if (now < feud->startTime) return State::Upcoming;
    if (!team) return State::Active;
    return opponentTeam ? State::Brawling : State::Searching;
}

bool FactionFeudManager::IsPlayerTeamSet() const {
    const FeudMatchupPtr& joined = team ? team : pendingTeam;
    return joined && joined->GetMemberByID(GetPlayerId());
}

const FactionFeudMember* FactionFeudManager::GetClaimedMember() const {
    return opponentTeam ? opponentTeam->GetClaimedMemberByMemberId(GetPlayerId()) : nullptr;
}

void FactionFeudManager::ReleaseClaim() {
    const FactionFeudMember* member = GetClaimedMember();
    if (!member) return;
    MakeChange(ReleaseOpponentRequest{member->ID, member->FindLineupClaimedBy(GetPlayerId())->id})->ExecuteQuietly();
}

FactionFeudMember FactionFeudManager::GetPlayerRoster() const {
    FactionFeudMember player;
    player.ID = GetPlayerId();
    player.name = GRPlayerData::Current().MultiplayerPlayerName;
    const FactionFeudMember* inTeam = team ? team->GetMemberByID(player.ID) : nullptr;
    if (inTeam) player.warScore = inTeam->warScore;
    for (size_t slot = 0; feud && slot < feud->slots.size(); ++slot) {
        FactionFeudMember::Lineup& lineup = player.lineups.emplace_back();
        if (inTeam && slot < inTeam->lineups.size()) lineup.id = inTeam->lineups[slot].id;
        lineup.wrestlers.resize(static_cast<size_t>(feud->slots[slot]->SlotCount));
        if (slot >= roster.size()) continue;
        const size_t places = std::min(lineup.wrestlers.size(), roster[slot].size());
        for (size_t place = 0; place < places; ++place)
            lineup.wrestlers[place] = GRResourceData::Current().GetWrestlerBySSGroupID(roster[slot][place]);
    }
    return player;
}

int FactionFeudManager::GetMyFactionRank() const {
    const AlliancePtr faction = GetPlayerFaction();
    const auto own =
        std::ranges::find(leaderboard, faction ? faction->Name : "", &FactionFeudLeaderboardEntryData::name);
    return own == leaderboard.end() ? -1 : own->rank;
}

// Once the next feud is announced, the last one matters only to those who have scored in it.
bool FactionFeudManager::HasUnseenResult() const {
    const bool isOfInterest = lastResult.playerScore > 0 || GetState() == State::Inactive;
    return isOfInterest && lastResult.rank > 0 && !HasSeen(Show::FeudEnd, lastResult.feud->ID);
}

int FactionFeudManager::GetSearchSeconds() const {
    return team ? CountSeconds(QZUtils::ServerTimeUtc() - team->searchStartTime) : 0;
}

int FactionFeudManager::GetBrawlSecondsLeft() const {
    return opponentTeam ? CountSeconds(opponentTeam->endTime - QZUtils::ServerTimeUtc()) : 0;
}

bool FactionFeudManager::HasSeen(Show show, std::string_view id) {
    const JsonValue* flag = GRPlayerData::Current().Social.feudSeenFlags.if_contains(GetKey(show));
    const JsonObject* seen = flag ? flag->if_object() : nullptr;
    return seen && QZUtils::LoadBool(*seen, id, false);
}

// A brawl or a feud never comes back, so only the last one is kept.
void FactionFeudManager::MarkSeen(Show show, std::string_view id) {
    if (HasSeen(show, id)) return;
    GRPlayerData::Current().Social.feudSeenFlags[GetKey(show)] = JsonObject{{id, true}};
    PlayerInfoScript::SaveGR();
}

void FactionFeudManager::SaveRoster(const std::vector<WrestlerPtr>& places, Completion saved) {
    SaveFeudRosterRequest request{.feudId = feud ? feud->ID : ""};
    auto place = places.begin();
    for (const FightCardSlotTemplateData* slot : feud ? feud->slots : decltype(feud->slots)()) {
        std::vector<std::string>& ids = request.wrestlerIds.emplace_back();
        for (int i = 0; slot && i < slot->SlotCount && place != places.end(); ++i, ++place) {
            ids.push_back(*place ? (*place)->Form->ID : "");
            request.totalTalent += *place ? (*place)->Talent() : 0;
        }
    }
    MakeChange(request, std::move(saved))->ExecuteBlocking();
}

void FactionFeudManager::OpenHub(std::string routing) {
    if (opening.IsActive() || !GetPlayerFaction() || Neighbour<ITutorial>().IsAnyTutorialActive()) return;
    opening = StartRoutine(PushHub(std::move(routing)));
}

Routine FactionFeudManager::PushHub(std::string routing) {
    const auto op = MakeOp(GetFeudStateRequest());
    co_await op->SendAndBlock();
    const Ref<FactionFeudManager> feuds = Instance();
    if (!op->succeeded || !feuds) co_return;
    const bool hasHub = feuds->GetState() != State::Inactive;
    UIManager::Instance()->QueuePush(hasHub ? "frontEnd_factionFeud" : "frontEnd_factionfeud_leaderboard",
                                     ScreenInfo().Add("routing", std::move(routing)));
}

bool FactionFeudManager::HasFeud() const {
    return feud && feud->endTime > QZUtils::ServerTimeUtc();
}

std::optional<int> FactionFeudManager::GetFeudConsumableLimit() const {
    return feud ? std::optional(feud->consumableLimit) : std::nullopt;
}

std::vector<SlotBucket> FactionFeudManager::GetFeudSlotBuckets() const {
    std::vector<SlotBucket> buckets;
    const FactionFeudMember player = GetPlayerRoster();
    for (size_t slot = 0; slot < player.lineups.size(); ++slot)
        buckets.push_back({feud->slots[slot]->BonusIDs, player.lineups[slot].wrestlers});
    return buckets;
}

std::string FactionFeudManager::GetTrophyBoostText() const {
    const AlliancePtr faction = GetPlayerFaction();
    const FactionFeudTrophyData* trophy =
        faction ? FactionFeudTrophyDataManager::Instance().GetData(faction->FactionFeudTrophy, AllowNull) : nullptr;
    return trophy ? trophy->trophyBoost : "";
}

// The records of superstars do not say who is in the feud.
void FactionFeudManager::RefreshFeudRoster() {
    const FactionFeudMember player = IsPlayerTeamSet() ? GetPlayerRoster() : FactionFeudMember();
    for (const WrestlerPtr& wrestler : GRResourceData::Current().Wrestlers) {
        wrestler->InFactionFeud = player.Find(wrestler->Form->ID) != nullptr;
        // The server may have told of the lock before it told of the feud.
        if (wrestler->InFactionFeud) wrestler->isLookLocked = false;
    }
}

void FactionFeudManager::CheckAndDisplayFactionFeudStartNotification() {
    if (const Ref<TabBar> tabs = TabBar::Instance())
        tabs->DisplayFactionFeudNotification(GetState() != State::Inactive && !HasSeen(Show::FeudStart, feud->ID));
}

void FactionFeudManager::MarkFeudStartSeen() {
    if (GetState() != State::Inactive) MarkSeen(Show::FeudStart, feud->ID);
    CheckAndDisplayFactionFeudStartNotification();
}

void FactionFeudManager::StartFactionPageLesson() {
    ITutorial& lessons = Neighbour<ITutorial>();
    if (GetState() == State::Upcoming) lessons.StartTutorialBlock("FactionFeud_Prep", false);
    if (GetState() == State::Active) lessons.StartTutorialBlock("FactionFeud_Open", false);
}
