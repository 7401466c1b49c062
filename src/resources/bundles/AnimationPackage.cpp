#include "resources/bundles/AnimationPackage.h"

#include "engine/base/Log.h"
#include "engine/templates/Fields.h"

COMPONENT(AnimationPackage);

namespace {

using Clips = AnimatorController::Clips;

bool Contains(std::string_view name, std::string_view part) {
    return name.find(part) != name.npos;
}

void Offer(Clips& clips, const std::string& name, const AnimationPackage::Clip& clip) {
    if (clip && !clips.emplace(name, clip).second) Log::Warning("A package has two clips named {}", name);
}

void CollectClips(const Fields& fields, void* owner, const std::string& prefix, bool isCam, Clips& clips) {
    for (const Fields::Field& field : fields.GetAll()) {
        const std::string name = prefix + std::string(field.name);
        void* const value = field.In(owner).address;
        if (const Fields* members = field.type->GetRecordFields()) {
            CollectClips(*members, value, name + "_", isCam, clips);
        } else if (field.type->target == typeid(AnimationPackage::Clip)) {
            const bool isWanted = Contains(name, "Char") ? !isCam : isCam && Contains(name, "Cam");
            if (isWanted) Offer(clips, name, *static_cast<AnimationPackage::Clip*>(value));
        }
    }
}

}  // namespace

void AnimationPackage::GenericAnimSet::Describe(Fields& f) {
    FIELDS(f, clipNameToMap, clip);
}

void AnimationPackage::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, pkgType, genericSets);
}

void AnimationPackage::LoadAnimationPackage(Animator& animator, PlayerType side, bool isCam) {
    if (!animator.GetController()) return;
    const Clips& slots = animator.GetController()->clips;
    Clips clips;
    CollectClips(GetClass().GetFields(), static_cast<Component*>(this), "", isCam, clips);

    std::string suffix;
    if (isCam) {
        suffix = side == PlayerType::User ? "_P1" : "_P2";
        for (const auto& [slot, clip] : slots) {
            if (Contains(slot, suffix)) animator.SetOverride(slot, nullptr);
        }
    } else {
        for (const GenericAnimSet& set : genericSets) Offer(clips, set.clipNameToMap, set.clip);
    }
    for (const auto& [name, clip] : clips) {
        if (slots.contains(name + suffix)) animator.SetOverride(name + suffix, clip);
    }
}
