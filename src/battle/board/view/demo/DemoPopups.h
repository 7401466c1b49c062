#pragma once

#include "engine/canvas/Sprite.h"
#include "engine/templates/TemplateRef.h"
#include "ui/framework/popups/PopupContentScreen.h"

class GoalCard;
class ScrollView;
class Slider;

/// Base of the popups over a demo board. "Board" is that board's index, and "OpenBoard" hears which one the player
/// wants to play.
class DemoPopup : public PopupContentScreen {
protected:
    size_t GetBoardIndex() const { return GetInfoParam().TryGet<size_t>("Board"); }
    /// Closes this popup too.
    void OpenBoard(size_t index);
    void OnClickRetry() { OpenBoard(GetBoardIndex()); }
    void OnClickChoose();
};

/// Stops the game, and has the volumes.
class DemoPausePopup : public DemoPopup {
public:
    void Describe(Fields& f) override;
    void Setup() override;

private:
    void OnMusicVolume(float volume);
    void OnSoundVolume(float volume);

    Ref<Slider> music;
    Ref<Slider> sounds;
};

/// Shows how far the "Goals" have got, and offers another try. "Title" says why the board is lost.
class DemoLostPopup : public DemoPopup {
public:
    struct Goal {
        SpritePtr picture;
        int remaining = 0;
    };

    void Describe(Fields& f) override;
    Routine PushRoutine(ScreenInfo info) override;
    void Back() override { OnClickRetry(); }

private:
    Ref<SceneObject> cardList;
    TemplateRef<GoalCard> cardTemplate;
};

/// All boards with their names and the stars won on them.
class DemoBoardsPopup : public DemoPopup {
public:
    void Describe(Fields& f) override;
    Routine PushRoutine(ScreenInfo info) override;
    /// Scrolls to the board that is being played.
    void PostPush() override;

private:
    Ref<ScrollView> list;
    Ref<SceneObject> rows;
    TemplateRef<> rowTemplate;
};
