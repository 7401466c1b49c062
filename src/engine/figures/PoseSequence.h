#pragma once

#include <vector>

#include "engine/animation/AnimationClip.h"
#include "engine/clay/Pose.h"

class FigureFile;

/// A clip's steps with their poses looked up, starting from the pose in which a figure stood.
class PoseSequence {
public:
    /// Throws for a pose that the file does not have.
    PoseSequence(const AnimationClip& clip, const Pose& start, const FigureFile& file);

    /// Below 1, `blend` holds the result back towards the start.
    Pose Sample(float time, float blend, const Skeleton& skeleton) const;

private:
    struct Step {
        Pose pose;
        float begin;
        float reach;
        Curve ease;
    };

    Pose start;
    std::vector<Step> steps;
    /// 0 for a clip that does not loop.
    float loopLength;
};
