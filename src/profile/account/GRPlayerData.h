#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/json/Json.h"
#include "profile/account/AdvertCounters.h"
#include "profile/account/BanParameters.h"
#include "profile/account/GRCashContract.h"
#include "profile/account/PlayerSettings.h"
#include "profile/account/PlayerTrackers.h"
#include "profile/account/SocialRecord.h"

class BasicNoticeNode;
class BoostItem;
class GRAnalyticsTransaction;
class XPTableData;
struct LevelProgress;
struct PlayerRecord;
struct XPLevelData;

/// The account part of the profile. Times are Unix seconds of the server's clock. Whoever changes a field that is
/// saved calls `PlayerInfoScript::SaveGR` afterwards; save/PlayerDataSection.cpp lists those fields.
class GRPlayerData {
public:
    /// That of the profile owner, which must exist.
    static GRPlayerData& Current();

    GRPlayerData();
    ~GRPlayerData();

    // The server owns these; `LoadFromDict_New` reads them.
    std::string ID = "12345";
    std::string Name = "me!";
    std::string GC_ID;
    std::string GPS_ID;
    int RankXP = 0;
    bool UserBanned = false;
    /// It means something only while `UserBanned` is set.
    BanParameters Ban;
    std::vector<std::string> purchasedBoosts;
    std::optional<std::string> LastRunRosterUpgradeVersion;
    bool PlayerDataLoaded = false;

    /// The device's id at the log-in.
    std::string PlayerName;
    /// The name that other players see; empty until the player has chosen one.
    std::string MultiplayerPlayerName;
    bool UsingSocial = false;

    /// The index of the next level of the level mode, and the player's rank.
    int currentLevel = 0;
    int numLevelsSeen = -1;
    /// The rank XP before the latest match or gain.
    int PreMatchRankXP = 0;
    /// Null until the profile is loaded.
    const XPTableData* RankXPTable = nullptr;
    /// Both are 0 for normal, 1 for hard and 2 for hell.
    int GameDifficulty = 0;
    int SelectedDifficulty = 0;
    std::string SelectedWrestlerID;
    std::vector<std::string> SelectedConsumableIDs;

    int64_t CreatedAt = 0;
    int64_t LevelupAt = 0;
    int64_t FTECompleteAt = 0;

    uint32_t PVEStaminaFullAtTime = 0;
    uint32_t PVPStaminaFullAtTime = 0;
    uint32_t ExtraPVEStamina = 0;
    uint32_t ExtraPVPStamina = 0;

    /// In US cents.
    int HighestPurchase = 0;
    int seasonStoreRefreshTime = -1;
    uint32_t DailyGachaLastReceivedTime = 0;
    int DailyRewardNotificationProgress = -1;
    std::optional<GRCashContract> CashContract;
    /// The player's one-time boosts.
    std::vector<BoostItem> ActiveBoosts;

    /// The counts of the chat badges, by the name of their `StackCountType`.
    std::map<std::string, int, std::less<>> StoredBadgeCounts;
    JsonObject analyticsProperties;
    /// The notices that are kept for the next start.
    std::vector<std::shared_ptr<BasicNoticeNode>> Notices;

    PlayerSettings Settings;
    PlayerTrackers Trackers;
    SocialRecord Social;
    AdvertCounters Adverts;

    /// Takes over the fields that the server owns. They win over those of the save, also where they are absent.
    void LoadFromDict_New(const PlayerRecord& record);
    void LoadBanStatus(bool isBanned, int status, int64_t endMillis, std::string reason);

    /// The level that the front end showed last; at first the current one.
    int LastLevel();
    void CacheLastLevel() { lastLevel = currentLevel; }
    /// The level of the tournament of champions is kept on the device.
    static int currentToCLevel();
    static void SetCurrentToCLevel(int level);
    int GetRegularOrToCLevel() const;
    LevelProgress GetLevelProgress() const;
    int GetPlayerRank() const { return currentLevel; }
    std::string GetGameDifficultyText() const;

    /// The level of `RankXP`. It is 0 without a rank table, and the other results are then empty too.
    int GetRankLevel() const;
    XPLevelData RankXpLevelData() const;
    XPLevelData RankXpLevelDataAt(int xp) const;
    int GetPlayerRankFromXp(int xp) const;
    int GetXpToReachRank(int rank) const;
    /// These two report the change to the analytics.
    void SetPlayerRankXP(int xp, const GRAnalyticsTransaction& transaction);
    void AddPlayerRankXP(int xp, const GRAnalyticsTransaction& transaction);

    void SetTimeForCreation();
    void SetTimeForLevelUp();
    void SetTimeForFTE();
    double TimeSinceCreation() const;
    double GetTimeSinceLastLevelup() const;
    double GetTimeSinceLastFTEComplete();

    bool HasPurchasedBoost(std::string_view consumableId) const;
    void AddPurchasedBoost(std::string consumableId);
    /// Drops the first kept notice with that id, and tells whether there was one.
    bool RemoveNotice(std::string_view noticeId);

    /// In seconds from now.
    int GetDailyGachaTokenAvailableTime() const;
    bool CheckDailyGachaTokenAvailability() const;
    /// Asks the server for the token if it is available.
    void ClaimDailyGachaToken() const;
    void ResetDailyGachaRespawnTime();

private:
    struct RankLevel {
        const XPTableData* table = nullptr;
        int xp = 0;
        int level = 0;
    };

    int lastLevel = -1;
    /// Every stat of every superstar asks for the rank level, so the last answer is kept.
    mutable RankLevel rankLevel;
};
