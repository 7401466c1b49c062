/*
 * Mirrors a rig in place, late in the frame, by giving each bone the reflected rotation of its
 * counterpart. The base class pairs bones by name, takes back its last output, records the poses
 * and writes the mirrored ones, while the two components supply the switch and the formula. The
 * recorded and written poses stay in the bone list, so that the next frame can tell its own output
 * from a new pose.
 */
#include "battle/fight/scene/animation/BoneMirrors.h"

#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"

COMPONENT(SimpleMirrorAnimation);
COMPONENT(AnimMirrorScript);

namespace {

constexpr std::string_view boneMark = "Puppet";
constexpr Vec3 throughXY{-1, -1, 1};
constexpr Vec3 throughYZ{1, -1, -1};

/// The name itself for a bone in the middle.
std::string GetPartnerName(std::string name) {
    for (const auto& [side, other] : {std::pair{"_L_", 'R'}, {"_R_", 'L'}, {"(L)", 'R'}, {"(R)", 'L'}}) {
        // Only the letter inside the mark changes, and only at the first mark found:
        // "Puppet_L_Hand" gives "Puppet_R_Hand".
        if (const size_t found = name.find(side); found != name.npos) return name.replace(found + 1, 1, 1, other);
    }
    return name;
}

Quat Reflect(Quat rotation, Vec3 offset, Vec3 factors) {
    // The offset is multiplied in before the signs change, so it is reflected along with the
    // rotation. Factors of {-1, -1, 1} then turn (w, x, y, z) into (w, -x, -y, z).
    rotation = rotation * FromEulerDegrees(offset);
    return {rotation.w, rotation.x * factors.x, rotation.y * factors.y, rotation.z * factors.z};
}

}  // namespace

void BoneMirror::FindBones() {
    bones.clear();
    GetObject().ForEachInSubtree([this](SceneObject& object) {
        // Each bone starts as its own partner, which stands if no counterpart is found below.
        if (object.GetName().find(boneMark) != std::string::npos)
            bones.push_back({object.GetTransform(), bones.size()});
    });
    for (Bone& bone : bones) {
        const std::string name = GetPartnerName(bone.transform->GetObject().GetName());
        const auto partner =
            std::ranges::find(bones, name, [](const Bone& other) { return other.transform->GetObject().GetName(); });
        if (partner != bones.end()) bone.partner = partner - bones.begin();
    }
}

void BoneMirror::Restore() {
    for (Bone& bone : bones) {
        const std::optional<LocalPose> written = std::exchange(bone.written, {});
        if (!written || !bone.transform) continue;
        Transform& transform = *bone.transform;
        // Position, rotation and scale are judged apart: if a track has set only the rotation
        // since, that stays and the other two are taken back.
        if (transform.GetLocalPosition() == written->position) transform.SetLocalPosition(bone.animated.position);
        if (transform.GetLocalRotation() == written->rotation) transform.SetLocalRotation(bone.animated.rotation);
        if (transform.GetLocalScale() == written->scale) transform.SetLocalScale(bone.animated.scale);
    }
}

void BoneMirror::OnLateFrame() {
    // Comes before the check, so that switching the mirror off also brings the bones back to their
    // own pose.
    Restore();
    if (!IsMirroring()) return;
    // A figure gets new bones with each model.
    if (bones.empty() || std::ranges::any_of(bones, [](const Bone& bone) { return !bone.transform; })) FindBones();
    const auto read = [](const Transform& transform) {
        return LocalPose{transform.GetLocalPosition(), transform.GetLocalRotation(), transform.GetLocalScale()};
    };
    // All bones are read before the first is written, since otherwise the second of a pair would
    // mirror its partner's mirrored pose.
    for (Bone& bone : bones) bone.animated = read(*bone.transform);
    for (Bone& bone : bones) {
        const LocalPose mirrored = GetMirrored(bone, bones[bone.partner]);
        bone.transform->SetLocalPosition(mirrored.position);
        bone.transform->SetLocalRotation(mirrored.rotation);
        bone.transform->SetLocalScale(mirrored.scale);
        // Read back from the transform, not copied from `mirrored`, because Restore compares for
        // exact equality.
        bone.written = read(*bone.transform);
    }
}

void SimpleMirrorAnimation::BoneSetting::Describe(Fields& f) {
    FIELDS(f, name, offset, mirrorXY);
}

void SimpleMirrorAnimation::Describe(Fields& f) {
    BoneMirror::Describe(f);
    FIELDS(f, mirrorXY, mirrorYZ, settings);
}

const SimpleMirrorAnimation::BoneSetting& SimpleMirrorAnimation::GetSetting(const Bone& bone) const {
    static const BoneSetting usual;
    const auto found = std::ranges::find(settings, bone.transform->GetObject().GetName(), &BoneSetting::name);
    return found == settings.end() ? usual : *found;
}

BoneMirror::LocalPose SimpleMirrorAnimation::GetMirrored(const Bone& bone, const Bone& partner) const {
    // With both switches on, XY wins, save for bones whose own setting turns it off.
    const Vec3 factors = mirrorXY && GetSetting(bone).mirrorXY ? throughXY : throughYZ;
    // The offset goes with the partner whose rotation is taken, the plane with the bone that
    // receives it. Position and scale stay the bone's own.
    return {bone.animated.position, Reflect(partner.animated.rotation, GetSetting(partner).offset, factors),
            bone.animated.scale};
}

void AnimMirrorScript::MirrorOffsetUnit::Describe(Fields& f) {
    FIELDS(f, _name, _offset);
}

void AnimMirrorScript::Describe(Fields& f) {
    BoneMirror::Describe(f);
    FIELDS(f, mirrorXY, mirrorPos, mirrorAxis, Offset, OffsetList);
    FIELDS(f, FlipAxisForGlobal, FlipAxisForPuppet, FlipAxisForPelvis, DefaultFlipAxis);
}

Vec3 AnimMirrorScript::GetFlipAxis(std::string_view bone) const {
    if (bone == "Puppet_Global") return FlipAxisForGlobal;
    if (bone == "Puppet") return FlipAxisForPuppet;
    return bone == "Puppet_Pelvis" ? FlipAxisForPelvis : DefaultFlipAxis;
}

BoneMirror::LocalPose AnimMirrorScript::GetMirrored(const Bone& bone, const Bone& partner) const {
    const auto listed =
        std::ranges::find(OffsetList, partner.transform->GetObject().GetName(), &MirrorOffsetUnit::_name);
    const Vec3 offset = listed == OffsetList.end() ? Offset : listed->_offset;
    // With `mirrorPos` and the default axis, a partner at (5, 100, 2) puts this bone at (-5, 100,
    // 2). The scale comes from the partner either way.
    return {mirrorPos ? partner.animated.position * mirrorAxis : bone.animated.position,
            Reflect(partner.animated.rotation, offset, GetFlipAxis(bone.transform->GetObject().GetName())),
            partner.animated.scale};
}
