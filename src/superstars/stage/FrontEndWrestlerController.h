#pragma once

#include "engine/base/Color.h"
#include "engine/base/Completion.h"
#include "engine/scene/Component.h"
#include "superstars/rules/IWrestlerOwner.h"

class CharacterLoader;
class Image;
class SkinVisualData;
class SSGroupData;
enum class GemType;

/// The theatre's stage with one wrestler in its light: `{"use": "wrestlers/stage"}`. The hub has one, and so may any
/// screen that presents a wrestler. Its own rectangle is the spot where his feet stand; the scenery reaches 900 units
/// above it and 720 below.
class FrontEndWrestlerController : public Component {
public:
    static Color ClassColorAssign(GemType wrestlerClass);

    void Describe(Fields& f) override;
    void OnCreate() override;

    /// Shows a wrestler in the skin that he wears, or in another look. `shown` is that of `CharacterLoader`.
    /// The wrestler whom he replaces lets go of his character's package.
    void SpawnWrestlerModel(WrestlerPtr wrestler, Completion shown = {});
    void SpawnWrestlerModel(WrestlerPtr wrestler, const SkinVisualData* look, Completion shown = {});
    /// Also lets go of his character's package.
    void UnloadWrestlerModel();
    bool IsModelLoadingDone() const;
    const WrestlerPtr& GetWrestler() const { return loadedWrestler; }
    CharacterLoader& GetFigure() const;

    /// Switches the figure off while something covers him, so that he is not drawn.
    void SetWrestlerVisible(bool visible);
    /// Moves in on the upper body, or back out.
    void ShowGearCam(bool isShow);
    /// Turns him back to face the player.
    void WrestlerRotationReset();

    // The presentations use these.
    /// He comes in from the left and stops in the light. `SetWrestlerVisible` puts him there at once.
    Routine WalkIn();
    /// Plays one of the clips of `CharacterModelScript`, such as "Enhance".
    void PlayWrestlerFuseEvoAnim(std::string trigger);
    /// Dims the house and turns the light on him to the colour of his class, or to teal on an empty stage.
    void ConvertToClassColor();
    void ConvertBackToDefaultColor();

private:
    void SetScenery(const SSGroupData& group);
    void FadeLight(float target);
    void SetLight(float strength);
    void SetZoom(float value);
    void StandInLight();
    Routine TurnToFront();

    Ref<CharacterLoader> figure;
    /// The width and height of his rectangle.
    float figureSize = 540;
    /// The gear view scales this around the wrestler's head.
    Ref<SceneObject> scenery;
    /// A group may have a picture of its own behind the stage.
    Ref<Image> environment;
    /// A small wrestler stands on this.
    Ref<SceneObject> platform;
    float platformHeight = 0;
    Ref<Image> dimmer;
    Ref<Image> classLight;
    float gearZoom = 1;
    /// A newcomer enters with the act that his look names, if it names one.
    bool playsIntro = false;

    WrestlerPtr loadedWrestler;
    float light = 0;
    float zoom = 1;
    RoutineHandle lightFade;
    RoutineHandle gearCamMove;
    RoutineHandle turning;
};
