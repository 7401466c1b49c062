/*
 * Lays the steps of a clip out in time, each blended from the one before, and samples the pose
 * between them.
 */
#include "engine/figures/PoseSequence.h"

#include "engine/figures/FigureFile.h"

PoseSequence::PoseSequence(const AnimationClip& clip, const Pose& start, const FigureFile& file)
    : start(start), loopLength(clip.loops ? clip.length : 0) {
    float time = 0;
    for (const ClipStep& step : clip.steps) {
        Pose pose = file.GetPose(step.pose);
        pose.offset += step.move;
        pose = (steps.empty() ? start : steps.back().pose).GetBlended(pose, step.share, file.GetSkeleton());
        // Set after the blend, so that a small share does not weaken the squash.
        pose.squash = MakeSquash(step.squash, step.squashDirection);
        steps.push_back({pose, time, step.reach, step.ease});
        time += step.reach + step.hold;
    }
}

Pose PoseSequence::Sample(float time, float blend, const Skeleton& skeleton) const {
    const bool isRepeating = loopLength > 0 && time >= loopLength;
    if (isRepeating) time = std::fmod(time, loopLength);
    // The last step that has begun. This needs at least one step and a time not below 0.
    const auto step = std::ranges::upper_bound(steps, time, {}, &Step::begin) - 1;
    // In a repeat the first step comes from the last pose, so the loop closes: with a length of 2,
    // time 5 is sampled at 1.
    const Pose& before = step != steps.begin() ? (step - 1)->pose : isRepeating ? steps.back().pose : start;
    const float elapsed = time - step->begin;
    // Past its reach a step is held; a reach of 0 gets there at once, without a division.
    const float share = elapsed < step->reach ? step->ease.Evaluate(elapsed / step->reach) : 1;
    return start.GetBlended(before.GetBlended(step->pose, share, skeleton), blend, skeleton);
}
