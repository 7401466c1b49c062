#pragma once

#include "core/Singleton.h"

class Label;
class UITweenController;

/// The title picture that covers the whole start-up, with the version and the player's id. It stays across the scenes
/// of the start-up and goes when the front end or a battle has loaded. Its template is "frontend/logo-panel".
class LoadingAnimPanelController : public Singleton<LoadingAnimPanelController> {
public:
    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnSceneLoaded() override;

    /// Plays the logo's entrance, once.
    void ShowAnimPanel();
    /// It fades out, and no longer stops a finger. A panel that has never shown stays.
    void DestroyAnimPanel();
    void UpdateTextWithID(std::string_view playerId);
    bool SHOWING() const { return isShowing; }

private:
    Routine PlayShowTweens();
    Routine Leave();

    /// They play one after the other.
    std::vector<Ref<UITweenController>> ShowTweens;
    Ref<UITweenController> hideTween;
    Ref<Label> IDAndVersionText;

    bool isShowing = false;
    RoutineHandle leaving;
};
