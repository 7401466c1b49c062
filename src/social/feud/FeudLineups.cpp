#include "social/feud/FeudLineups.h"

#include "core/text/FillText.h"
#include "modes/lineup/rules/LineupAutoFill.h"
#include "profile/account/GRPlayerData.h"
#include "profile/inventory/GRResourceData.h"
#include "social/factions/AllianceManager.h"
#include "social/feud/FactionFeudManager.h"
#include "social/feud/FeudLineup.h"
#include "social/feud/FeudModal.h"
#include "social/feud/tables/FactionFeudScoring.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/screens/UIManager.h"

namespace {

std::string DescribeMember(const std::string& playerId) {
    const AllianceUserPtr member = AllianceManager::Instance()->GetAllianceUserData(playerId);
    return member
               ? FillText("!!FF_MEMBER_NOTE", {member->GetRoleName(), member->PlayerLevel, member->GetLastOnlineText()})
               : "";
}

std::vector<WrestlerPtr> ListPlaces(const FactionFeudMember& member) {
    std::vector<WrestlerPtr> places;
    for (const FactionFeudMember::Lineup& team : member.lineups)
        places.insert(places.end(), team.wrestlers.begin(), team.wrestlers.end());
    return places;
}

}  // namespace

void OpenFeudLineup(const FactionFeudMember& member) {
    const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
    const std::shared_ptr<const FactionFeudData> feud = feuds->GetFeud();
    if (!feud) return;
    FeudLineup lineup{
        .feudName = feud->Name,
        .memberName = member.name,
        .memberNote = DescribeMember(member.ID),
        .warScore = member.warScore,
        .logo = feud->battleHubOTAArt,
        .edgePicture = feud->backgroundOTAArt,
        .primaryColor1 = feud->primaryColor1,
        .primaryColor2 = feud->primaryColor2,
        .secondaryColor1 = feud->secondaryColor1,
        .secondaryColor2 = feud->secondaryColor2,
        .slots = feud->slots,
        .wrestlers = ListPlaces(member),
        .MinSuperstarsRequired = feud->MinSuperstarsRequired,
        .startTime = feud->startTime,
        .endTime = feud->endTime,
        .getMultiplier = [](int talent) { return FactionFeudMultiplierDataManager::Instance().GetMultiplier(talent); }};
    if (member.ID == GRPlayerData::Current().ID && !feuds->IsPlayerTeamSet())
        lineup.save = [isFirst = member.GetTotalWrestlerCount() == 0](const std::vector<WrestlerPtr>& places,
                                                                      Completion saved) {
            const bool isEarly = FactionFeudManager::Instance()->GetState() == FactionFeudManager::State::Upcoming;
            const Completion done([=](Outcome outcome) {
                saved.Finish(outcome);
                if (outcome == Outcome::Done && isFirst && isEarly) OpenFeudModal(FeudModal::ReadyConfirm);
            });
            FactionFeudManager::Instance()->SaveRoster(places, done);
        };
    UIManager::Instance()->QueuePush("frontEnd_factionfeud_fightcard", ScreenInfo().Add("FeudLineup", lineup));
}

std::optional<IFightCards::Booking> FindBooking(const FactionFeudMember& player) {
    const std::vector<WrestlerPtr> lineup = player.GetWrestlers();
    const bool needsBooked = lineup.empty() && FactionFeudManager::Instance()->GetFeud() && !CanReplaceBooked(player);
    for (const WrestlerPtr& wrestler : needsBooked ? GRResourceData::Current().GetWrestlers() : std::span(lineup)) {
        if (auto booking = Neighbour<IFightCards>().FindBooking(wrestler)) return booking;
    }
    return std::nullopt;
}

std::vector<WrestlerPtr> ReplaceBooked(const LineupSlots& places, std::vector<WrestlerPtr> lineup) {
    const auto isBooked = [](const WrestlerPtr& place) { return place && place->InFightCard; };
    std::ranges::replace_if(lineup, isBooked, WrestlerPtr());
    return LineupAutoFill(places, GRResourceData::Current().GetWrestlers(), std::move(lineup)).lineup;
}

bool CanReplaceBooked(const FactionFeudMember& player) {
    const std::shared_ptr<const FactionFeudData> feud = FactionFeudManager::Instance()->GetFeud();
    std::vector<WrestlerPtr> lineup = ReplaceBooked(LineupSlots(feud->slots), ListPlaces(player));
    std::erase(lineup, nullptr);
    return std::ssize(lineup) >= feud->MinSuperstarsRequired;
}
