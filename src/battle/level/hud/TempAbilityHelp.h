#pragma once

#include "core/Singleton.h"
#include "engine/sound/AudioClip.h"

class BoardView;
class Boosters;
class Image;
class Label;
class RectTransform;

/// The two ways in which a level speaks to the player: the instruction while a booster waits for its target, and a
/// banner that sweeps across the board.
class TempAbilityHelp : public Singleton<TempAbilityHelp> {
public:
    void Describe(Fields& f) override;
    void OnCreate() override;

    /// Darkens all but the board and asks for the target of the current booster. A tap beside the board, the close
    /// plate and the back key cancel. `aimed` must live until `Hide`.
    void Show(Boosters& aimed);
    void Hide();
    bool IsShown() const { return boosters != nullptr; }

    /// The banner stands for `waitSec` between sliding in and out. A call while it is showing is dropped.
    void StartBoardHelpSequence(std::string title, std::string body, float waitSec);

private:
    void OnCancelPressed();
    Routine SweepBanner(float seconds);

    Ref<BoardView> view;
    Ref<SceneObject> abilityHelpRoot;
    Ref<Image> abilityImage;
    Ref<Label> abilityHelpMessage;
    Ref<RectTransform> boardHelpStrap;
    Ref<Label> boardHelpTitle;
    Ref<Label> boardHelpMessage;
    AudioClip boardHelpSound;

    Boosters* boosters = nullptr;
    RoutineHandle boardHelp;
};
