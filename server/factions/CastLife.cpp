// What the cast does in factions by itself, so that one player alone has company there: it lets him in, helps, asks for
// help, talks, comes and goes.

#include "core/time/LastTime.h"
#include "core/util/QelRandom.h"
#include "server/factions/FactionChat.h"
#include "server/factions/FactionProfiles.h"
#include "server/factions/Factions.h"
#include "server/factions/HealRequests.h"
#include "server/frame/Handlers.h"
#include "server/players/People.h"
#include "superstars/tables/WrestlerData.h"

namespace {

constexpr int64_t secondsToAnswer = 5;
constexpr int64_t secondsPerHelper = 15;
/// Between two things that the cast does unasked in one faction.
constexpr int64_t secondsOfRest = 120;

std::vector<const CastMember*> FindCast(const StoredFaction& faction) {
    std::vector<const CastMember*> found;
    for (const std::string& id : faction.data.MemberIds) {
        if (const CastMember* member = Cast::Instance().GetData(id, AllowNull)) found.push_back(member);
    }
    return found;
}

const CastMember* PickAny(const std::vector<const CastMember*>& members) {
    return members.empty() ? nullptr : members[QelRandom::GetRandomIndex(static_cast<int>(members.size()))];
}

/// A leader of the cast lets everybody in, as long as there is room.
void AnswerApplicants(Call& call, StoredFaction& faction) {
    Factions& factions = Factions::Of(call);
    const CastMember* leader = Cast::Instance().GetData(faction.data.Owner, AllowNull);
    if (!leader) return;
    for (const std::string& applicant : std::vector(faction.data.PendingJoinUserIds)) {
        const int64_t askedAt = factions.GetMember(applicant).applications.at(faction.data.ID);
        if (QZUtils::GetSecondsSince(askedAt) < secondsToAnswer) continue;
        const bool hasRoom = !factions.IsFull(faction);
        factions.Decide(faction, applicant, leader->ID, hasRoom);
        if (hasRoom) FactionChat::SayLine(call, faction, *leader, "WELCOME");
    }
}

void HelpPlayers(Call& call, StoredFaction& faction) {
    HealRequests::RemoveExpired(call, faction);
    const std::vector<const CastMember*> cast = FindCast(faction);
    for (HealRequest& request : faction.help) {
        const int64_t next = request.timeSubmission + secondsPerHelper * (std::ssize(request.helperIds) + 1);
        const bool isFromCast = Cast::Instance().ContainsKey(request.userId);
        if (isFromCast || request.IsComplete() || QZUtils::EpochTime() < next) continue;
        const auto canHelp = [&](const CastMember* each) { return !request.WasHelpedBy(each->ID); };
        const auto helper = std::ranges::find_if(cast, canHelp);
        if (helper != cast.end()) HealRequests::Accept(call, faction, request, (*helper)->ID);
    }
}

void AskPlayers(Call& call, StoredFaction& faction, const CastMember& member) {
    constexpr int64_t patience = 30 * 60;
    const auto hasAsked = [&](const HealRequest& request) { return request.userId == member.ID; };
    const std::vector<const WrestlerData*>& forms = WrestlerDataManager::Instance().GetDatabase();
    const WrestlerData& form = *forms[QelRandom::GetRandomIndex(static_cast<int>(forms.size()))];
    if (std::ranges::none_of(faction.help, hasAsked))
        HealRequests::Send(call, faction, member.ID, form.ID, QZUtils::EpochTime() + patience);
}

/// Tells of the member's wrestlers, but never twice of the same number.
bool Boast(Call& call, const StoredFaction& faction, const CastMember& member) {
    StoredMember& stored = Factions::Of(call).GetMember(member.ID);
    const AllianceUserData profile = FactionProfiles::Describe(call, stored.profile);
    if (std::exchange(stored.toldRosterCount, profile.RosterCount) == profile.RosterCount) return false;
    FactionChat::PostRosterSize(call, faction, profile);
    return true;
}

/// Somebody without a faction comes, as far as the door allows. If nobody can, one of the lowest role goes.
void ComeOrGo(Call& call, StoredFaction& faction) {
    Factions& factions = Factions::Of(call);
    const AllianceData& data = faction.data;
    const CastMember* visitor = PickAny(Cast::Instance().FindAll([&](const CastMember& each) {
        const StoredMember& member = factions.GetMember(each.ID);
        return member.profile.AllianceID.empty() && member.applications.empty();
    }));
    if (visitor && !factions.IsFull(faction) && data.RecruitmentStatus != AllianceData::FACTION_TYPE_ID_CLOSED) {
        if (data.RecruitmentStatus == AllianceData::FACTION_TYPE_ID_REQUEST)
            return factions.Apply(faction, visitor->ID,
                                  fmt::format("!!CAST_APPLICATION_{}_1", ToUpper(visitor->Temper)));
        factions.Add(faction, visitor->ID, FactionRoles::Recruit);
        return FactionChat::PostNotice(call, faction, "JOINED", factions.GetMember(visitor->ID).profile);
    }
    std::vector<const CastMember*> recruits = FindCast(faction);
    std::erase_if(recruits, [&](const CastMember* each) {
        return factions.GetMember(each->ID).profile.Role != FactionRoles::Recruit;
    });
    const CastMember* leaver = PickAny(recruits);
    if (!leaver) return;
    FactionChat::PostNotice(call, faction, "LEFT", factions.GetMember(leaver->ID).profile);
    factions.Remove(faction, leaver->ID);
}

bool HasPlayerInGame(Call& call, const StoredFaction& faction) {
    return std::ranges::any_of(faction.data.MemberIds, [&](const std::string& id) {
        return !Cast::Instance().ContainsKey(id) && Factions::Of(call).GetMember(id).profile.IsOnline();
    });
}

/// Nobody acts where no player would see it.
void ActUnasked(Call& call, StoredFaction& faction) {
    constexpr int chatterLines = 3;
    if (QZUtils::GetSecondsSince(faction.castActedAt) < secondsOfRest || !HasPlayerInGame(call, faction)) return;
    faction.castActedAt = QZUtils::EpochTime();
    const CastMember* member = PickAny(FindCast(faction));
    const int choice = QelRandom::GetRandomIndex(6);
    if (!member || choice == 0) return ComeOrGo(call, faction);
    if (choice == 1) return AskPlayers(call, faction, *member);
    if (choice == 2 && Boast(call, faction, *member)) return;
    FactionChat::SayLine(call, faction, *member, "CHATTER", chatterLines);
}

void LiveInFactions(Call& call) {
    for (StoredFaction* faction : Factions::Of(call).FindAll()) {
        AnswerApplicants(call, *faction);
        HelpPlayers(call, *faction);
        ActUnasked(call, *faction);
    }
}
ON_TICK(LiveInFactions);

}  // namespace
