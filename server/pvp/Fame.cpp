#include "server/pvp/Fame.h"

#include "core/params/MiscParams.h"
#include "core/time/LastTime.h"
#include "modes/pvp/tables/PVPConfigData.h"
#include "modes/pvp/tables/PVPRewardData.h"
#include "modes/pvp/tables/PVPScheduleData.h"
#include "server/frame/Call.h"
#include "server/mail/Mailbox.h"

int Fame::CountMatch(bool win, int pins) {
    const PVPConfigDataManager::Values& config = PVPConfigDataManager::Get();
    winStreak = !win ? 0 : HasWinStreak() ? winStreak + 1 : 1;
    winStreakEnd = win ? QZUtils::EpochTime() + config.winStreakLasts * 60 : 0;
    int reward = MiscParams::PVPFameForVictory();
    reward += MiscParams::PVPFameBonusWinStreak() * (std::min(winStreak, config.maxWinStreak) - 1);
    for (const int bonus : MiscParams::PVPFameDropBonuses()) reward += bonus;
    const int change = win ? reward : -MiscParams::PVPFameForLostPerPin() * pins;
    const int before = std::exchange(points, std::max(points + change, 0));
    return points - before;
}

bool Fame::HasWinStreak() const {
    return QZUtils::GetSecondsLeft(winStreakEnd, PVPConfigDataManager::Get().winStreakLasts * 60) > 0;
}

// A milestone that is reached again after a defeat pays nothing.
void Fame::PayMilestones(Call& call, const PVPTournamentEntry& tournament) {
    if (!tournament.MilestoneReward) return;
    for (const PVPMilestoneEntry& milestone : tournament.MilestoneReward->MilestoneEntries) {
        if (milestone.FamePointRequired <= paidPoints || milestone.FamePointRequired > points) continue;
        paidPoints = milestone.FamePointRequired;
        Mailbox::Post(
            call, call.playerId,
            {.id = fmt::format("{}-fame-{}", tournament.TournamentID, milestone.FamePointRequired),
             .mailbox = MailboxNames::Tournaments,
             .subject = "!!MAIL_PVP_MILESTONE",
             .body = "!!MAIL_PVP_MILESTONE_BODY",
             .values = {{"season", tournament.SeasonName}, {"fame", std::to_string(milestone.FamePointRequired)}},
             .rewards = milestone.RewardEntries,
             .reason = {.notifyType = NotifyType::MilestoneReward,
                        .tournamentId = tournament.TournamentID,
                        .fameRequired = milestone.FamePointRequired}});
    }
}
