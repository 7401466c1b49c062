/*
 * Prepares a quest for the pre-match screens built on this base and decides whether the fight may
 * start. ReadParameters takes the quest and the optional kind, Stage writes the fight into the
 * shared game state and derives the rules, and RefuseStart checks the team against them. If the
 * quest's league has a standing fight card, that card supplies the entrants and its own end time.
 */
#include "modes/pve/screens/prematch/QuestPrepScreen.h"

#include "battle/GameStateData.h"
#include "core/time/ServerClock.h"
#include "modes/fightcards/IFightCards.h"
#include "modes/lineup/PreMatch.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/QuestScreens.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "roster/SampleRoster.h"

ScreenInfo QuestPrepScreen::MakeSample() {
    SampleRoster::Ensure();
    GameStateData::Current().PlayerWrestlers = {SampleRoster::GetWrestler("SS_mothwing"),
                                                SampleRoster::GetWrestler("SS_diva")};
    return ScreenInfo().Add("Quest", QuestDataManager::GetDataWithDifficulty("Q_Book_1_C_006", 0));
}

void QuestPrepScreen::ReadParameters(const ScreenInfo& info) {
    Quest = info.Get<const QuestData*>("Quest");
    // Unlike the quest, which is dereferenced right below, the kind may be missing.
    kind = info.TryGet<std::shared_ptr<MatchKind>>("Kind");
    screenTitle = QuestScreens::GetMatchName(*Quest);
}

// A rematch opens the screen again without the map, so the screen stages its quest itself.
void QuestPrepScreen::Stage() {
    Campaign::StageQuest(*Quest, kind);
    rules = LineupRules::Of(*Quest);
    const auto card = Neighbour<IFightCards>().GetStanding(Quest->League->ID);
    if (!card) return;
    // The entrants are added after LineupRules::Of, whose result replaces the rules as a whole.
    rules.entrants = card->wrestlers;
    std::vector<WrestlerPtr> opponents = QuestScreens::GetOpponents(*Quest);
    // The list is fitted to the slots of the game state, so the copy fills them exactly. With
    // three opponents and five slots the last two become null, which also clears enemies staged
    // earlier.
    opponents.resize(GameStateData::Current().OpponentWrestlers.size());
    std::ranges::copy(opponents, GameStateData::Current().OpponentWrestlers.begin());
    GameStateData::Current().OpponentWrestler = opponents.front();
}

// Returns true once a reason has been shown. The end of the event comes first, since no change to
// the team would help then, and an injury is named before other faults. A card counts as over at
// the very second it ends.
bool QuestPrepScreen::RefuseStart() const {
    using enum LineupRules::Fault;
    const auto card = Neighbour<IFightCards>().GetStanding(Quest->League->ID);
    const LineupRules::Fault fault = rules.Check(GetTeam());
    if (!Quest->League->IsActive() || (card && card->ends <= QZUtils::ServerTimeUtc())) {
        Refuse("!!LEAGUE_END", "!!FC_EVENT_ENDED_DESC");
    } else if (fault == Injured) {
        Refuse("!!PRE_MATCH_WRESTLER_INJURED", "!!PRE_MATCH_WRESTLER_INJURED_DESC");
    } else if (fault != None) {
        const std::string needs = PreMatch::DescribeRequirements(*Quest);
        Refuse("!!PRE_MATCH_INCOMPLETE", needs.empty() ? "!!ERR_NEED_BOOK_WRESTLERS" : needs);
    } else {
        return false;
    }
    return true;
}
