#include "profile/account/GRPlayerData.h"

#include "battle/board/tables/LevelSequenceData.h"
#include "core/gates/FeatureSwitches.h"
#include "core/params/MiscParams.h"
#include "core/text/QelLocalization.h"
#include "core/time/LastTime.h"
#include "engine/storage/Preferences.h"
#include "inventory/rules/BoostItem.h"
#include "net/protocol/ProfileRecords.h"
#include "net/transport/QZServerOp.h"
#include "profile/EconomyEvents.h"
#include "profile/PlayerInfoScript.h"
#include "profile/account/OfPlayer.h"
#include "profile/tables/CurrencyData.h"
#include "superstars/tables/XPTableData.h"
#include "ui/framework/menus/IBottomBar.h"
#include "ui/framework/screens/ITutorial.h"

namespace {

constexpr char toCLevelKey[] = "currentToCLevel";

double GetSecondsSince(int64_t time) {
    return static_cast<double>(QZUtils::EpochTime() - time);
}

uint32_t ParseRewardTime(const JsonValue& time) {
    const std::string text = time.is_string() ? std::string(time.get_string()) : WriteJson(time);
    return QZUtils::ParseInvariantDefault<uint32_t>(text);
}

}  // namespace

GRPlayerData& GRPlayerData::Current() {
    return PlayerInfoScript::Instance()->SaveData.PlayerData;
}

GRPlayerData::GRPlayerData() = default;
GRPlayerData::~GRPlayerData() = default;

void GRPlayerData::LoadFromDict_New(const PlayerRecord& record) {
    ID = record.playerId.value_or(PlayerName);
    Name = record.name.value_or(MultiplayerPlayerName);
    RankXP = record.rankXP;
    GC_ID = record.gcId;
    GPS_ID = record.gpsId;
    LoadBanStatus(record.isBanned, record.banType, record.banEnd, record.banReason);
    LastRunRosterUpgradeVersion = record.lastRunRosterUpgradeVersion;
    purchasedBoosts = record.purchasedBoosts;
    // The save after the last claim may have been lost, and the token would then be offered in vain.
    DailyGachaLastReceivedTime = std::max(DailyGachaLastReceivedTime, record.dailyGachaLastReceivedTime);

    Adverts.AdvertLastRewardedTime = record.advertLastRewardedTime;
    Adverts.AdvertLastRewardedTimeDict.clear();
    for (const auto& [placement, time] : record.advertLastRewardedTimes) {
        Adverts.AdvertLastRewardedTimeDict[std::string(placement)] = ParseRewardTime(time);
    }
    Adverts.AdsTheaterExpirationTime = record.adsTheaterExpirationTime;
    Adverts.AdsTheaterLastWatchedIndex = record.adsTheaterLastWatchedIndex;
    PlayerDataLoaded = true;
}

void GRPlayerData::LoadBanStatus(bool isBanned, int status, int64_t endMillis, std::string reason) {
    UserBanned = isBanned;
    Ban = BanParameters::ParseBanStatus(status, endMillis, std::move(reason));
}

int GRPlayerData::LastLevel() {
    if (lastLevel < 0) CacheLastLevel();
    return lastLevel;
}

// Earlier versions kept one for all players of the device.
int GRPlayerData::currentToCLevel() {
    return Preferences::GetInt(OfPlayer(toCLevelKey), Preferences::GetInt(toCLevelKey));
}

void GRPlayerData::SetCurrentToCLevel(int level) {
    Preferences::SetInt(OfPlayer(toCLevelKey), level);
}

int GRPlayerData::GetRegularOrToCLevel() const {
    const LevelProgress progress = GetLevelProgress();
    const bool isInTournament = LevelSequenceDataManager::Instance().IsTournamentOfChampionsActive(progress);
    return isInTournament ? progress.currentToCLevel : currentLevel;
}

LevelProgress GRPlayerData::GetLevelProgress() const {
    return {currentLevel, currentToCLevel(), FeatureSwitches::TournamentOfChampions()};
}

