#include "social/feud/rules/FactionFeudMatchup.h"

#include <algorithm>

FactionFeudMatchup::FactionFeudMatchup(const FeudTeamRecord& record) : FactionFeudMatchup(record.members) {
    factionID = record.factionId;
    factionName = record.factionName;
    factionLogo = record.factionLogo;
    factionLevel = record.factionLevel;
    factionCount = record.factionCount;
    factionWarScore = record.factionWarScore;
    brawlID = record.brawlId;
    searchStartTime = QZUtils::EpochToDateTime(record.searchStartTime);
    startTime = QZUtils::EpochToDateTime(record.brawlStartTime);
    endTime = QZUtils::EpochToDateTime(record.brawlEndTime);
}

FactionFeudMatchup::FactionFeudMatchup(const std::vector<FeudMemberRecord>& waiting)
    : members(waiting.begin(), waiting.end()) {}

const FactionFeudMember* FactionFeudMatchup::GetMemberByID(std::string_view memberId) const {
    const auto found = std::ranges::find(members, memberId, &FactionFeudMember::ID);
    return found == members.end() ? nullptr : &*found;
}

const FactionFeudMember::Lineup* FactionFeudMatchup::FindLineup(std::string_view lineupId) const {
    const FactionFeudMember* member = FindMemberWithLineup(lineupId);
    return member ? member->FindLineup(lineupId) : nullptr;
}

const FactionFeudMember* FactionFeudMatchup::FindMemberWithLineup(std::string_view lineupId) const {
    const auto found = std::ranges::find_if(
        members, [&](const FactionFeudMember& member) { return member.FindLineup(lineupId) != nullptr; });
    return found == members.end() ? nullptr : &*found;
}

std::vector<const FactionFeudMember*> FactionFeudMatchup::GetMembersByTalent() const {
    std::vector<const FactionFeudMember*> sorted;
    for (const FactionFeudMember& member : members) sorted.push_back(&member);
    const auto getRank = [](const FactionFeudMember* member) {
        return std::pair(-member->GetTotalTalent(), std::string_view(member->name));
    };
    std::ranges::sort(sorted, {}, getRank);
    return sorted;
}

const FactionFeudMember* FactionFeudMatchup::GetClaimedMemberByMemberId(std::string_view playerId) const {
    const auto found = std::ranges::find_if(
        members, [&](const FactionFeudMember& member) { return member.FindLineupClaimedBy(playerId) != nullptr; });
    return found == members.end() ? nullptr : &*found;
}

bool FactionFeudMatchup::CanBeClaimed() const {
    return std::ranges::any_of(members, &FactionFeudMember::CanBeClaimed);
}

int FactionFeudMatchup::GetTotalTalent() const {
    int talent = 0;
    for (const FactionFeudMember& member : members) talent += member.GetTotalTalent();
    return talent;
}

int FactionFeudMatchup::GetBrawlWarScore() const {
    int score = 0;
    for (const FactionFeudMember& member : members) score += member.warScore;
    return score;
}
