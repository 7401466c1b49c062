/*
 * Poses a clay model by turning a tree of bone objects. `SetModel` builds the bones, clips or
 * `SetPose` change `pose`, and `ShowPose` makes a stance of it and writes that to the bones and
 * the renderer. `OnLateFrame` hands the mesh to the renderer once it is there and moves the spring
 * behind the head, whose lag feeds the cape in the next stance. Layer 0 has to be sampled before
 * the others.
 */
#include "engine/figures/Figure.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/figures/ClayRenderer.h"
#include "engine/figures/FigureAsset.h"
#include "engine/figures/Stance.h"
#include "engine/rendering/Camera.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"

COMPONENT(Figure);

namespace {

constexpr std::string_view rigName = "Rig";

// The spring on which soft parts and the cape trail behind the head.
constexpr float stiffness = 700;
constexpr float damping = 20;
// From rest, a step closes 700 * step * step of the gap: 0.78 of it at this length, but 7 times
// the gap at 0.1 seconds, where the spring would swing ever wider.
constexpr float longestSpringStep = 1.0f / 30;
constexpr float mostLag = 24;
constexpr float capeWindPerLag = 0.02f;

}  // namespace

void Figure::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, file, modelName, startPose, mirrored, isProp, isPortrait);
    ACTIONS(f, SetModel, SetPose);
}

void Figure::OnCreate() {
    // Goes first, so that `SetModel` already shows this pose.
    if (!startPose.empty()) SetPose(startPose);
    if (!modelName.empty() && !asset) SetModel(modelName);
}

void Figure::SetModel(std::string name) {
    // An unknown name throws here, before anything is changed, so the old model stays in place.
    asset = FigureAsset::Load(file, name, isPortrait ? FigureDetail::Portrait : FigureDetail::Ring);
    modelName = std::move(name);
    isReady = false;
    // Creates the renderer if need be, which `BuildBones` and `ShowPose` use unchecked. The old
    // mesh goes because it belongs to the old bones.
    GetRenderer().SetMesh(nullptr);
    follower.reset();
    BuildBones();
    ShowPose();
}

void Figure::BuildBones() {
    // By name, because the copy of a live figure brings bones along.
    Destroy(GetObject().FindByPath(rigName));
    rig = SceneObject::Create(std::string(rigName), GetObject());
    rig->GetTransform().SetLocalScale(Vec3(GetModel().scale));

    const Skeleton& skeleton = GetModel().skeleton;
    std::vector<SkinnedMeshRenderer::Bone> skin;
    bones.clear();
    for (int i = 0; i < skeleton.GetCount(); ++i) {
        const Skeleton::Bone& bone = skeleton.bones[i];
        const std::string name = std::string(asset->GetFile().GetBonePrefix()) + bone.name;
        // Parents have to come before their children in the skeleton, since the parent's object is
        // looked up here.
        bones.push_back(SceneObject::Create(name, bone.parent == Skeleton::none ? rig : bones[bone.parent]));
        bones[i]->GetTransform().SetLocalPosition(bone.offset);
        skin.push_back({bones[i]->GetTransform(), glm::inverse(skeleton.GetRestMatrix(i))});
    }
    renderer->SetBones(std::move(skin));
}

const ClayModel& Figure::GetModel() const {
    if (!asset) Throw("{} has no model", GetLogName());
    return asset->GetModel();
}

std::string_view Figure::GetTitle() const {
    return FigureAsset::LoadFile(file)->GetTitle(modelName);
}

ClayRenderer& Figure::GetRenderer() {
    // On demand, because a parent that sets the figure up is created before it.
    if (!renderer) renderer = GetObject().GetOrAddComponent<ClayRenderer>();
    return *renderer;
}

SceneObject& Figure::GetBone(std::string_view name) const {
    return *bones[GetModel().skeleton.Get(name)];
}

void Figure::SetPose(std::string_view name) {
    // Both are set, because layer 0 would otherwise go on from the old `basePose`.
    pose = basePose = FigureAsset::LoadFile(file)->GetPose(name);
    ShowPose();
}

void Figure::BeginClip(size_t layer, const AnimationClip* clip, std::span<const std::string> boneNames) {
    if (layer >= layers.size()) layers.resize(layer + 1);
    // Cleared first, so a null or empty clip switches the layer off.
    layers[layer] = {};
    if (!clip || clip->steps.empty()) return;

    const std::shared_ptr<const FigureFile> poses = FigureAsset::LoadFile(file);
    const Skeleton& skeleton = poses->GetSkeleton();
    auto& [sequence, moved] = layers[layer];
    sequence.emplace(*clip, pose, *poses);
    for (const std::string& name : boneNames) moved.set(skeleton.Get(name));
    // One pass reaches all descendants because parents have lower indices: naming an upper arm
    // moves the hand too. Bone 0 has no parent to ask.
    for (int bone = 1; bone < skeleton.GetCount(); ++bone) {
        if (moved[skeleton.bones[bone].parent]) moved.set(bone);
    }
}

