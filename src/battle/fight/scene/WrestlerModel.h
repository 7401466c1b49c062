#pragma once

#include "battle/fight/scene/RingShows.h"
#include "battle/fight/scene/acts/Performer.h"
#include "battle/fight/scene/animation/FightPackages.h"

/// What a `Performer` is to a fight: the wrestler whom he stands for, and how the fight has left him. He sinks into the
/// hall's dusk as he leaves the lamps, and fades when he is out. He holds no rules.
class WrestlerModel : public Component {
public:
    RingSeat seat;
    RingCondition condition = RingCondition::Fit;
    /// He is eliminated, and fades away unless he is revived.
    bool IsInDead = false;
    /// He stays on the mat for so many seconds more, as after a finisher that a cover may follow. One who is eliminated
    /// begins to fade when they are over.
    float secondsToLie = 0;
    /// He keeps his light wherever he goes, and has the rim that costs a third pass.
    bool isInSpotlight = true;
    bool isOutlineFlashing = false;
    /// It names the act with which he celebrates.
    std::string victory = "victory";

    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnFrame() override;

    /// A figure that does not exist is logged, and he goes through the fight unseen.
    void Init(RingSeat place, Entrant who);
    const Entrant& GetEntrant() const { return entrant; }
    Performer& GetPerformer() const { return *performer; }
    bool HasAct(std::string_view act) const;
    /// An act that he does not have is left out.
    void Perform(std::string_view act, Ref<WrestlerModel> partner = {}, bool knocksDown = false);
    /// He is the one with whom the last act was performed.
    Ref<WrestlerModel> GetPartner() const { return lastPartner; }
    void SetRest(std::string_view act);
    /// Loads his figure's packages, and that of his weapon, or of his group if he is no human. From the latter come his
    /// own sounds and the look of his hits.
    Routine LoadPackages();
    const HitStyle& GetHitStyle() const { return hitStyle; }
    /// Whether his mesh has arrived, or never will.
    bool IsReady() const;

    /// He goes on fading in or out from this opacity.
    void SetMeshAlpha(float value) { alpha = value; }
    bool IsSeen() const { return alpha > 0; }
    /// Off the camera he is not drawn.
    void SetOnCamera(bool isOnCamera);
    void SetSortingOrder(int order);
    /// His height, as a multiple of the ordinary one.
    float GetBuild() const;
    /// From his soles to the top of his hat or hair, when he stands straight.
    float GetHeight() const { return height; }
    /// Half the width of his shoulders.
    float GetRadius() const;
    /// The radius of his shadow, which shrinks as he flies.
    float GetShadowRadius() const;

private:
    void TakePackage(AnimationPackage& package);

    Color dusk;
    Color outlineFlashColor;
    /// In seconds from the usual ink to the flash's colour.
    float outlineFlashDuration = 0.7f;

    Entrant entrant;
    Ref<Performer> performer;
    Ref<WrestlerModel> lastPartner;
    HitStyle hitStyle;
    std::string_view rest;
    float height = 0;
    float alpha = 1;
    float darkness = 0;
};
