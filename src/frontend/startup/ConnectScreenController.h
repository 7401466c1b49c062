#pragma once

#include "engine/base/Hold.h"
#include "engine/scene/Component.h"

class Label;

/// Runs the connect scene. It starts the session, tells the player when a step has failed, and hands over when all is
/// loaded: a new player goes into his first battle, everybody else to the front end.
class ConnectScreenController : public Component {
public:
    /// Set by the company logo. The player is not led on before that.
    bool IsLogoTweenCompleted = false;

    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnDisable() override { clearWaitIndicator.Release(); }

private:
    void OnConnectionError();
    Routine Run();
    void StartODLPreload();
    Routine CheckAgeGate();
    Routine HandOver();
    Routine LaunchFirstBattle();
    std::string GetLoadingText() const;

    /// These two stand in for the download screen's bar where there is none.
    Ref<Label> LoadingText;
    Ref<SceneObject> spinningIcon;

    std::string origLoadingText;
    Hold clearWaitIndicator;
};
