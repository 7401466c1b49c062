#pragma once

#include "engine/scene/Component.h"

class Image;
class Label;
class UITweenController;

/// A ticker of what the player's team has achieved in the brawl, one attack after another, round and round:
/// `{"use": "feud/live-feed"}`. It takes no room until there is something to tell.
class FactionFeudLiveFeedTileScript : public Component {
public:
    struct LiveFeedData {
        std::string allyName;
        std::string oppName;
        // The paths of pictures.
        std::string allyPortraitPath;
        std::string oppPortraitPath;
        bool isAllyWinner = false;
        int warScorePlus = 0;
    };

    void Describe(Fields& f) override;
    void OnEnable() override;

    void AddToLiveFeed(LiveFeedData result);

private:
    Routine LiveFeedCo();
    void Show(const LiveFeedData& result);

    Ref<SceneObject> ticker;
    Ref<Label> val_AllyName, val_OppName, verdict;
    Ref<Image> AllyPortraitImg, OppPortraitImg;
    Ref<UITweenController> ShowTween, TickerShowTween;

    std::vector<LiveFeedData> LiveFeedDataList;
    RoutineHandle running;
};
