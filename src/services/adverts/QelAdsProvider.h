#pragma once

#include "engine/base/Completion.h"
#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "services/adverts/rules/VideoReceipt.h"

/// The advertising network. It is asked for nothing before the player has agreed to adverts. Each operation ends.
class QelAdsProvider : public Component {
public:
    struct View {
        enum class Result { Watched, LeftEarly, Failed };

        Result result = Result::Failed;
        /// A `VideoReceipt` as text, byte for byte as it was signed. Only a video that was watched has one.
        std::string receipt = {};
        std::string signature = {};
    };

    virtual void LoadRewardedVideo(std::string adUnitId, Completion loaded) = 0;
    virtual bool IsRewardedVideoAvailable(std::string_view adUnitId) const = 0;
    /// Uses up the loaded video, and has filled `view` when the video has closed.
    virtual Routine ShowRewardedVideo(std::string adUnitId, VideoCustomData customData, View* view) = 0;
    virtual Routine ShowInterstitial() = 0;
};
