#pragma once

#include <map>

#include "core/Singleton.h"
#include "engine/base/Hold.h"
#include "ui/framework/input/BackButtonManager.h"

enum class TipsType;

/// Runs the loading scene: shows tips, fetches the bundles that the target scene needs at once, and loads that scene.
/// It stays over the new scene until the bundles are in, and over a battle until that calls `HideWaitIndicator`.
class LoadingScreenController : public Singleton<LoadingScreenController>, public IBackKeyGuard {
public:
    /// The target scene is loaded and its bundles are in. A battle waits for this before its first entrance.
    bool ReadyToMoveForward = false;

    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnFirstFrame() override;
    void OnSceneLoaded() override;
    bool BlocksBackKey() const override { return true; }

    /// The battle is ready to be seen, so the loading screen over it goes.
    static void HideWaitIndicator();
    /// Whether one of the last blocks of the first-time experience is completed.
    static bool IsFTUEComplete();

    /// While locked, the screen stays over the front end or the battle.
    void SetLock(bool isLocked) { mIsLocked = isLocked; }
    /// Starts a package's load, unless one with this key was started before. A load that fails counts as done.
    void Preload(std::string key, Routine load);
    bool IsPreloadDone() const;
    /// The keys of the loads that are still on their way, each after a line break.
    std::string GetUndone() const;

    void StartSlideShow(TipsType tipType);
    void StopSlideShow(Completion hidden);
    void DestroySelf();

private:
    Routine Display();
    void PreloadBattle();
    void Leave();

    /// These two skip the screen, and load the current scene or the battle directly.
    bool LoadNextSceneManually = false;
    bool LoadBattleDirectly = false;

    std::map<std::string, RoutineHandle> preloads;
    bool mIsLocked = false;
    /// Any other scene that loads replaces this screen.
    std::string expectedScene;
    Hold battleWait;
};
