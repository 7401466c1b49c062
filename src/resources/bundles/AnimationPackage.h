#pragma once

#include "engine/animation/Animator.h"
#include "resources/bundles/ODBPackageInfo.h"

/// Clips that take the places of others in a character's animator and in the fight camera's. A deriving class only
/// declares them as template fields: the clip `strike.Char` goes into the slot "strike_Char". A slot with "Char" in its
/// name is the character's, one with "Cam" the camera's; a generic set may name any slot of the character.
class AnimationPackage : public Component {
public:
    using Clip = std::shared_ptr<const AnimationClip>;

    struct GenericAnimSet {
        std::string clipNameToMap;
        Clip clip;

        void Describe(Fields& f);
    };

    void Describe(Fields& f) override;

    /// Tells apart the packages that a character carries.
    ODBPackageType GetPackageType() const { return pkgType; }
    /// A clip for which the animator has no slot is skipped. The camera's slots end in "_P1" or "_P2", by side, and
    /// all of that side are reset first.
    void LoadAnimationPackage(Animator& animator, PlayerType side, bool isCam);

private:
    ODBPackageType pkgType = ODBPackageType::NONE;
    std::vector<GenericAnimSet> genericSets;
};
