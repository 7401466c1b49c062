#pragma once

#include "core/Singleton.h"
#include "engine/base/Event.h"

struct FrameRateReport {
    std::string scene;
    float average = 0;
    float low = 0;
    float high = 0;
    int samples = 0;
    float standardDeviation = 0;
};

/// Measures the frame rate for analytics, and reports it once a minute. Frames of a paused game are left out.
class FPSRecorder : public Singleton<FPSRecorder> {
public:
    Event<const FrameRateReport&> reported;

    void OnFrame() override;
    /// Also called before a scene is loaded, so that each report is of one scene. It needs at least two frames.
    void RecordAndReset();

private:
    struct Period {
        double startTime = 0;
        int count = 0;
        float low = std::numeric_limits<float>::max();
        float high = 0;
        float mean = 0;
        float squaredDeviations = 0;
    };

    Period period;
};
