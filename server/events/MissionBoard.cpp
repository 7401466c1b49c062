#include "server/events/MissionBoard.h"

#include "core/time/LastTime.h"
#include "loot/tables/GrabBagData.h"
#include "modes/events/tables/MissionData.h"
#include "net/protocol/MissionRecords.h"
#include "profile/tables/CurrencyData.h"
#include "server/battle/LevelState.h"
#include "server/events/RunningEvents.h"
#include "server/frame/Deeds.h"
#include "server/frame/Handlers.h"
#include "server/frame/RequireRow.h"
#include "server/profile/StoredPlayer.h"

namespace {

struct StoredMissions {
    static constexpr std::string_view stateKey = "missions";

    struct Mission {
        int count = 0;
        /// Until then it has been paid. In Unix seconds.
        int64_t coolDownEnd = 0;

        void Describe(WireFields& f) {
            f("count", count);
            f("coolDownEnd", coolDownEnd);
        }
        bool IsResting() const { return QZUtils::GetSecondsLeft(coolDownEnd, secondsADay) > 0; }
    };

    std::map<std::string, Mission> missions;
    /// The paid missions since the last bag.
    int progress = 0;

    void Describe(WireFields& f) {
        f("missions", missions);
        f("progress", progress);
    }
};

/// The day that began with the last change of the daily missions.
std::chrono::weekday GetWeekday() {
    return std::chrono::floor<std::chrono::days>(QZUtils::EpochToDateTime(GetMissionDayStart()));
}

StoredMissions::Mission& GetStored(Call& call, const MissionData& mission) {
    return call.State<StoredMissions>().missions[mission.ID];
}

bool IsDone(Call& call, const MissionData& mission) {
    return GetStored(call, mission).count >= mission.Method.CompletionCount;
}

/// Whoever has done a job is paid, even if it would no longer be there.
bool IsOpen(Call& call, const MissionData& mission) {
    if (IsDone(call, mission)) return true;
    const int level = call.State<LevelState>().currentLevel;
    const bool isWeekend = GetWeekday() == std::chrono::Saturday || GetWeekday() == std::chrono::Sunday;
    return mission.MinLevel <= level && level <= mission.MaxLevel &&
           (isWeekend || mission.Category != MissionData::weekendCategory);
}

int GetSecondsOfWeekend() {
    const int64_t days = GetWeekday() == std::chrono::Saturday ? 2 : 1;
    return static_cast<int>(GetMissionDayStart() + days * secondsADay - QZUtils::EpochTime());
}

MissionRecord Describe(Call& call, const MissionData& mission) {
    const StoredMissions::Mission& stored = GetStored(call, mission);
    const bool isLimited = mission.Category == MissionData::weekendCategory && !IsDone(call, mission);
    return {.id = mission.ID,
            .isLimitedTime = isLimited,
            .coolDownEnd = stored.IsResting() ? QZUtils::ToIsoText(QZUtils::EpochToDateTime(stored.coolDownEnd)) : "",
            .progress = {stored.count, mission.Method.CompletionCount, isLimited ? GetSecondsOfWeekend() : 0}};
}

/// Tells the board once, however much a request has changed in it.
struct BoardNews {
    Call& call;

    explicit BoardNews(Call& call) : call(call) {}
    void Finish() const {
        MissionBoardMessage board{.rewardId = std::string(MissionData::rewardBag),
                                  .progress = call.State<StoredMissions>().progress};
        for (const MissionData* mission : MissionDataDataManager::Instance().GetDatabase()) {
            if (IsOpen(call, *mission)) board.missions.push_back(Describe(call, *mission));
        }
        call.Send(board);
    }
};

ClaimMissionRequest::Reply ClaimMission(Call& call, const ClaimMissionRequest& request) {
    const MissionData& mission = RequireRow<MissionDataDataManager>(request.missionId);
    if (!IsDone(call, mission)) Refuse(ErrorCode::NotNow);
    GetStored(call, mission) = {.coolDownEnd = GetMissionDayStart() + secondsADay};

    StoredPlayer& player = StoredPlayer::Of(call);
    const JsonObject transaction = player.BeginTransaction("rewards", "milestone reward").ToJson();
    const Hold payment = Deeds::PayOut(call);
    for (const RewardEntry& reward : mission.Reward.RewardEntries) player.Grant(reward);
    int& progress = call.State<StoredMissions>().progress;
    if (++progress >= MissionData::missionsForABag) {
        progress = 0;
        const GrabBagData* bag = GrabBagDataManager::Instance().GetData(MissionData::rewardBag, AllowNull);
        if (bag && bag->Currency) player.Grant(bag->Currency->ID, 1);
    }
    MissionBoard::Tell(call);
    return {transaction};
}
HANDLER(ClaimMission);

}  // namespace

void MissionBoard::Tell(Call& call) {
    call.Use<BoardNews>();
}

void MissionBoard::Count(Call& call, const Deed& deed) {
    for (const MissionData* mission : MissionDataDataManager::Instance().GetDatabase()) {
        StoredMissions::Mission& own = GetStored(call, *mission);
        if (own.IsResting() || IsDone(call, *mission) || !IsOpen(call, *mission)) continue;
        const int count = mission->Method.Validate(deed);
        if (count < 1) continue;
        own.count += std::min(count, mission->Method.CompletionCount - own.count);
        Tell(call);
    }
}
