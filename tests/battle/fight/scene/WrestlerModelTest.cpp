#include "battle/fight/scene/WrestlerModel.h"

#include "battle/fight/effects/VFXManager.h"
#include "battle/fight/scene/WrestlerFightController.h"
#include "engine/files/Assets.h"
#include "engine/sound/AudioMixer.h"
#include "resources/audio/QelSoundPlayer.h"
#include "superstars/rules/WrestlerItem.h"
#include "support/DemoTables.h"
#include "support/SceneTest.h"

namespace {

class WrestlerModelTest : public SceneTest {
protected:
    DemoTables tables;
    Hold pan = Assets::AddRoot(ContentFolder::Demo().GetRoot() / "bundles/odb/weapons/pan");
};

TEST_F(WrestlerModelTest, BothSidesGetTheirHitsAndSoundsFromThePackagesOfTheirWeapons) {
    const auto ring = Build(R"({"canvas": 0, "children": [{"class": "ODBManager"}, {"use": "audio/Sound"},
                                {"use": "ui/shared-sprites"}, {"use": "battle/fight-ring"}]})")
                          ->GetComponentInChildren<WrestlerFightController>();
    for (const PlayerType side : {PlayerType::User, PlayerType::Opponent})
        ring->LoadTeam(side, {Entrant::Of(std::make_shared<WrestlerItem>("CH_chef")),
                              Entrant::Of(std::make_shared<WrestlerItem>("CH_comet"))});
    RunFrames(3);
    for (const Ref<WrestlerModel>& model : FindAll<WrestlerModel>()) {
        const bool hasPan = model->seat.index == 0;
        EXPECT_EQ(model->GetHitEffectType(), hasPan ? AttackEffectType::SwordSlash : AttackEffectType::None);
    }
    QelSoundPlayer::Instance()->PlayPackageSound("SS_chef", 0);
    EXPECT_EQ(AudioMixer::Get().GetVoices().back()->clip.GetName(), "fight/pan");
}

}  // namespace
