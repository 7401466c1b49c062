#pragma once

#include <optional>

#include "engine/scene/Component.h"
#include "ui/framework/overlays/UIToolTipController.h"

class Image;
class Label;
class UITweenController;

/// One chest on the home screen, with a bar that shows how near the player is to opening it.
class ChestProgress : public Component {
public:
    /// Flying icons land on the first, and tips point at the second.
    Ref<SceneObject> chest;
    Ref<SceneObject> tipSpot;

    void Describe(Fields& f) override;

    /// The chest hops when its count has grown, and dances while it is ready. Returns whether it has just become so.
    /// With a goal of 0 only the count is shown.
    bool Show(int count, int goal, bool isReady);
    bool IsReady() const { return shown && shown->isReady; }

private:
    struct State {
        int count;
        int goal;
        bool isReady;

        bool operator==(const State&) const = default;
    };

    Ref<Image> bar;
    Ref<Label> progress;
    Ref<SceneObject> readyMark;
    Ref<UITweenController> collectingTween;
    Ref<UITweenController> readyTween;

    std::optional<State> shown;
};

/// The two chests of the home screen. Stars fill the first; the second is opened with a key that every few levels
/// bring, or in the tournament of champions its stars. Both follow the profile by themselves, and stand still while a
/// chest is being opened.
class HomeChests : public Component {
public:
    void Describe(Fields& f) override;
    void OnFirstFrame() override;
    void OnLateFrame() override;

    bool CheckStarChestReady() const { return starChest->IsReady(); }
    /// Flies 20 stars into the star chest, as if the player had won them, and takes them back. For developers.
    void DemonstrateStars();
    /// Returns the number of won levels at which the next key comes.
    static int GetNextChestLevel(int currentLevel);

private:
    void OnClickStarChest();
    void OnClickLevelChest();
    void ShowTip(ChestProgress& chest, std::string text);
    void Open(std::string_view gachaEventId);
    Routine FlyStars();

    Ref<ChestProgress> starChest;
    Ref<ChestProgress> levelChest;
    /// It stands in the level chest's place while the ticket store is separate.
    Ref<SceneObject> ticketStore;
    UIToolTipController::Config tipConfig;

    RoutineHandle demonstration;
    int demonstratedStars = 0;
};
