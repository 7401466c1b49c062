#pragma once

#include "loot/reveal/ShowScreen.h"
#include "superstars/rules/IWrestlerOwner.h"

class AudioSource;
class FrontEndWrestlerController;
class Label;

/// The base of the shows in which a superstar is celebrated on the stage; their templates stand on the frame
/// "presentation". A tap or the back key skips to the show's last picture, and another one leaves it.
class PresentationScreen : public ShowScreen {
public:
    void Describe(Fields& f) override;
    Routine PushRoutine(ScreenInfo info) override;
    void PostPush() override;
    void Back() override { OnClickAdvance(); }

protected:
    /// It may be stopped at any wait.
    virtual Routine Perform() = 0;
    /// Shows the last picture, from wherever `Perform` has got to.
    virtual void ShowEnd() = 0;
    /// Runs when the player leaves.
    virtual void OnAdvance() {}
    /// Takes the last picture apart. The screen closes afterwards.
    virtual Routine Finish() { co_return; }
    /// Answers a tap during the show. The base goes to the last picture.
    virtual void Skip();

    /// Sweeps the strap with these words in, unless it is there already.
    void Announce(std::string_view keyOrText);
    /// Takes the strap away, so that other words can follow.
    void ClearAnnouncement();
    /// A white flash with a burst of light and a thud.
    void Flash();
    void FireConfetti();
    /// Plays "effects/NAME" over the stage at that object.
    void SpawnEffect(std::string_view name, const SceneObject& place, float scale = 1);
    void Leave();

    Ref<FrontEndWrestlerController> stage;
    /// It marks the middle of the figure.
    Ref<SceneObject> chest;
    /// Whatever flies about is put below this, and goes when the show ends.
    Ref<SceneObject> flyingRoot;
    /// It comes with the last picture. A show that has a plate for going on hides it.
    Ref<SceneObject> continuePrompt;

private:
    Routine Run();
    void End();
    Routine FinishAndClose();
    void OnClickAdvance();

    Ref<SceneObject> effectRoot;
    std::vector<Ref<SceneObject>> cannons;
    Ref<Label> headline;
    Ref<UITweenController> headlineTween;
    Ref<UITweenController> flashTween;
    Ref<AudioSource> music;
    /// A short show leaves the menu's music on.
    bool playsMusic = true;

    Hold loweredMusic;
    RoutineHandle performing;
    RoutineHandle finishing;
};