// Layer 0 starts from `basePose` and stores its result there. Higher layers change `pose` alone,
// so their share is gone when layer 0 is sampled again.
void Figure::SampleClip(size_t layer, float time, float blend, float weight) {
    if (layer == 0) pose = basePose;
    if (layer < layers.size() && layers[layer].sequence) ApplyLayer(layers[layer], time, blend, weight);
    if (layer == 0) basePose = pose;
}

void Figure::ApplyLayer(const Layer& layer, float time, float blend, float weight) {
    const ClayModel& model = GetModel();
    const Pose sampled = pose.GetBlended(layer.sequence->Sample(time, blend, model.skeleton), weight, model.skeleton);
    // A layer without bones takes the whole sample; one with bones takes only their turns, and the
    // face if the head is among them.
    if (layer.bones.none()) pose = sampled;
    if (model.head != Skeleton::none && layer.bones[model.head]) pose.face = sampled.face;
    for (int bone = 0; bone < model.skeleton.GetCount(); ++bone) {
        if (layer.bones[bone]) pose.turns[bone] = sampled.turns[bone];
    }
}

void Figure::ShowPose() {
    if (!asset) return;
    const ClayModel& model = GetModel();
    Pose shown = mirrored ? pose.GetMirrored(model.skeleton) : pose;
    // With `onSoles` 1 this is 0 and the pivot below lies on the floor, so that a squash works
    // from there. With both shares 0 the pivot is at the height of bone 0.
    const float flying = 1 - shown.onSoles - shown.onBody;
    // A pose's way across the floor is the same for tall and short figures.
    shown.offset /= Vec3(model.scale, 1, model.scale);

    const Stance stance(model, shown, GetCameraPlace(), GetWind());
    ShowStance(stance, shown.face, shown.squash, stance.GetPlace(0) * Vec3(1, flying, 1));
}

void Figure::ShowStance(const Stance& stance, int face, const glm::mat3& squash, Vec3 pivot) {
    const ClayModel& model = GetModel();
    for (int bone = 0; bone < model.skeleton.GetCount(); ++bone) {
        bones[bone]->GetTransform().SetLocalRotation(stance.GetTurn(bone));
    }
    // Only the root is moved; the others keep the offsets from `BuildBones`.
    bones[0]->GetTransform().SetLocalPosition(stance.GetPlace(0));
    clearance = std::max(stance.GetClearance(), 0.0f) * model.scale;

    // From the rig's units to the object's, in which `squash` works.
    pivot *= model.scale;
    renderer->squash = glm::translate(glm::translate(Mat4(1), pivot) * Mat4(squash), -pivot);
    renderer->face = face;
}

Vec3 Figure::GetWind() const {
    return renderer->lag * capeWindPerLag;
}

Vec3 Figure::GetCameraPlace() const {
    constexpr Vec3 inFrontOfTheScene{0, 0, 1e4f};
    const Ref<Camera> camera = Camera::FindForLayer(GetObject().GetLayer());
    return rig->GetTransform().InverseTransformPoint(camera ? camera->GetTransform().GetPosition() : inFrontOfTheScene);
}

bool Figure::IsHidden() const {
    return !asset || !renderer->IsEnabled();
}

void Figure::OnLateFrame() {
    if (!asset) return;
    if (!isReady && asset->Finish()) {
        isReady = true;
        renderer->Show(*asset, isProp);
    }
    if (GetModel().head != Skeleton::none) Trail(std::min(World::GetClock().GetFrameTime(), longestSpringStep));
}

void Figure::Trail(float seconds) {
    // The object's own way counts too, so that the cape of a running figure flies.
    const Transform& transform = GetTransform();
    const Vec3 head = transform.InverseTransformPoint(bones[GetModel().head]->GetTransform().GetPosition()) +
                      transform.GetLocalPosition();
    // Starts at the head, so that a new model has no lag at first.
    if (!follower) follower = Follower{head};
    follower->speed += ((head - follower->place) * stiffness - follower->speed * damping) * seconds;
    Vec3 lag = follower->place + follower->speed * seconds - head;
    // Shortens a lag of 48 to 24 and leaves one of 12 alone; the lower bound also avoids a
    // division by zero.
    lag *= mostLag / std::max(glm::length(lag), mostLag);
    follower->place = head + lag;
    renderer->lag = lag;
}
