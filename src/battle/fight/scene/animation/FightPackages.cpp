/*
 * Lists the clip and effect fields that bundles fill, and derives from them how hits look and
 * repeat and how many strike variations each tier has. It also puts victory clips into an
 * animator's slots. The queries only read their fields, while loading a victory gathers its
 * overrides first and hands them to the animator at the end.
 */
#include "battle/fight/scene/animation/FightPackages.h"

#include "engine/templates/Fields.h"

COMPONENT(ZRAllInOnePackage);
COMPONENT(OSPWeaponPackage);
COMPONENT(StrikeAnimPackage);
COMPONENT(GenericAnimPackage);
COMPONENT(LeafNodeAnimPackage);
COMPONENT(VictoryAnimationPackage);

namespace {

std::string Without(std::string text, const std::string& part) {
    // `part` must not be empty, since an empty text is found everywhere and the loop would never
    // end.
    for (size_t found = text.find(part); found != text.npos; found = text.find(part, found))
        text.erase(found, part.size());
    return text;
}

}  // namespace

void ZRAllInOnePackage::Describe(Fields& f) {
    AnimationPackage::Describe(f);
    FIELDS(f, Attack, HR, Defeat, AB1, Idle, Victory, RosterIdle, Evo, Fidget);
    FIELDS(f, AudioClips, HitEffectType, OpponentAtkBehavior);
}

void OSPWeaponPackage::Describe(Fields& f) {
    ZRAllInOnePackage::Describe(f);
    FIELDS(f, MuzzleEffectTemplate, MuzzleAttachPoint, HitEffectTemplate, TotalHitCount, HitInterval);
}

HitStyle OSPWeaponPackage::GetHitStyle() const {
    constexpr float shortestInterval = 0.1f;
    // At least one hit, and at least 0.1 seconds between hits, so an untouched `HitInterval` of 0
    // becomes 0.1. The values must follow the member order of `HitStyle`.
    return {HitEffectType, OpponentAtkBehavior, HitEffectTemplate, std::max(TotalHitCount, 1),
            std::max(HitInterval, shortestInterval)};
}

void StrikeAnimPackage::PairedAnimationSet::Describe(Fields& f) {
    FIELDS(f, A, B);
}

void StrikeAnimPackage::PairedCamAnimationSet::Describe(Fields& f) {
    FIELDS(f, P1, P2);
}

template <class Set>
void StrikeAnimPackage::Tiers<Set>::Describe(Fields& f) {
    FIELDS(f, T01_01, T01_02, T01_03, T01_04, T02_01, T02_02, T02_03, T02_04);
    FIELDS(f, T03_01, T03_02, T03_03, T04_01, T04_02, T04_03);
}

void StrikeAnimPackage::Describe(Fields& f) {
    AnimationPackage::Describe(f);
    FIELDS(f, Strike_J, Strike_K, Strike_Cam);
}

std::array<int, 4> StrikeAnimPackage::GetComboVariationCount() const {
    const auto count = [](std::initializer_list<PairedCamAnimationSet> variations) {
        // Searches down from the last variation and looks only at P1. Gaps below it are counted,
        // so clips in 1 and 3 give 3, and no clips at all give 1.
        auto highest = static_cast<int>(variations.size());
        while (highest > 1 && !variations.begin()[highest - 1].P1) --highest;
        return highest;
    };
    const auto& cam = Strike_Cam;
    return {count({cam.T01_01, cam.T01_02, cam.T01_03, cam.T01_04}),
            count({cam.T02_01, cam.T02_02, cam.T02_03, cam.T02_04}), count({cam.T03_01, cam.T03_02, cam.T03_03}),
            count({cam.T04_01, cam.T04_02, cam.T04_03})};
}

void LeafNodeAnimPackage::Describe(Fields& f) {
    AnimationPackage::Describe(f);
    FIELDS(f, LeafNode_1, LeafNode_2, LeafNode_3, LeafNode_4, LeafNode_5);
}

void VictoryAnimationPackage::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, Victory, Camera_Normal);
}

void VictoryAnimationPackage::LoadAnimationPackage(Animator& animator, int index, bool excludesTagLeader) const {
    if (!animator.GetController()) return;
    AnimatorController::Clips overrides;
    for (const auto& [slot, placeholder] : animator.GetController()->clips) {
        // With index 2, "Gen_Victory2_Dummy_0" is compared as "Gen_Victory_Dummy_0", while the
        // override keeps the full slot name.
        const std::string name = Without(slot, std::to_string(index));
        // Leaving here drops the overrides gathered so far, so the animator is untouched whatever
        // the order of its slots.
        if (excludesTagLeader && (name == "Gen_Victory_Tag_A_Dummy_0" || name == "Gen_Victory_Tag_A_Face_Dummy_0"))
            return;
        // An empty clip leaves its slot as it was, whereas the ropes' slot gets a null override in
        // any case.
        if (name == "Gen_Victory_Dummy_0" && Victory) overrides[slot] = Victory;
        if (name == "Gen_Victory_Cam_Dummy_0" && Camera_Normal) overrides[slot] = Camera_Normal;
        if (name == "Gen_Victory_Rope_Dummy_0") overrides[slot] = nullptr;
    }
    for (const auto& [slot, clip] : overrides) animator.SetOverride(slot, clip);
}
