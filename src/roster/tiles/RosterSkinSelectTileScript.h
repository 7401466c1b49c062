#pragma once

#include "engine/base/Callback.h"
#include "engine/scene/Component.h"
#include "superstars/rules/IWrestlerOwner.h"

class Image;
class Label;
class PricePlate;
class SkinVisualData;
class UITweenController;
struct SkinAvailability;

/// One look of a wrestler, with its price or its source while the player lacks it: "screens/all_skin_tile".
class RosterSkinSelectTileScript : public Component {
public:
    using LookCallback = Callback<const SkinVisualData*>;

    void Describe(Fields& f) override;

    /// The first callback hears of a tap on the picture, the second of one on the plate. Without them the tile only
    /// shows the look.
    void Populate(const WrestlerPtr& wrestler, const SkinVisualData* look, LookCallback onSelected = {},
                  LookCallback onPlate = {});
    void SetSelected(bool isSelected);

private:
    void ShowPlate(const SkinAvailability& availability);
    Routine Shimmer();
    void OnClickTile() { selectedCallback(skinVisual); }
    void OnClickPlate() { plateCallback(skinVisual); }

    Ref<Image> skinImage;
    Ref<Label> skinName;
    Ref<SceneObject> glow, lockIcon, stackIcon, wornMark;
    Ref<PricePlate> plate;
    Ref<UITweenController> shimmerTween;

    const SkinVisualData* skinVisual = nullptr;
    LookCallback selectedCallback;
    LookCallback plateCallback;
    RoutineHandle shimmer;
};
