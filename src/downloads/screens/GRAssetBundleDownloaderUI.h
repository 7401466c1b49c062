#pragma once

#include "engine/scene/Component.h"

class Image;
class Label;

enum class ABLoadingPhase { None, InitialAB, VersionCheck, DataLoading, UserLoading, CharacterODB, SceneLoading };

/// The one progress bar of the start-up, which lies on the title picture. Each phase has a fixed share of it.
/// It goes when the front end or a battle has loaded.
class GRAssetBundleDownloaderUI : public Component {
public:
    struct Steps {
        int done = 0;
        int total = 0;
    };

    void Describe(Fields& f) override;
    void OnFrame() override;
    void OnSceneLoaded() override;

    static ABLoadingPhase GetCurrentLoadingPhase();
    /// The fraction of the whole bar that is filled when a phase has come so far.
    static float GetProgress(ABLoadingPhase phase, Steps steps);

private:
    Ref<Image> progressBarFill;
    Ref<Label> percentLabel;

    /// The bar glides toward the progress and never runs backward.
    float shownProgress = 0;
    int shownPercent = -1;
};
