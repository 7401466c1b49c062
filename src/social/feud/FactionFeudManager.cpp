#include "social/feud/FactionFeudManager.h"

#include "app/session/SessionManager.h"
#include "core/gates/FeatureSwitches.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "frontend/navigation/TabBar.h"
#include "modes/lineup/tables/FightCardSlotTemplateData.h"
#include "net/api/MessageHandlers.h"
#include "profile/PlayerInfoScript.h"
#include "social/factions/AllianceManager.h"
#include "social/feud/tables/FactionFeudTrophyData.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/overlays/ToastController.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIManager.h"

GAME_FEATURE(FactionFeudManager);

namespace {

void OnFeudState(const FeudStateMessage& message) {
    if (const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance()) feuds->SetState(message);
}
MESSAGE_HANDLER(OnFeudState);

/// The save keeps each kind of show under its own key.
constexpr std::array seenKeys = {"FactionFeudBrawlAnims", "FactionFeudBrawlEndAnims", "FactionFeudFeudEndAnims",
                                 "FactionFeudFeudStartNotification"};

FeudMatchupPtr MakeMatchup(const auto& record) {
    return record ? std::make_shared<const FactionFeudMatchup>(*record) : nullptr;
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
    return {[](Completion done) { MakeOp(GetFeudStateRequest(), done)->Execute(); }};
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
        if (!SessionManager::IsReady()) continue;
        if (GetState() != shownState) {
            // For somebody who has lost his faction, it goes on without him.
            if (GetState() == State::Inactive && shownState != State::Upcoming && GetPlayerFaction())
                ToastController::ShowSimpleText(QelLocalization::Get("!!FF_MSG_FEUD_ENDED"));
            shownState = GetState();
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

/// By now the server must have ended something that still stands here.
bool FactionFeudManager::IsOutOfDate() const {
    const DateTime now = QZUtils::ServerTimeUtc();
    if (!feud) return false;
    constexpr std::chrono::seconds longestSearch{10};
    if (opponentTeam) return now >= opponentTeam->endTime;
    if (team) return now >= team->searchStartTime + longestSearch;
    return now >= nextFeudTime || (now >= feud->startTime && !hasFeudStarted) || (now >= feud->endTime && !isFeudOver);
}

void FactionFeudManager::Refresh() {
    if (refresh && refresh->IsPending()) return;
    refresh = MakeOp(GetFeudStateRequest());
    refresh->ExecuteQuietly();
}

void FactionFeudManager::SetState(const FeudStateMessage& message) {
    const bool wasIn = IsPlayerTeamSet();
    const FeudMatchupPtr oldTeam = team, oldOpponent = opponentTeam;
    feud = message.feud ? FactionFeudData::MakeForRun(*message.feud) : nullptr;
    hasFeudStarted = message.feud && message.feud->hasStarted;
    isFeudOver = message.feud && message.feud->isOver;
    nextFeudTime = QZUtils::EpochToDateTime(message.feud ? message.feud->nextTime : 0);
    roster = message.roster;
    pendingTeam = MakeMatchup(message.pendingTeam);
    team = MakeMatchup(message.currentTeam);
    opponentTeam = MakeMatchup(message.opponentTeam);
    previousTeam = MakeMatchup(message.previousTeam);
    previousOpponentTeam = MakeMatchup(message.previousOpponentTeam);
    leaderboard = message.factionStandings;
    memberLeaderboard = message.memberStandings;

    RefreshFeudRoster();
    TellOfNews(oldTeam, oldOpponent, wasIn);
    CheckAndDisplayFactionFeudStartNotification();
    changed.Raise();
}

void FactionFeudManager::TellOfNews(const FeudMatchupPtr& oldTeam, const FeudMatchupPtr& oldOpponent,
                                    bool wasIn) const {
    // The hub presents all this itself.
    if (UIManager::Instance() && UIManager::Instance()->IsOpen("frontEnd_factionFeud")) return;
    if (oldTeam && !oldOpponent && opponentTeam && IsPlayerTeamSet())
        ToastController::ShowSimpleText(QelLocalization::Get("!!FF_MSG_MATCH_FOUND"));
    if (wasIn && oldOpponent && GetBrawlId(oldOpponent) != GetBrawlId(opponentTeam))
        ToastController::ShowSimpleText(QelLocalization::Get("!!FF_MSG_BRAWL_ENDED"));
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
    MakeOp(ReleaseOpponentRequest{member->ID, member->FindLineupClaimedBy(GetPlayerId())->id})->ExecuteQuietly();
}

FactionFeudMember FactionFeudManager::GetPlayerRoster() const {
    FactionFeudMember player;
    player.ID = GetPlayerId();
    player.name = GRPlayerData::Current().MultiplayerPlayerName;
    const FactionFeudMember* inTeam = team ? team->GetMemberByID(player.ID) : nullptr;
    if (inTeam) player.warScore = inTeam->warScore;
    for (size_t slot = 0; feud && slot < feud->slots.size(); ++slot) {
        FactionFeudMember::Lineup& lineup = player.lineups.emplace_back();
        lineup.id = FeudLineupRecord::MakeId(player.ID, slot);
        lineup.wrestlers.resize(static_cast<size_t>(feud->slots[slot]->SlotCount));
        if (slot >= roster.size()) continue;
        const size_t places = std::min(lineup.wrestlers.size(), roster[slot].size());
        for (size_t place = 0; place < places; ++place)
            lineup.wrestlers[place] = GRResourceData::Current().GetWrestlerBySSGroupID(roster[slot][place]);
    }
    return player;
}

const FactionFeudLeaderboardEntryData* FactionFeudManager::FindMyFaction() const {
    const AlliancePtr faction = GetPlayerFaction();
    const auto own =
        std::ranges::find(leaderboard, faction ? faction->ID : "", &FactionFeudLeaderboardEntryData::factionId);
    return own == leaderboard.end() ? nullptr : &*own;
}

int FactionFeudManager::GetMyFactionRank() const {
    const FactionFeudLeaderboardEntryData* own = FindMyFaction();
    return own ? own->rank : -1;
}

int FactionFeudManager::GetFactionWarScore() const {
    const FactionFeudLeaderboardEntryData* own = FindMyFaction();
    return own && hasFeudStarted ? own->score : 0;
}

int FactionFeudManager::GetSearchSeconds() const {
    return team ? CountSeconds(QZUtils::ServerTimeUtc() - team->searchStartTime) : 0;
}

int FactionFeudManager::GetBrawlSecondsLeft() const {
    return opponentTeam ? CountSeconds(opponentTeam->endTime - QZUtils::ServerTimeUtc()) : 0;
}

bool FactionFeudManager::HasSeen(Show show, std::string_view id) {
    const JsonObject& flags = GRPlayerData::Current().Social.feudSeenFlags;
    const JsonObject* seen = QZUtils::TryLoadDict(flags, seenKeys[static_cast<size_t>(show)]);
    return seen && QZUtils::LoadBool(*seen, id, false);
}

// A brawl or a feud never comes back, so only the last one is kept.
void FactionFeudManager::MarkSeen(Show show, std::string_view id) {
    if (HasSeen(show, id)) return;
    GRPlayerData::Current().Social.feudSeenFlags[seenKeys[static_cast<size_t>(show)]] = JsonObject{{id, true}};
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
    MakeOp(request, std::move(saved))->ExecuteBlocking();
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

std::vector<IFeud::Announcement> FactionFeudManager::GetAnnouncements() const {
    if (!feud || feud->endTime <= QZUtils::ServerTimeUtc()) return {};
    return {{feud->GetEventCarouselID(), feud->IsBeforeStart() ? feud->startTime : feud->endTime}};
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
        wrestler->IsSkinLocked = wrestler->InFactionFeud || wrestler->InFightCard;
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
