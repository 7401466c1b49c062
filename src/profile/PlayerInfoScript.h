#pragma once

#include "battle/GameStateData.h"
#include "core/Singleton.h"
#include "profile/account/LoginIdentity.h"
#include "profile/save/PlayerSaveData.h"
#include "profile/save/SaveQueue.h"
#include "ui/framework/notices/GameNoticeManager.h"

struct GameRecord;
struct PlayerRecord;
struct SetClientDataRequest;

/// Owns the player from the start-up until the app reloads: the save tree and the pending battle. It starts the
/// log-in, reads the server's game record and sends the saves. See docs/profile.md.
class PlayerInfoScript : public Singleton<PlayerInfoScript>, public INoticeStore {
public:
    PlayerSaveData SaveData;
    GameStateData StateData;
    LoginIdentity Identity;
    /// A game record has been read, even if that failed.
    bool IsInitialized = false;

    PlayerInfoScript();
    void OnCreate() override;
    void OnFirstFrame() override;
    void OnLateFrame() override;
    void OnSceneLoaded() override;
    void OnProgramPaused() override { FlushSave(); }
    void OnProgramQuitting() override { FlushSave(); }

    /// Only the first call starts a log-in.
    void DoLogin();
    bool IsStartupPlatformIDReady() const { return Identity.PlatformIDReady; }
    /// Whether the session has reached its ready state.
    static bool IsReady();

    /// Fills the save tree from the server's game record. After a failure nothing is saved until a load succeeds,
    /// so the stored profile is never replaced by one that was read in part.
    bool Load(const GameRecord& record);
    /// Asks for a save; all that are asked for within a second leave as one. With `saved` it leaves in this
    /// frame, and the player is told of any trouble. Nothing is sent before the profile is loaded and the first-time
    /// flow is complete: `saved` is then done a frame later.
    static void SaveGR(Completion saved = {});
    /// Also saves during the first-time flow, and then blocks input until the server has the save.
    static void SaveGRForTutorialBlockComplete(Completion saved = {});
    /// For when there may be no later frame: sends what is unsaved now, and waits a moment for the server.
    static void FlushSave();
    /// Whether the server lacks a change for which a save was asked.
    bool HasUnsavedChanges() const { return saves.IsBusy(); }

    /// Recruits, one by one, the superstars whose posters the player holds; one who has a fee is only offered. A call
    /// during a run extends that run.
    RoutineHandle UnlockCharacters();

    /// Those of the running battle; 1 and 0 without one.
    static float GetScoreMultiplier();
    static float GetPowerBoostAmount();

    void AddNotice(BasicNoticeNode::Pointer node) override;
    void RemoveNotice(const BasicNoticeNode& node) override;

private:
    void ReadRecord(const PlayerRecord& record);
    void AnswerWithoutSaving(Completion saved);
    SetClientDataRequest WriteSave();
    void DoSaveGR(bool isAwaited, Completion stored);
    Routine UnlockPosters();

    SaveQueue saves;
    bool isSafeToSave = false;
    /// The time stamp of the latest save. Each is above the one before, even if the clock goes back.
    int64_t savedAt = 0;
    bool areNoticesRestored = false;
    RoutineHandle unlockingPosters;
};
