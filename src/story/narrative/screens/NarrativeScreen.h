#pragma once

#include "story/narrative/NarrativeEngine.h"
#include "story/narrative/tables/NarrativeData.h"
#include "ui/framework/screens/UIScreen.h"

class Image;

/// The base of the screens on which scenes of the story play. It takes the scene of its parameter "NarrativeID", or
/// else the content "Story" with its "Background", to the engine, and the player's taps to the story: one shows the
/// whole line, the next goes on, and the one after the last line closes the screen. Skipping closes it at once.
class NarrativeScreen : public UIScreen, public IStoryTags {
public:
    void Describe(Fields& f) override;
    void OnCreate() override;
    Routine PushRoutine(ScreenInfo info) override;
    Routine PopRoutine() override;
    void PostTween() override;
    void AddTags(StoryTagDictionary& tags) override;

protected:
    /// Shows a line. The speaker is a superstar's group id; nobody may be known by it.
    virtual void ShowDialog(const std::string& speaker, const std::string& text) = 0;
    /// Shows the rest of a line that is still being written. Returns false if it was complete.
    virtual bool FinishLine() = 0;

private:
    void SetBackground(std::string picture);
    void EndDialog();
    void OnTap();

    Ref<NarrativeEngine> engine;
    Ref<Image> backgroundImage;
    Ref<SceneObject> tapHint, skipButton;
    /// Shown once the last line is out.
    Ref<SceneObject> endButton;

    NarrativeData scene;
};
