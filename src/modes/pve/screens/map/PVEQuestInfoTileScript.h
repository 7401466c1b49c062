#pragma once

#include "engine/base/Callback.h"
#include "engine/scene/Component.h"
#include "modes/pve/rules/LeagueMap.h"

class Button;
class CanvasGroup;
class Countdown;
class Image;
class ItemTileScript;
class Label;
class OpponentCards;
class PricePlate;
class Stars;
class UITweenController;

/// The poster at the foot of the map, which presents the selected quest: its opponents, prizes, requirements and
/// replay limit. It leads on to the pre-match screen and to the loot popup.
class PVEQuestInfoTileScript : public Component {
public:
    /// It is null while the tile is closed.
    const QuestData* Quest = nullptr;

    /// Asks whether to refresh the quest's replay limit for its price, or offers the diamonds that are missing.
    /// `onRefreshed` runs once the server has agreed.
    static void ProcessClickUnlockNode(const QuestData& quest, Callback<> onRefreshed);

    void Describe(Fields& f) override;

    /// Opens the tile, or shows another quest on it.
    void Init(const QuestData& quest, MapProgression state);
    void CloseEventInfo();
    void OnClickGo();

private:
    void ShowRewards();
    void ShowStars();
    void UpdateGoButton();
    void RefreshLimitDisplay();
    void SayWhyLocked();
    void OnClickShowRewards();
    void OnClickUnlockNode();

    Ref<SceneObject> panel;
    Ref<Label> matchName, matchType, note;
    Ref<Stars> nodeStars;
    Ref<OpponentCards> opponents;
    Ref<SceneObject> guaranteedSlot, earnedIcon;
    Ref<CanvasGroup> guaranteedFade;
    Ref<ItemTileScript> guaranteedReward;
    std::vector<Ref<SceneObject>> lootSlots;
    std::vector<Ref<ItemTileScript>> lootTiles;
    Ref<Countdown> timer;
    Ref<Button> lootButton, ButtonGo;
    Ref<Image> goFrame;
    Ref<PricePlate> unlockButton;
    Ref<UITweenController> showTween, changeTween;

    MapProgression progression = MapProgression::Locked;
    bool SimAvailable = false;
};
