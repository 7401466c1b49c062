#pragma once

#include "engine/base/Event.h"
#include "net/features/GameFeature.h"
#include "net/transport/QZServerOp.h"
#include "social/factions/IFactions.h"
#include "social/factions/protocol/FactionRecords.h"
#include "social/factions/protocol/HealRequestRecords.h"

class FactionPermissionData;

/// Keeps the player's faction, and what the server has told of other factions and of players. The server's messages
/// keep it up to date. What the player does goes through `FactionActions`, or through a request of FactionRecords.h.
class AllianceManager : public GameFeature, public IFactions {
public:
    /// Raised when anything may have changed in the player's faction, or in which factions he has asked to let him in.
    /// A screen that shows any of it draws it anew.
    Event<> changed;
    /// Raised after that when the player has joined, founded, left or lost a faction.
    Event<> membershipChanged;
    /// Raised when members have asked for help or have been helped.
    Event<> healRequestsChanged;

    static Ref<AllianceManager> Instance() { return GameFeatureManager::Find<AllianceManager>(); }

    std::string_view GetFeatureId() const override { return "factions"; }
    void OnEnable() override;
    std::vector<LoadStep> GetServerLoadSteps() override;

    /// Null while the player is in no faction. What is known of a faction or a player changes inside the same record,
    /// so a screen may hold it.
    const AlliancePtr& GetPlayerAlliance() const { return playerAlliance; }
    /// The player as a member; null while he is in no faction.
    AllianceUserPtr GetPlayerData() const;
    /// Both are null if the server has not told of them.
    AlliancePtr FindAllianceData(std::string_view factionId) const;
    AllianceUserPtr GetAllianceUserData(std::string_view userId) const;
    std::vector<AllianceUserPtr> GetMembers(const AllianceData& faction) const;
    /// Those who ask the player's faction to let them in.
    std::vector<AllianceUserPtr> GetApplicants() const;
    /// Those of them whom the player may let in.
    int GetPendingJoinRequestCount() const;
    int GetOnlineMemberCount(const AllianceData& faction) const;
    /// The factions that the player has asked to let him in.
    const std::vector<std::string>& GetApplications() const { return applications; }
    bool IsPendingApplication(std::string_view factionId) const;

    /// What the player may do in his faction. Without one, he may do nothing.
    const FactionPermissionData& GetPermissions() const;
    /// The player's role is higher than that of this member of his faction.
    bool Outranks(const AllianceUserData& member) const;

    /// The requests for help that still count, the oldest first.
    const std::vector<HealRequest>& GetHealRequests() const { return healRequests; }
    std::vector<HealRequest> GetOwnHealRequests() const;
    /// The player can answer this one.
    static bool CanHelp(const HealRequest& request);

    /// Asks for the player's faction again, unless it is on its way. By itself that happens every few minutes.
    void RefreshPlayerAlliance();

    // IFactions

    void ShowPlayerProfile(std::string_view userId) override;
    void ShowPlayerMenu(SceneObject& there, const std::string& userId,
                        const std::vector<NewButtonContext>& ownEntries) override;
    void CleanupAllianceUserData() override;
    void OpenFactionDetails(std::string_view factionId) override;
    std::string GetPlayerAllianceID() const override;
    std::string GetPlayerAllianceName() const override;
    std::string GetPlayerAllianceSymbol() const override;
    std::string GetLogoPath(std::string_view symbol) const override;
    void PublishToFaction(const ChatEntryInfo& entry) override;
    void LoadPlayerPart(const JsonObject& part) override;
    bool HasPendingHealRequest(std::string_view wrestlerId) const override;
    void SendHealRequest(std::string_view wrestlerId, Completion sent) override;
    void UpdateHealRequestData() override;

    // The server's messages come in here.

    void SetPlayerAlliance(PlayerAllianceMessage message);
    void SetApplications(std::vector<std::string> factionIds);
    void AddApplication(const std::string& factionId);
    void SetHealRequests(std::vector<HealRequest> requests);
    AllianceUserPtr Remember(AllianceUserData user);
    AlliancePtr Remember(FactionRecord record);

private:
    std::vector<AllianceUserPtr> FindUsers(const std::vector<std::string>& userIds) const;
    Routine ReportPresence();
    void WithdrawApplications();
    /// Tells of a new role, and of new applicants if the player may let them in. `before` is what his faction was like.
    void TellOfNews(int previousRank, const AllianceData& before) const;

    AlliancePtr playerAlliance;
    std::vector<std::string> applications;
    std::vector<HealRequest> healRequests;
    /// By id.
    std::map<std::string, AlliancePtr, std::less<>> factions;
    std::map<std::string, AllianceUserPtr, std::less<>> users;
    ServerOp refresh;
};
