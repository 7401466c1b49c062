#pragma once

#include <bitset>

#include "engine/animation/ClipTarget.h"
#include "engine/clay/ClayModel.h"
#include "engine/figures/PoseSequence.h"
#include "engine/scene/Component.h"

class ClayRenderer;
class FigureAsset;
class Stance;

/// A clay figure in the scene: one model of a figure file, with its bones as objects below it. It faces +z and
/// stands on its object's origin. An `Animator` or a `ClipPlayer` beside it moves it.
class Figure : public Component, public ClipTarget {
public:
    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnLateFrame() override;

    const std::string& GetModelName() const { return modelName; }
    /// Another member of the file's cast takes over in mid-move, with new bones. Throws if there is none of that name.
    /// A template may leave the model out; until one is set, the figure is hidden.
    void SetModel(std::string name);
    const ClayModel& GetModel() const;
    /// Null while it has no model.
    const std::shared_ptr<FigureAsset>& GetAsset() const { return asset; }
    /// The name by which players know it.
    std::string_view GetTitle() const;
    /// Whether its mesh has arrived.
    bool IsReady() const { return isReady; }
    ClayRenderer& GetRenderer();

    /// `name` is without the file's prefix. Throws if there is no such bone.
    SceneObject& GetBone(std::string_view name) const;

    /// Holds one of the file's poses until a clip moves it.
    void SetPose(std::string_view name);
    /// For those who pose it themselves. `squash` leaves the point `pivot` of the stance where it is.
    void ShowStance(const Stance& stance, int face, const glm::mat3& squash, Vec3 pivot);
    /// In the space of a stance.
    Vec3 GetCameraPlace() const;
    /// What its own motion adds to the direction of its cape.
    Vec3 GetWind() const;
    /// How far its lowest point is above the floor.
    float GetClearance() const { return clearance; }

    void BeginClip(size_t layer, const AnimationClip* clip, std::span<const std::string> boneNames) override;
    void SampleClip(size_t layer, float time, float blend, float weight) override;
    void ShowPose() override;
    bool IsHidden() const override;

private:
    struct Layer {
        std::optional<PoseSequence> sequence;
        /// None stands for the whole figure.
        std::bitset<Skeleton::maxBones> bones;
    };
    /// A point that hangs on the head as if by a spring.
    struct Follower {
        Vec3 place{0};
        Vec3 speed{0};
    };

    void BuildBones();
    void ApplyLayer(const Layer& layer, float time, float blend, float weight);
    void Trail(float seconds);

    std::string file;
    std::string modelName;
    std::string startPose;
    /// Plays all poses with left and right swapped.
    bool mirrored = false;
    /// Scenery: drawn with a thinner line and no rim.
    bool isProp = false;
    /// Seen from close by: finer clay and sharper prints.
    bool isPortrait = false;

    std::shared_ptr<FigureAsset> asset;
    Ref<ClayRenderer> renderer;
    Ref<SceneObject> rig;
    std::vector<Ref<SceneObject>> bones;
    bool isReady = false;
    /// What the first layer or `SetPose` left, and what the other layers make of it.
    Pose basePose;
    Pose pose;
    std::vector<Layer> layers;
    std::optional<Follower> follower;
    float clearance = 0;
};
