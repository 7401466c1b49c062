#include "modes/pvp/PvpSamples.h"

#include "core/time/ServerClock.h"
#include "modes/pvp/PVPHubController.h"
#include "modes/pvp/rules/StoredLineUp.h"
#include "modes/pvp/tables/PVPLeaderboardData.h"
#include "profile/PlayerInfoScript.h"
#include "profile/SamplePlayer.h"
#include "profile/inventory/GRResourceData.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

GROpponentData MakeSampleOpponent(int number) {
    static constexpr std::array names{"Señor Nap", "BreadAndButter", "Gran Tornado", "TheRealMoped", "mattress_mia"};
    GROpponentData opponent{.ID = fmt::format("cast_{}", number + 1),
                            .playerName = names.at(number % names.size()),
                            .elo = 1080 + 45 * number,
                            .leagueID = PVPLeaderboardDataManager::Instance().GetLeagueFor(1080 + 45 * number).ID,
                            .rankpointWinDelta = 18 + 5 * number,
                            .rankpointLoseDelta = -30 + 5 * number};
    const auto& roster = GRResourceData::Current().Wrestlers;
    for (const WrestlerPtr& wrestler : roster) {
        if (opponent.wrestlerData.size() == 5) break;
        opponent.wrestlerData.push_back(StoredLineUp::Write(*wrestler));
        opponent.talent += wrestler->Talent();
    }
    return opponent;
}

GRBattleLogEntry MakeSampleBattle(int number) {
    const bool isWon = number % 3 != 0;
    const bool isDefence = number % 2 == 0;
    const DateTime time = QZUtils::ServerTimeUtc() - std::chrono::minutes(37 + 290 * number);
    GRBattleLogEntry entry{.win = isWon,
                           .battleTime = QZUtils::ToIsoText(time),
                           .revengeId = isDefence ? fmt::format("sample-{}", number) : "",
                           .rankpointdelta = isWon ? 21 : -12,
                           .defender = isDefence,
                           .elosnapshot = 1130 - 20 * number,
                           .currentLeagueName = "League_Bronze",
                           .totalplayertalent = 2450,
                           .opponent = MakeSampleOpponent(number)};
    for (const GROpponentWrestlerData& wrestler : entry.opponent.wrestlerData) entry.wrestlers.push_back(wrestler.ID);
    return entry;
}

}  // namespace

void MakeSampleTournament() {
    MakeSamplePlayer();
    GameFeatureManager::Instance()->Initialize();
    const Ref<PVPHubController> tournaments = PVPHubController::Instance();
    JsonObject row = PVPScheduleDataManager::Instance().GetData(0)->Tournaments.front().columns;
    row["Start"] = QZUtils::ToIsoText(QZUtils::ServerTimeUtc() - std::chrono::hours(70));
    row["End"] = QZUtils::ToIsoText(QZUtils::ServerTimeUtc() + std::chrono::hours(51));
    row["SeasonStart"] = row["Start"];
    row["SeasonEnd"] = row["End"];
    tournaments->ActiveTournament = std::make_shared<PVPTournamentEntry>(row);
    tournaments->Player = GRTournamentPlayerData{.playerName = "Comet Fan",
                                                 .leagueID = "League_Bronze",
                                                 .battles = 9,
                                                 .attackWins = 6,
                                                 .winStreak = 3,
                                                 .winStreakResetTime = QZUtils::EpochTime() + 5 * 60 * 60,
                                                 .fame = 820,
                                                 .fameLastMilestone = 700,
                                                 .rankpoint = 1130,
                                                 .currentRank = 12};
    tournaments->RequestedOpponents.clear();
    tournaments->BattleLog.clear();
    for (int i = 0; i < 5; ++i) tournaments->RequestedOpponents.push_back(MakeSampleOpponent(i));
    for (int i = 0; i < 7; ++i) tournaments->BattleLog.push_back(MakeSampleBattle(i));
}
