#pragma once

#include "engine/scene/Component.h"
#include "superstars/rules/IWrestlerOwner.h"

class Bar;
class CountUp;
class CurrencyData;
class HealthInfoGroup;
class Image;
class Label;
class StackBubbleSpawner;
class Stars;

/// All that the hub shows around the figure: name, stars, class, level and health, the shards towards the next
/// promotion, and the plates that lead to the wrestler's skins and poster.
class HubHeader : public Component {
public:
    void Describe(Fields& f) override;

    /// The numbers of a wrestler who is shown already count to their new values.
    void Show(WrestlerPtr newWrestler);

private:
    void ShowShards();
    void ShowNewSkins();
    void OnClickShardButton();
    void FindShards();
    void OnClickShards();
    void OnClickClass();
    void OnClickSkin();
    void OnClickPoster();

    Ref<Label> wrestlerName;
    Ref<Label> wrestlerTitle;
    Ref<Stars> rarityStars;
    Ref<CountUp> talent;
    Ref<CountUp> level;
    Ref<Image> classIcon;
    Ref<Label> className;
    Ref<HealthInfoGroup> health;
    Ref<StackBubbleSpawner> skinBadge;
    /// These make no sense for a wrestler whom the player does not own.
    std::vector<Ref<SceneObject>> ownedOnly;

    Ref<Image> shardIcon;
    Ref<Bar> shardBar;
    Ref<Label> shardCount;
    Ref<SceneObject> shardButton;
    Ref<SceneObject> maxRarityMark;

    WrestlerPtr wrestler;
    const CurrencyData* shownShard = nullptr;
};
