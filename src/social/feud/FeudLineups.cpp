#include "social/feud/FeudLineups.h"

#include "modes/fightcards/IFightCards.h"
#include "profile/account/GRPlayerData.h"
#include "social/feud/FactionFeudManager.h"
#include "social/feud/FeudLineup.h"
#include "social/feud/tables/FactionFeudScoring.h"
#include "ui/framework/screens/UIManager.h"

void OpenFeudLineup(const FactionFeudMember& member) {
    const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
    const std::shared_ptr<const FactionFeudData> feud = feuds->GetFeud();
    if (!feud) return;
    FeudLineup lineup{
        .feudName = feud->Name,
        .memberName = member.name,
        .warScore = member.warScore,
        .logo = feud->battleHubOTAArt,
        .edgePicture = feud->backgroundOTAArt,
        .primaryColor1 = feud->primaryColor1,
        .primaryColor2 = feud->primaryColor2,
        .secondaryColor1 = feud->secondaryColor1,
        .secondaryColor2 = feud->secondaryColor2,
        .slots = feud->slots,
        .MinSuperstarsRequired = feud->MinSuperstarsRequired,
        .startTime = feud->startTime,
        .endTime = feud->endTime,
        .getMultiplier = [](int talent) { return FactionFeudMultiplierDataManager::Instance().GetMultiplier(talent); }};
    for (const FactionFeudMember::Lineup& team : member.lineups)
        lineup.wrestlers.insert(lineup.wrestlers.end(), team.wrestlers.begin(), team.wrestlers.end());
    if (member.ID == GRPlayerData::Current().ID && !feuds->IsPlayerTeamSet())
        lineup.save = [](const std::vector<WrestlerPtr>& places, Completion saved) {
            FactionFeudManager::Instance()->SaveRoster(places, saved);
        };
    UIManager::Instance()->QueuePush("frontEnd_factionfeud_fightcard", ScreenInfo().Add("FeudLineup", lineup));
}

std::string FindBooking(const FactionFeudMember& player) {
    for (const WrestlerPtr& wrestler : player.GetWrestlers()) {
        if (std::string card = Neighbour<IFightCards>().FindBooking(wrestler); !card.empty()) return card;
    }
    return {};
}
