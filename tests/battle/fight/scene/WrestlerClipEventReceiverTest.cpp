/*
 * Sends clip events to a wrestler in a small stage scene and checks the effects and props that
 * come of them. Some events are handed straight to the receiver through Receive, while others
 * arise from acts that the model performs. The model is entered facing left, so the tests also
 * cover the mirroring of bones and effects. A partner matters too, as the target of a shot or as
 * someone the act must wait for.
 */
#include "battle/fight/scene/WrestlerClipEventReceiver.h"

#include "battle/fight/effects/EffectMotion.h"
#include "battle/fight/scene/WrestlerModel.h"
#include "battle/fight/scene/acts/ActLibrary.h"
#include "engine/animation/AnimationClip.h"
#include "engine/effects/Effect.h"
#include "engine/files/Assets.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Templates.h"
#include "support/SceneTest.h"

namespace {

class WrestlerClipEventReceiverTest : public SceneTest {
protected:
    // The model is initialised with its figure before its performer is placed on the mark.
    Ref<WrestlerModel> Enter(const char* figure, Mark mark) {
        const auto entered = Instantiate<WrestlerModel>("battle/ring-wrestler", stage);
        entered->Init({}, {figure});
        entered->GetPerformer().Place(mark);
        return entered;
    }
    void Receive(const ClipEvent& event) const { model->GetComponent<WrestlerClipEventReceiver>()->Receive(event); }
    static Vec3 Locate(const WrestlerModel& who, const char* bone) {
        return who.GetObject().FindByName(bone)->GetTransform().GetPosition();
    }

    // Must stay above `model`, whose initialiser calls Enter and uses this stage as the parent.
    Ref<SceneObject> stage = Build(R"({"use": "battle/vfx-manager"})");
    Ref<WrestlerModel> model = Enter("comet", {{150, 0, 0}, false});
};

TEST_F(WrestlerClipEventReceiverTest, EveryCueBelongsToAnActAndNamesWhatExists) {
    model->Perform("taunt", Enter("yeti", {{-150, 0, 0}, true}));
    RunFrames();
    const JsonDocument cues = Assets::ReadJson("animations/acts/act-cues.json");
    for (const auto& [act, json] : cues.GetRoot()["cues"].GetMembers()) {
        // Cues for the second wrestler carry the suffix " partner", which is cut off before the
        // act is looked up. Without the suffix, find gives npos and substr keeps the whole name.
        EXPECT_TRUE(ActLibrary::Get().Find(act.substr(0, act.find(" partner")))) << act;
        for (const ClipEvent& event : ActLibrary::Get().FindCues(act)->events) {
            const size_t before = FindAll<Effect>().size();
            Receive(event);
            // Effects of earlier cues may still be alive, so only growth counts. It must happen
            // exactly for the names that end in VFX.
            EXPECT_EQ(FindAll<Effect>().size() > before, event.name.ends_with("VFX")) << act << " " << event.text;
        }
    }
}

TEST_F(WrestlerClipEventReceiverTest, AnActsEffectFollowsTheMirroredBoneAndEndsWithTheAct) {
    model->Perform("conjure");
    ASSERT_TRUE(RunUntil([] { return static_cast<bool>(FindFirst<Effect>()); }, 1));
    RunFrames(5);
    EXPECT_LT(glm::distance(FindFirst<Effect>()->GetTransform().GetPosition(), Locate(*model, "Puppet_L_Hand")), 1);
    // The reference turns false once the effect is destroyed, which is what ends the wait.
    EXPECT_TRUE(RunUntil([] { return !FindFirst<Effect>(); }, 3));
}

TEST_F(WrestlerClipEventReceiverTest, CuesWaitForAFallenPartnerAndPlayOnTheLeaderAlone) {
    const Ref<WrestlerModel> target = Enter("yeti", {{-150, 0, 0}, true});
    target->Perform("down");
    model->Perform("dropkick", target);
    // The partner starts on the ground, so nothing may show yet at 0.7 seconds. By 1.2 seconds
    // there is exactly one effect, where a cue played by both wrestlers would give two.
    RunSeconds(0.7);
    EXPECT_FALSE(FindFirst<Effect>());
    RunSeconds(0.5);
    EXPECT_EQ(FindAll<Effect>().size(), 1u);
}

TEST_F(WrestlerClipEventReceiverTest, AShotFliesToThePartnersHead) {
    const Ref<WrestlerModel> target = Enter("yeti", {{-150, 0, 0}, true});
    model->Perform("taunt", target);
    RunFrames();
    Receive({.name = "ShootVFX", .floatValue = 0.2f});
    const Ref<Effect> shot = FindFirst<Effect>();
    // Slightly longer than the 0.2 given in the event, so the shot should have reached the head.
    RunSeconds(0.25);
    EXPECT_LT(glm::distance(shot->GetTransform().GetPosition(), Locate(*target, "Puppet_Head")), 5);
    // The puff at the hand was mirrored for him, who faces left.
    EXPECT_LT(FindFirst<FX_FlipTextureDirection>()->GetTransform().GetLocalScale().x, 0);
}

TEST_F(WrestlerClipEventReceiverTest, APropChangesHandsIsLetGoAndGoesWithTheAct) {
    model->Perform("taunt");
    RunFrames();
    Receive({.name = "ThrowAttach", .text = "Puppet_R_Hand", .object = "battle/hand-prop"});
    // The event names the right hand, but the prop hangs on the left one because the wrestler is
    // mirrored. The last child is the one attached most recently.
    const Ref<SceneObject> prop = model->GetObject().FindByName("Puppet_L_Hand")->GetChildren().back().get();
    // Without an object of its own, the event moves the prop that is already held.
    Receive({.name = "ThrowAttach", .text = "Puppet_Head"});
    EXPECT_EQ(prop->GetParent()->GetName(), "Puppet_Head");
    Receive({.name = "ThrowOnOff", .text = "battle/hand-prop"});
    EXPECT_FALSE(prop->IsActiveSelf());
    // The text is a list parted by colons, and a name that matches nothing must not keep the next
    // one from being shown.
    Receive({.name = "HideUnhideOBJ", .text = "Nothing:" + prop->GetName(), .intValue = 1});
    EXPECT_TRUE(prop->IsActiveSelf());
    Receive({.name = "ThrowDetach"});
    EXPECT_EQ(prop->GetParent(), stage);
    // Once let go, the prop belongs to the stage, yet it still has to vanish by itself within two
    // seconds.
    EXPECT_TRUE(RunUntil([&] { return !prop; }, 2));
}

}  // namespace
