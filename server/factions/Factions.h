#pragma once

#include <set>

#include "server/frame/Call.h"
#include "server/realtime/Pushes.h"
#include "social/factions/protocol/FactionRecords.h"
#include "social/factions/protocol/HealRequestRecords.h"

class FactionPermissionData;

/// What the server stores of a faction. It is read and changed through `Factions`.
struct StoredFaction {
    static constexpr std::string_view stateKey = "faction";
    /// The counts and sums in it are worked out when a client asks. A faction that has broken up has no id.
    AllianceData data;
    /// Those that have not expired, the oldest first.
    std::vector<HealRequest> help;
    /// When members have helped each other in the last week, in Unix seconds.
    std::vector<int64_t> helpTimes;
    /// When the cast has last done something here by itself, in Unix seconds.
    int64_t castActedAt = 0;

    void Describe(WireFields& f) {
        f("data", data);
        f("help", help);
        f("helpTimes", helpTimes);
        f("castActedAt", castActedAt);
    }
};

/// What the server stores of a player or a cast member among the factions.
struct StoredMember {
    static constexpr std::string_view stateKey = "factionMember";
    /// What others see of him. For a player, it is as old as his last request about factions.
    AllianceUserData profile;
    /// When he has asked which faction to let him in, in Unix seconds.
    std::map<std::string, int64_t> applications;
    /// The last faction whose joining has counted for the live events.
    std::string countedFactionId;
    /// How many wrestlers a cast member has last told his faction of.
    int toldRosterCount = 0;
    /// His calls for help while he is in no faction. They go with him, so that none can be made twice.
    std::vector<HealRequest> help;
    /// The calls of others that he has answered in the last hours, as far as that has earned something.
    std::vector<HealRequest> answeredCalls;

    void Describe(WireFields& f) {
        f("profile", profile);
        f("applications", applications);
        f("countedFactionId", countedFactionId);
        f("toldRosterCount", toldRosterCount);
        f("help", help);
        f("answeredCalls", answeredCalls);
    }
};

/// All factions, for the length of one request. Where the asking player may not do something, an operation refuses the
/// whole request. When the handler returns, the members of each changed faction are told, also the one who asks.
///
///     Factions& factions = Factions::Of(call);
///     StoredFaction& faction = factions.RequireOwn(&FactionPermissionData::MemberKick);
///     factions.Remove(faction, request.userId);
class Factions {
public:
    static Factions& Of(Call& call);
    explicit Factions(Call& call);

    /// Null for a faction that does not exist or has broken up.
    StoredFaction* Find(const std::string& factionId);
    std::vector<StoredFaction*> FindAll();
    /// Null for somebody in no faction.
    StoredFaction* FindOf(const std::string& playerId);
    StoredMember& GetMember(const std::string& playerId);
    /// The asking player's faction. It refuses with `HasNoFaction`, and with `RoleForbidsIt` if his role lacks the
    /// right.
    StoredFaction& RequireOwn(bool FactionPermissionData::*right = nullptr);

    /// It refuses with `FactionNameIsTaken`.
    StoredFaction& Found(const std::string& founderId, AllianceData data);
    /// Whoever joins withdraws his applications. It refuses with `FactionIsFull`.
    void Add(StoredFaction& faction, const std::string& playerId, const std::string& role);
    void Apply(StoredFaction& faction, const std::string& playerId, const std::string& message);
    void EndApplication(StoredFaction& faction, const std::string& playerId);
    /// Answers an application in the name of a member. It refuses with `PlayerIsGone`, and with `FactionIsFull`.
    void Decide(StoredFaction& faction, const std::string& applicantId, const std::string& deciderId, bool isAccepted);
    /// A leader is followed by the member of the highest role, the strongest of these. The last member takes the
    /// faction with him. A letter tells a player who was kicked.
    void Remove(StoredFaction& faction, const std::string& playerId, bool isKicked = false);
    void SetRole(StoredFaction& faction, const std::string& playerId, const std::string& role);
    /// The old leader takes the role below.
    void SetLeader(StoredFaction& faction, const std::string& playerId);
    void AddXP(StoredFaction& faction, int xp);
    /// Tells all members but the one who asks.
    template <MessageRecord Record>
    void TellOthers(const StoredFaction& faction, const Record& message) {
        for (const std::string& id : faction.data.MemberIds) {
            if (id != call.playerId) Pushes::Tell(call, id, message);
        }
    }

    bool IsFull(const StoredFaction& faction) const;
    /// Those that have changed are told by themselves. Call it after changing a record directly.
    void MarkChanged(const StoredFaction& faction);

    /// The profile of a player or a cast member, in a faction or not, as others see it.
    AllianceUserData DescribeMember(const std::string& playerId);
    PlayerAllianceMessage DescribeStanding(const std::string& playerId);
    /// With what only members may know, if `forMembers` is set.
    FactionRecord Describe(const StoredFaction& faction, bool forMembers);
    /// Factions that a player could join or ask, or those with `name` in theirs.
    std::vector<FactionRecord> ListOpen();
    std::vector<FactionRecord> Search(const std::string& name);

    /// The frame calls this after the handler.
    void Finish();

private:
    /// It waits for a player who is away.
    void WriteLetter(const std::string& playerId, std::string subject, std::string body, const StoredFaction& faction);
    std::vector<FactionRecord> List(const std::vector<Database::Row>& ids);
    void Disband(StoredFaction& faction);

    Call& call;
    std::set<std::string> changedFactions;
    /// Players whose standing has changed though they are in no changed faction.
    std::set<std::string> changedPlayers;
};
