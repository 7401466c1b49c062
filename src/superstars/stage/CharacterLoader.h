#pragma once

#include "engine/base/Completion.h"
#include "engine/templates/TemplateRef.h"

class CharacterModelScript;
class SetView;
class SkinVisualData;
class WrestlerItem;

/// Shows a wrestler at full length in a rectangle of a screen: `{"use": "wrestlers/figure", "box": [400, 400]}`.
/// His feet stand at the rectangle's pivot and his head reaches three quarters of its height, which leaves room for
/// raised arms. Of several requests the newest wins, and the figure that is shown stays until the next has arrived.
class CharacterLoader : public Component {
public:
    void Describe(Fields& f) override;
    void OnCreate() override { MakeSet(); }

    // `shown` is done once the figure stands, failed if there is no such figure, and dropped for a newer request.
    /// Shows a wrestler in the skin that he wears.
    void Load(const WrestlerItem& wrestler, Completion shown = {});
    void LoadLook(const SkinVisualData* look, Completion shown = {});
    /// These two show the default look of a form or a group, or for an unknown id the first playable wrestler.
    void LoadWrestler(std::string_view wrestlerId, Completion shown = {});
    void LoadSuperStarGroup(std::string_view groupId, Completion shown = {});
    void Clear();
    bool IsLoading() const { return loading.IsActive(); }

    /// Plays one of the clips that `CharacterModelScript` lists. While a figure is awaited, it is kept for him.
    void SetTrigger(std::string trigger);
    /// Whether the figure is awaited or plays a clip that ends.
    bool IsBusy() const;

    /// Both are empty while nobody is shown.
    Ref<CharacterModelScript> GetModel() const { return model; }
    const SkinVisualData* GetLook() const { return shownLook; }

    /// In degrees; at 0 he faces the player, and more turns him to the right of the screen.
    float GetYaw() const { return yaw; }
    void SetYaw(float degrees);

private:
    void MakeSet();
    Routine LoadModelODB(const SkinVisualData* look, Completion shown);
    void Swap(const SkinVisualData& look);

    TemplateRef<CharacterModelScript> modelTemplate;
    /// Its set has the turntable on which the figure stands.
    Ref<SetView> view;
    /// It lies under the feet while somebody is shown.
    Ref<SceneObject> shadow;
    /// It takes the finger, and is switched on with `canTurn`.
    Ref<SceneObject> turner;
    bool canTurn = false;
    float yaw = 0;
    bool fidgets = true;
    /// Every figure plays this trigger when he arrives, unless another was asked for.
    std::string entrance;

    Ref<SceneObject> turntable;
    Ref<CharacterModelScript> model;
    const SkinVisualData* shownLook = nullptr;
    std::string storedAnim;
    RoutineHandle loading;
};
