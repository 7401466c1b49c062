#include "social/feud/rules/FactionFeudMatchup.h"

#include <algorithm>

#include "core/text/DictionaryOrder.h"
#include "engine/base/Tolerating.h"
#include "social/feud/tables/FactionFeudData.h"

FactionFeudMatchup::FactionFeudMatchup(const FeudTeamRecord& record, const FactionFeudData& feud)
    : teamID(record.teamId),
      feudID(record.feudId),
      factionID(record.factionId),
      factionName(record.factionName),
      factionLogo(record.factionLogo),
      factionLevel(record.factionLevel),
      factionCount(record.factionCount),
      factionWarScore(record.factionWarScore),
      isActive(record.isActive),
      searchStartTime(QZUtils::EpochToDateTime(record.searchStartTime)) {
    if (record.brawlStartTime >= 0) {
        brawlID =
            fmt::format("{}-{}-{}-{}", record.feudId, record.teamId, record.opponentTeamId, record.searchStartTime);
        endTime = QZUtils::EpochToDateTime(record.brawlStartTime) + std::chrono::minutes(feud.warTimer);
        endTime = std::min(endTime, feud.endTime);
    }
    for (size_t i = 0; i < record.memberIds.size(); ++i) {
        FactionFeudMember& member = members.emplace_back();
        member.ID = record.memberIds[i];
        if (i < record.memberNames.size()) member.name = record.memberNames[i];
        if (i < record.memberScores.size()) member.warScore = record.memberScores[i];
        const auto lineups = record.lineups.find(member.ID);
        if (lineups != record.lineups.end()) member.lineups = {lineups->second.begin(), lineups->second.end()};
    }
}

void FactionFeudMatchup::ApplyProgress(const JsonObject& progress, bool isOpponent) {
    const JsonObject* allClaims = QZUtils::TryLoadDict(progress, FeudStateMessage::claimsKey);
    for (FactionFeudMember& member : members) {
        Tolerating("The progress of a member in the brawl", [&] {
            const JsonObject* claims = allClaims ? QZUtils::TryLoadDict(*allClaims, member.ID) : nullptr;
            const JsonObject* healths = QZUtils::TryLoadDict(progress, member.ID);
            if (claims || healths) member.ApplyProgress(claims, healths, isOpponent);
        });
    }
}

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
        return std::pair(-member->GetTotalTalent(), GetDictionaryKey(member->name));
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
