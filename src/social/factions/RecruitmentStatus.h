#pragma once

#include <array>
#include <string_view>

#include "social/factions/rules/AllianceData.h"

/// How a faction takes in new members, in the player's words.
struct RecruitmentStatus {
    /// One of those of `AllianceData`.
    std::string_view serverParam;
    // Text keys
    std::string_view title;
    std::string_view subtitle;

    /// An unknown one counts as closed.
    static const RecruitmentStatus& Of(const AllianceData& faction);
};

inline constexpr std::array recruitmentStatuses{
    RecruitmentStatus{AllianceData::FACTION_TYPE_ID_CLOSED, "!!FACTION_RECRUITMENT_CLOSED",
                      "!!FACTION_RECRUITMENT_CLOSED_DESC"},
    RecruitmentStatus{AllianceData::FACTION_TYPE_ID_REQUEST, "!!FACTION_RECRUITMENT_REQUEST_ONLY",
                      "!!FACTION_RECRUITMENT_REQUEST_ONLY_DESC"},
    RecruitmentStatus{AllianceData::FACTION_TYPE_ID_OPEN, "!!FACTION_RECRUITMENT_OPEN",
                      "!!FACTION_RECRUITMENT_OPEN_DESC"}};

inline const RecruitmentStatus& RecruitmentStatus::Of(const AllianceData& faction) {
    const auto* status =
        std::ranges::find(recruitmentStatuses, faction.RecruitmentStatus, &RecruitmentStatus::serverParam);
    return status == recruitmentStatuses.end() ? recruitmentStatuses.front() : *status;
}
