#include "social/factions/rules/AllianceData.h"

#include "social/factions/tables/AllianceLogoData.h"
#include "social/factions/tables/FactionPerkData.h"

void AllianceData::Describe(WireFields& f) {
    f("syndicate_id", ID);
    std::string plainName;
    f.Optional("syndicate_name", plainName);
    f.Optional("syndicate_display_name", Name, plainName);
    f.Optional("syndicate_tag", Tag, ID);
    f.Optional("syndicate_description", Description);
    f.Optional("syndicate_headline", Headline);
    f.Optional("syndicate_symbol", Symbol);
    f.Optional("syndicate_language", Language);
    f.Optional("syndicate_color", Color, "000000");
    f.Optional("recruitment_status", RecruitmentStatus);
    f.Optional("owner_id", Owner);
    f.Optional("syndicate_funds", Funds);
    f.Optional("syndicate_power", Power);
    f.Optional("average_weekly_heals", HelpWeeklyAvg);
    f.Optional("member_count", MemberCount);
    f.Optional("max_count", MaxMemberCount);
    f.Optional("attacks_won", AttacksWon);
    f.Optional("attacks_lost", AttacksLost);
    f.Optional("syndicate_faction_feud_trophy", FactionFeudTrophy);
    f.Optional("member_ids", MemberIds);
    f.Optional("pending_join_user_ids", PendingJoinUserIds);
    f.Optional("application_texts", ApplicationTexts);
    f.Optional("syndicate_xp", XP);
    JsonValue level = Level;
    f.Optional("syndicate_level", level, 1);
    // The fraction is no part of it.
    WireValues::TryRead(WireSource::Reply, "syndicate_level",
                        [&] { Level = QZUtils::RoundHalfUp(std::floor(FromWire<double>(level))); });
    f.Optional("syndicate_influence", TotalInfluence);
    f.Optional("logos", logos);
}

bool AllianceData::HasMember(std::string_view userId) const {
    return std::ranges::count(MemberIds, userId) > 0;
}

int AllianceData::GetXPtoNext() const {
    return FactionPerksDataManager::Instance().GetExpToNext(Level);
}

bool AllianceData::IsLogoAvailable(std::string_view filename) const {
    if (std::ranges::count(logos, filename) > 0) return true;
    const auto isWanted = [&](const AllianceLogoData& row) { return row.Filename == filename; };
    const AllianceLogoData* logo = AllianceLogoDataManager::Instance().Find(isWanted);
    return logo && logo->IsUnlocked(Level) && logo->IsFree();
}
