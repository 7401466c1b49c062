#pragma once

#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "engine/templates/Calls.h"

/// A component that switches the back key off for a while: a loading screen, a tutorial.
class IBackKeyGuard {
public:
    virtual bool BlocksBackKey() const = 0;
};

/// The back key. It runs the action that was registered last; screens and popups register theirs while they show.
class BackButtonManager : public Singleton<BackButtonManager> {
public:
    /// The key was pressed with no action registered: the moment to offer quitting.
    Event<> nothingToGoBackFrom;

    /// An action that is there already keeps its place. One whose owner is gone drops out by itself.
    void AddBackCall(Callback<> action);
    void RemoveBackCall(const Callback<>& action) { std::erase(backCalls, action); }
    /// Makes it the latest action of the scene's manager, if there is one, or removes it.
    static void SetTakesBackKey(Callback<> action, bool takes);
    static bool CanProcess();

    void OnFrame() override;

private:
    std::vector<Callback<>> backCalls;
};

/// Takes the back key for as long as its object is active.
class BackButtonEnableDisable : public Component {
public:
    Event<> onBackButton;

    void Describe(Fields& f) override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnBackButtonCallback();

    ActionCall on;
};