std::string GRPlayerData::GetGameDifficultyText() const {
    constexpr const char* names[] = {"!!MODE_NORMAL", "!!MODE_HARD", "!!MODE_HELL"};
    const bool isKnown = SelectedDifficulty >= 0 && SelectedDifficulty < std::ssize(names);
    return QelLocalization::Get(isKnown ? names[SelectedDifficulty] : "!!MODE_UNKNOWN");
}

int GRPlayerData::GetRankLevel() const {
    if (rankLevel.table != RankXPTable || rankLevel.xp != RankXP) {
        rankLevel = {RankXPTable, RankXP, GetPlayerRankFromXp(RankXP)};
    }
    return rankLevel.level;
}

XPLevelData GRPlayerData::RankXpLevelData() const {
    return RankXpLevelDataAt(RankXP);
}

XPLevelData GRPlayerData::RankXpLevelDataAt(int xp) const {
    return RankXPTable ? RankXPTable->GetLevelData(xp) : XPLevelData();
}

int GRPlayerData::GetPlayerRankFromXp(int xp) const {
    return RankXPTable ? RankXPTable->GetCurrentLevel(xp) : 0;
}

int GRPlayerData::GetXpToReachRank(int rank) const {
    return RankXPTable ? RankXPTable->GetXpToReachLevel(rank) : 0;
}

void GRPlayerData::SetPlayerRankXP(int xp, const GRAnalyticsTransaction& transaction) {
    AddPlayerRankXP(xp - RankXP, transaction);
}

void GRPlayerData::AddPlayerRankXP(int xp, const GRAnalyticsTransaction& transaction) {
    if (xp == 0) return;
    RankXP += xp;
    Analytics::TrackCurrencyTransaction(CurrencyIds::PlayerRankXP, xp, RankXP, transaction);
}

void GRPlayerData::SetTimeForCreation() {
    CreatedAt = QZUtils::EpochTime();
}

void GRPlayerData::SetTimeForLevelUp() {
    LevelupAt = QZUtils::EpochTime();
    Neighbour<IBottomBar>().RefreshMenuUnlockStatus();
}

void GRPlayerData::SetTimeForFTE() {
    FTECompleteAt = QZUtils::EpochTime();
}

double GRPlayerData::TimeSinceCreation() const {
    return GetSecondsSince(CreatedAt);
}

double GRPlayerData::GetTimeSinceLastLevelup() const {
    return GetSecondsSince(LevelupAt);
}

double GRPlayerData::GetTimeSinceLastFTEComplete() {
    if (FTECompleteAt == 0) FTECompleteAt = CreatedAt;
    return GetSecondsSince(FTECompleteAt);
}

bool GRPlayerData::HasPurchasedBoost(std::string_view consumableId) const {
    return std::ranges::find(purchasedBoosts, consumableId) != purchasedBoosts.end();
}

void GRPlayerData::AddPurchasedBoost(std::string consumableId) {
    if (!HasPurchasedBoost(consumableId)) purchasedBoosts.push_back(std::move(consumableId));
}

bool GRPlayerData::RemoveNotice(std::string_view noticeId) {
    const auto kept = std::ranges::find(Notices, noticeId, [](const auto& node) { return node->GetNoticeData().ID; });
    if (kept == Notices.end()) return false;
    Notices.erase(kept);
    return true;
}

int GRPlayerData::GetDailyGachaTokenAvailableTime() const {
    const int64_t wait = int64_t{60} * MiscParams::DailyGachaRespawnMin();
    return static_cast<int>(std::max<int64_t>(wait - QZUtils::GetSecondsSince(DailyGachaLastReceivedTime), 0));
}

bool GRPlayerData::CheckDailyGachaTokenAvailability() const {
    return Neighbour<ITutorial>().IsFTUEComplete() && GetDailyGachaTokenAvailableTime() == 0;
}

void GRPlayerData::ClaimDailyGachaToken() const {
    if (CheckDailyGachaTokenAvailability()) MakeOp(GetDailyGachaTokenRequest{})->ExecuteBlocking();
}

void GRPlayerData::ResetDailyGachaRespawnTime() {
    DailyGachaLastReceivedTime = static_cast<uint32_t>(QZUtils::EpochTime());
    PlayerInfoScript::SaveGR();
}
