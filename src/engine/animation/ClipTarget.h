#pragma once

#include <span>
#include <string>

struct AnimationClip;

/// A component that takes the poses named in the clips that are played on its object.
class ClipTarget {
public:
    /// The layer goes on from the pose that is shown now. With no clip it lets go of its bones.
    virtual void BeginClip(size_t layer, const AnimationClip* clip, std::span<const std::string> bones) = 0;
    /// Layer by layer, from 0. `blend` rises from 0 to 1 while the pose from before the clip gives way; `weight` is
    /// the layer's share against those below it.
    virtual void SampleClip(size_t layer, float time, float blend, float weight) = 0;
    /// After all layers were sampled.
    virtual void ShowPose() = 0;
    virtual bool IsHidden() const = 0;

protected:
    ~ClipTarget() = default;
};
