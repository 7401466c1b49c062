/*
 * Moves the profile between the server's record and the save tree. Load fills the tree and decides
 * whether saving is allowed at all; the static save calls respect that and hand their wish to the
 * queue. The late frame drives the queue with the real-time clock, and the queue calls DoSaveGR
 * when a save is to leave.
 */
#include "profile/PlayerInfoScript.h"
#include "core/time/ServerClock.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/scene/World.h"
#include "modes/events/IAchievements.h"
#include "net/api/YKMultiplayer.h"
#include "net/protocol/ProfileRecords.h"
#include "net/transport/QZServerOp.h"
#include "profile/save/GRMultiplayerData.h"
#include "profile/save/Saved.h"
#include "services/analytics/GRAnalyticsManager.h"
#include "superstars/tables/XPTableData.h"
#include "ui/framework/screens/ITutorial.h"

namespace {

double Now() {
    return World::GetClock().GetRealTime();
}

}  // namespace

bool PlayerInfoScript::Load(const GameRecord& record) {
    // Shut before reading, so an exception halfway through leaves it shut. What follows the catch
    // runs in both cases, and so IsInitialized without isSafeToSave means a load that failed;
    // AnswerWithoutSaving relies on that pair.
    isSafeToSave = false;
    try {
        ReadRecord(record.playerData);
        isSafeToSave = true;
    } catch (const std::exception& error) {
        Log::Warning("The player's save cannot be read: {}", error.what());
    }
    SaveData.PlayerData.RankXPTable = XPTableDataManager::Instance().GetData("PlayerRank", AllowNull);
    IsInitialized = true;
    return isSafeToSave;
}

void PlayerInfoScript::ReadRecord(const PlayerRecord& record) {
    GRPlayerData& account = SaveData.PlayerData;
    // The client's own save is read first and the record's account fields after it.
    SaveData.Deserialize(record.clientData.value_or(""));
    account.LoadFromDict_New(record);
    SaveData.ResourcesData.WeaponInventorySpace = 0;
    savedAt = record.savedAt;

    GRAnalyticsManager::Instance()->StoreFirstPlayTime();
    Neighbour<IAchievements>().SetAchievement(AchievementConditionType::Player_Level, account.currentLevel);
}

void PlayerInfoScript::SaveGR(Completion saved) {
    const auto owner = Instance();
    if (!owner) return;
    if (!owner->isSafeToSave || !Neighbour<ITutorial>().IsFTUEComplete()) return owner->AnswerWithoutSaving(saved);
    if (saved.IsPending()) return owner->saves.SaveAndWait(Now(), std::move(saved));
    owner->saves.MarkDirty(Now());
}

void PlayerInfoScript::SaveGRForTutorialBlockComplete(Completion saved) {
    const auto owner = Instance();
    if (!owner) return;
    if (!owner->isSafeToSave) return owner->AnswerWithoutSaving(saved);
    owner->saves.SaveAndWait(Now(), std::move(saved));
}

void PlayerInfoScript::AnswerWithoutSaving(Completion saved) {
    if (!saved.IsPending()) return;
    // Only a failed load counts as a failure. The answer is worked out now, because a new load
    // could change both flags before the call comes.
    const bool hasLoadFailed = IsInitialized && !isSafeToSave;
    CallLater(0, [saved, hasLoadFailed] { saved.Finish(hasLoadFailed ? Outcome::Failed : Outcome::Done); });
}

void PlayerInfoScript::OnLateFrame() {
    if (isSafeToSave) saves.Update(Now());
}

SetClientDataRequest PlayerInfoScript::WriteSave() {
    Saved<GRMultiplayerData>().UpdateMultiplayerData();
    // With a last stamp of 5000, a clock at 7000 gives 7000, but one set back to 4000 gives 5001.
    savedAt = std::max(savedAt + 1, QZUtils::EpochTimeMillis());
    return {SaveData.Serialize(), savedAt};
}

// A save that nobody waits for fails without a word, because the queue sends the profile again.
void PlayerInfoScript::DoSaveGR(bool isAwaited, Completion stored) {
    const auto op = MakeOp(WriteSave(), std::move(stored));
    op->offersRetry = op->tellsRefusal = isAwaited;
    if (isAwaited && !Neighbour<ITutorial>().IsFTUEComplete()) return op->ExecuteBlocking();
    op->Execute();
}

void PlayerInfoScript::FlushSave() {
    const auto owner = Instance();
    if (!owner || !owner->isSafeToSave || !owner->saves.IsBusy()) return;
    // Goes past the queue, whose delay could outlast the app. The request has to be handed over
    // before the flush, or the flush would not include it.
    owner->DoSaveGR(false, {});
    YKMultiplayer::Instance()->FlushRequests();
}
