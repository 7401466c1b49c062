// The start and the end of a level, and what a player can spend in between.

#include <set>

#include "battle/board/tables/LevelSequenceData.h"
#include "core/params/MiscParams.h"
#include "inventory/tables/ConsumableData.h"
#include "profile/tables/CurrencyData.h"
#include "server/battle/LevelDeeds.h"
#include "server/battle/LevelPrizes.h"
#include "server/battle/LevelState.h"
#include "server/battle/PlayerStreak.h"
#include "server/frame/Deeds.h"
#include "server/frame/Handlers.h"
#include "server/profile/StoredPlayer.h"
#include "server/store/PlayerOffers.h"
#include "store/tables/ItemParams.h"

namespace {

/// With this booster, the shards that an attempt collects are kept even if it is lost.
constexpr std::string_view shardCapture = "Consumable_PreMatch_ShardCapture";

// Null for the levels of a sequence, which is how the callers tell the two kinds apart.
const LevelData* FindRegularLevel(std::string_view levelId) {
    return LevelDataManager::Instance().GetData(levelId, AllowNull);
}

// Regular levels are looked up first, so they win if an id is in both tables. The reference points
// to the table's own row, which IsNextLevel relies on.
const LevelData& RequireLevel(std::string_view levelId) {
    if (const LevelData* level = FindRegularLevel(levelId)) return *level;
    const LevelData* level = LevelSequenceDataManager::Instance().GetData(levelId, AllowNull);
    if (!level) Refuse(ErrorCode::UnknownId);
    return *level;
}

// A sequence repeats its levels, so any of them may be played while it is open.
bool IsNextLevel(const LevelState& state, const LevelData& level) {
    // A regular level has to be exactly the next one: at currentLevel 12 only LevelIndex 12 may
    // start, so a level already won cannot be played for its rewards again.
    if (FindRegularLevel(level.ID)) return level.LevelIndex == state.currentLevel;
    const auto holdsLevel = [&](const LevelSequenceGroupData* group) {
        // This compares addresses, so a copy of the row would never be found.
        return std::ranges::count(group->Levels, &level) > 0;
    };
    return LevelDataManager::Instance().AtEndOfContent({state.currentLevel}) &&
           std::ranges::any_of(LevelSequenceDataManager::Instance().GetActiveLevelSequences(), holdsLevel);
}

const ConsumableData& RequireConsumable(std::string_view consumableId) {
    const ConsumableData* consumable = ConsumableDataManager::Instance().GetData(consumableId, AllowNull);
    if (!consumable) Refuse(ErrorCode::UnknownId);
    return *consumable;
}

bool IsPreMatch(const ConsumableData& consumable) {
    return consumable.CurrencyID.find("_PreMatch_") != std::string::npos;
}

// Takes one booster from the player. Either reaching its unlock level or having bought it is
// enough, so a bought booster works before that level.
void SpendBooster(Call& call, const ConsumableData& booster) {
    const bool isReached =
        call.State<LevelState>().currentLevel >= LevelDataManager::Instance().GetLevelToUnlock(booster.ID);
    const bool isBought = std::ranges::count(call.State<PlayerStanding>().purchasedBoosts, booster.ID) > 0;
    if (!isReached && !isBought) Refuse(ErrorCode::NotNow);
    StoredPlayer::Of(call).Charge(booster.CurrencyID, 1);
}

// The reference points into the stored state and is dead once the attempt is reset. Copy it if it
// is needed for longer.
OpenAttempt& RequireAttempt(Call& call) {
    std::optional<OpenAttempt>& attempt = call.State<LevelState>().attempt;
    if (!attempt) Refuse(ErrorCode::NotNow);
    return *attempt;
}

/// Ends an attempt that was played or abandoned. Its boosters count only now: before, the start could be withdrawn.
void SettleAttempt(Call& call, bool won) {
    PlayerStreak::Of(call).CountLevel(won);
    std::optional<OpenAttempt>& attempt = call.State<LevelState>().attempt;
    // The caller makes sure that an attempt is open, as it is not checked here. The deeds are told
    // before the reset, which destroys the ids.
    for (const std::string& id : attempt->boosterIds) Deeds::Tell(call, {"item", {id}});
    attempt.reset();
}

LevelProgressMessage GetLevelProgress(Call& call, const GetLevelProgressRequest&) {
    return {call.State<LevelState>().currentLevel};
}
HANDLER(GetLevelProgress);

// Checks the level, the start id and the trial, takes the payment, settles an older attempt that
// is still open, and only then stores the new one.
StartLevelRequest::Reply StartLevel(Call& call, const StartLevelRequest& request) {
    LevelState& state = call.State<LevelState>();
    const LevelData& level = RequireLevel(request.levelId);
    if (!IsNextLevel(state, level)) Refuse(ErrorCode::LevelTooLow);
    // A withdrawal can overtake the start it belongs to. The late start is recognised by its id
    // here, before it costs anything. Starts without an id are let through, since withdrawnStartId
    // is also empty until the first withdrawal.
    if (!request.startId.empty() && request.startId == state.withdrawnStartId) Refuse(ErrorCode::NotNow);
    if (request.trialOffers.size() > 1) Refuse(ErrorCode::TrialRefused);
    const std::string trialOfferId = request.trialOffers.empty() ? "" : request.trialOffers.front();

    StoredPlayer& player = StoredPlayer::Of(call);
    player.BeginTransaction("battle", "PvE");
    // A trial or infinite hearts spare the heart. The result is stored as tookHeart, so that a win
    // or a withdrawal returns a heart only if one was taken.
    const bool takesHeart = trialOfferId.empty() && !player.HasInfiniteHearts();
    if (takesHeart) player.Charge(CurrencyIds::HealthPack, 1);
    if (!trialOfferId.empty()) PlayerOffers::Of(call).UseTrial(trialOfferId);
    // As a set, a booster that the request names twice is charged once and later returned once.
    const std::set<std::string, std::less<>> boosterIds(request.autoConsumableIds.begin(),
                                                        request.autoConsumableIds.end());
    for (const std::string& id : boosterIds) {
        const ConsumableData& booster = RequireConsumable(id);
        if (!IsPreMatch(booster)) Refuse(ErrorCode::BadRequest);
        SpendBooster(call, booster);
    }

    // An older attempt that was never reported counts as lost, which sets the win streak back to
    // 0. This has to precede the assignment below, which overwrites its boosters.
    if (state.attempt) SettleAttempt(call, false);
    ++state.triesAtLevel;
    // The count is raised first, so ids begin at 1. That leaves 0 free to mean "no id" in a
    // report.
    state.attempt = {.id = ++state.attemptCount,
                     .levelId = level.ID,
                     .startId = request.startId,
                     .boosterIds = {boosterIds.begin(), boosterIds.end()},
                     .trialOfferId = trialOfferId,
                     .tookHeart = takesHeart};
    return {PlayerStreak::Of(call).ToJson(), state.attempt->id};
}
HANDLER(StartLevel);

// The heart that the start took comes back among the rewards.
void GrantWin(Call& call, const LevelData& level, int stars, LevelPrizes& prizes) {
    LevelState& state = call.State<LevelState>();
    if (state.attempt->tookHeart) {
        const Hold payment = Deeds::PayOut(call);
        prizes.GrantItem(CurrencyIds::HealthPack, 1);
    }
    prizes.GrantAwards(level);
    // A level of a sequence ends here and leaves currentLevel alone, so the sequence stays open to
    // the player.
    if (!FindRegularLevel(level.ID)) return prizes.GrantTournamentStars(stars);
    prizes.GrantItem(CurrencyIds::PlayerRankXP, stars);
    // The level is raised before the rank is paid: a win at currentLevel 12 makes it 13 and grants
    // the rewards of rank 13.
    prizes.GrantRank(++state.currentLevel);
}

// Checks the report against the open attempt, pays for it, settles it and stores the answer.
// EndLevel calls it only for a report that has not been answered yet.
void CloseAttempt(Call& call, const EndLevelRequest& report) {
    LevelState& state = call.State<LevelState>();
    // This is a copy, because SettleAttempt resets the stored attempt while its id and tookHeart
    // are still needed below.
    const OpenAttempt attempt = RequireAttempt(call);
    // A report with attempt id 0 is taken for whatever attempt is open, but its level must still
    // match.
    const bool isOpen = report.attemptId == 0 || report.attemptId == attempt.id;
    if (!isOpen || report.levelId != attempt.levelId) Refuse(ErrorCode::NotNow);
    // The report may leave the trial out. If it names one, it must be exactly the single offer
    // that the attempt was started with.
    if (!report.trialOffers.empty() && report.trialOffers != std::vector{attempt.trialOfferId})
        Refuse(ErrorCode::TrialRefused);
    const LevelData& level = RequireLevel(attempt.levelId);
    const bool won = report.win == 1;

    StoredPlayer& player = StoredPlayer::Of(call);
    player.BeginTransaction("rewards", "Victory");
    LevelPrizes prizes(player);
    if (won) GrantWin(call, level, report.stars, prizes);
    if (won) PlayerOffers::Of(call).FillBanks();
    // Each start raises triesAtLevel, so 1 means a win at the first try, and 3 means two tries
    // before it. The exchange also clears the count for the next level. A lost attempt does not
    // get here and keeps it.
    if (won) TellOfLevel(call, report, std::exchange(state.triesAtLevel, 0) == 1);
    const bool capturesShards = std::ranges::count(attempt.boosterIds, shardCapture) > 0;
    // A win pays all valid drops. A lost attempt with the shard booster pays only the character
    // shards among them.
    if (won || capturesShards) prizes.GrantDrops(level, report.collectedSpawns, !won);

    // This comes after the prizes, since GrantWin still reads the stored attempt.
    SettleAttempt(call, won);
    state.reportedAttemptId = attempt.id;
    state.lastAnswer = {.won = won, .rewards = std::move(prizes.granted), .returnsHeart = won && attempt.tookHeart};
}

// Undoes a start: the heart, the trial and the boosters go back, and the try is not counted. The
// id is kept even if no attempt matches, so that StartLevel can refuse the start when it arrives
// late. Asking twice returns nothing more, as the attempt is gone by then. An older attempt that
// the start has settled stays lost.
LevelEndedMessage WithdrawStart(Call& call, const std::string& startId) {
    LevelState& state = call.State<LevelState>();
    state.withdrawnStartId = startId;
    if (state.attempt && state.attempt->startId == startId) {
        StoredPlayer& player = StoredPlayer::Of(call);
        const Hold payment = Deeds::PayOut(call);
        if (state.attempt->tookHeart) player.Grant(CurrencyIds::HealthPack, 1);
        if (const std::string& trial = state.attempt->trialOfferId; !trial.empty())
            PlayerOffers::Of(call).TakeTrialBack(trial);
        for (const std::string& id : state.attempt->boosterIds) player.Grant(RequireConsumable(id).CurrencyID, 1);
        state.attempt.reset();
        --state.triesAtLevel;
    }
    return {false, {}, PlayerStreak::Of(call).ToJson()};
}

LevelEndedMessage EndLevel(Call& call, const EndLevelRequest& report) {
    if (!report.withdrawnStartId.empty()) return WithdrawStart(call, report.withdrawnStartId);
    const LevelState& state = call.State<LevelState>();
    // A repeated report gets the stored answer and is not paid again. Id 0 is excluded, because
    // reportedAttemptId is 0 too before the first report.
    const bool isRepeated = report.attemptId != 0 && report.attemptId == state.reportedAttemptId;
    if (!isRepeated) CloseAttempt(call, report);
    call.Send(LevelProgressMessage{state.currentLevel});
    LevelEndedMessage answer = state.lastAnswer;
    // The stored answer lacks the streak, which is read now, after CloseAttempt has counted the
    // level.
    answer.streak = PlayerStreak::Of(call).ToJson();
    return answer;
}
HANDLER(EndLevel);

BuyLevelMovesRequest::Reply BuyLevelMoves(Call& call, const BuyLevelMovesRequest&) {
    // The price depends on how often this attempt was continued before: the first purchase asks
    // for step 0, the second for step 1. A step without a cost is refused.
    const std::optional<RewardEntry> cost = ItemParams::GetBuyMoveCost(RequireAttempt(call).continues++).cost;
    if (!cost) Refuse(ErrorCode::NotNow);
    StoredPlayer& player = StoredPlayer::Of(call);
    player.BeginTransaction("buy", "Continue");
    player.Charge(cost->GetItemID(), cost->Amount);
    return {.isBought = true, .moves = MiscParams::BuyMoveValue()};
}
HANDLER(BuyLevelMoves);

UseConsumableRequest::Reply UseConsumable(Call& call, const UseConsumableRequest& request) {
    const ConsumableData& consumable = RequireConsumable(request.consumableId);
    // Pre-match boosters are paid through StartLevel alone, which records them in the attempt.
    if (IsPreMatch(consumable)) Refuse(ErrorCode::BadRequest);
    StoredPlayer& player = StoredPlayer::Of(call);
    player.BeginTransaction("use", "consumable");
    if (consumable.IsLevelBooster()) {
        // Called only for its check: a level booster needs an open attempt.
        RequireAttempt(call);
        SpendBooster(call, consumable);
    } else {
        player.Charge(consumable.CurrencyID, 1);
    }
    Deeds::Tell(call, {"item", {consumable.ID}});
    return {};
}
HANDLER(UseConsumable);

/// Lets a play or a test skip levels: after `server give Level 12`, twelve are won.
bool GiveLevel(Call& call, const std::string& itemId, int amount) {
    if (itemId != "Level") return false;
    call.Send(LevelProgressMessage{call.State<LevelState>().currentLevel = amount});
    return true;
}
ON_GIFT(GiveLevel);

}  // namespace
