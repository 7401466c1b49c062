#pragma once

#include "engine/base/Callback.h"
#include "engine/sound/AudioClip.h"
#include "profile/tiles/RewardTile.h"

class Image;
class PosterData;
class Stars;
class UITweenController;

/// A poster with its stars: `{"use": "screens/frontEnd_tile_poster"}`, 108 x 120 like the other reward tiles, which may
/// be given another `box`. Filled from a reward, a tap opens the poster's details.
class PosterTileScript : public RewardTile {
public:
    const PosterData* Poster = nullptr;
    /// Set it before filling the tile from a poster. A reward's options bring their own.
    PosterTileMode TileMode = PosterTileMode::DisplayOnly;
    Callback<Ref<PosterTileScript>> OnClickCallback;

    static void ShowPosterDetailsPopup(const PosterData& poster);

    void Describe(Fields& f) override;

    void Populate(const RewardEntry& newReward, const RewardTileOptions& options) override;
    /// The selection stays as it is.
    void Populate(const PosterData& poster);
    void ShowRarity(bool shown);
    /// Leaves all but the first `count` of its stars blank.
    void StampRarity(int count);

    bool IsSelected() const { return SelectedGroup->IsActiveSelf(); }
    void SetSelectStatus(bool selected) { SelectedGroup->SetActive(selected); }

    /// Stamps a duplicate with the shard that it turns into.
    void ShowShatterOverlay();
    /// Covers the poster with a curtain, which `ShowNewReveal` then opens.
    void PrepNewReveal();
    void ShowNewReveal();

    void OnClickPoster();

private:
    void OpenDetails(Ref<PosterTileScript>);

    Ref<Image> PosterIcon, border, stamp;
    Ref<Stars> stars;
    Ref<SceneObject> SelectedGroup, curtain;
    Ref<UITweenController> HexStampTween, HexRevealTween;
    AudioClip PosterSelectSound, PosterUnselectSound;
};
