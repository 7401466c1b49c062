// The state behaviours that a wrestler's animation file can name. docs/figures.md lists their settings.

#include "battle/fight/scene/WrestlerFightController.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Transform.h"
#include "ui/framework/scenes/SceneFlowManager.h"

namespace {

bool IsInFight() {
    return static_cast<bool>(WrestlerFightController::Instance());
}

/// Tells the animator whether it idles, and the ring when a state that ends a sequence is left.
class WrestlerAnimSmb : public StateBehaviour {
    void Read(const JsonView& settings) override {
        In_Idle = settings["In_Idle"].AsBool(false);
        IsExitSeqence = settings["IsExitSeqence"].AsBool(false);
        SetTagEvent = settings["SetTagEvent"].AsBool(false);
    }

    void OnEnter(Animator& animator, const AnimatorStateInfo& state) override {
        if (animator.GetLayerWeight(state.layer) > 0) animator.SetBool("In_Idle", In_Idle);
    }

    void OnExit(Animator& animator, const AnimatorStateInfo& state) override {
        if (animator.GetLayerWeight(state.layer) == 0 || !IsInFight()) return;
        if (SetTagEvent) animator.SetBool("TagEvent", true);
        // This comes last, because the end of a sequence may take the model away.
        if (IsExitSeqence && !animator.GetBool("Anim_Interrupt")) WrestlerFightController::Instance()->Skip();
    }

    bool In_Idle = false;
    bool IsExitSeqence = false;
    bool SetTagEvent = false;
};

/// In a fight, looks up a speed by one parameter and keeps it in another for as long as the state lasts.
class AnimSpeedSmb : public StateBehaviour {
    struct AnimSpeedItem {
        int control_index;
        float speed;
    };

    void Read(const JsonView& settings) override {
        SpeedParameter = settings["SpeedParameter"].AsText("");
        ControlParameter = settings["ControlParameter"].AsText("");
        TargetLayer = settings["TargetLayer"].AsInt(0);
        for (const JsonView item : settings["ControlSpeedList"].GetElements()) {
            ControlSpeedList.push_back({item["control_index"].AsInt(0), item["speed"].AsFloat(1)});
        }
    }

    void OnEnter(Animator& animator, const AnimatorStateInfo&) override {
        if (!IsInFight() || SpeedParameter.empty()) return;
        originalSpeed = animator.GetFloat(SpeedParameter);
        isDue = !ControlParameter.empty();
    }

    void OnUpdate(Animator& animator, const AnimatorStateInfo&) override {
        if (!isDue || animator.GetLayerWeight(TargetLayer) < 1) return;
        const auto control = static_cast<int>(animator.GetFloat(ControlParameter));
        const auto item = std::ranges::find(ControlSpeedList, control, &AnimSpeedItem::control_index);
        if (item == ControlSpeedList.end()) return;
        animator.SetFloat(SpeedParameter, item->speed);
        isDue = false;
    }

    void OnExit(Animator& animator, const AnimatorStateInfo&) override {
        if (originalSpeed) animator.SetFloat(SpeedParameter, *std::exchange(originalSpeed, {}));
        isDue = false;
    }

    std::string SpeedParameter;
    std::string ControlParameter;
    std::vector<AnimSpeedItem> ControlSpeedList;
    /// The list applies only while this layer has its full weight.
    size_t TargetLayer = 0;

    std::optional<float> originalSpeed;
    bool isDue = false;
};

/// Gives the model the scale of the parameter "Wrestler_Scale" for the state.
class ScaleAnimSmb : public StateBehaviour {
    void Read(const JsonView& settings) override {
        UseXMLData = settings["UseXMLData"].AsBool(true);
        ResetScaleAfterState = settings["ResetScaleAfterState"].AsBool(true);
        RestrictToFrontEnd = settings["RestrictToFrontEnd"].AsBool(true);
    }

    void OnEnter(Animator& animator, const AnimatorStateInfo&) override {
        OriginalModelScale = animator.GetTransform().GetLocalScale();
        if (!UseXMLData || (RestrictToFrontEnd && !SceneFlowManager::InFrontEnd())) return;
        animator.GetTransform().SetLocalScale(Vec3(animator.GetFloat("Wrestler_Scale")));
    }

    void OnExit(Animator& animator, const AnimatorStateInfo&) override {
        if (ResetScaleAfterState) animator.GetTransform().SetLocalScale(OriginalModelScale);
    }

    bool UseXMLData = true;
    bool ResetScaleAfterState = true;
    bool RestrictToFrontEnd = true;
    Vec3 OriginalModelScale{1};
};

}  // namespace

STATE_BEHAVIOUR(WrestlerAnimSmb);
STATE_BEHAVIOUR(AnimSpeedSmb);
STATE_BEHAVIOUR(ScaleAnimSmb);
