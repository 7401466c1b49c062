#include "battle/fight/scene/WrestlerModel.h"

#include "battle/fight/effects/VFXManager.h"
#include "battle/fight/scene/WrestlerFightController.h"
#include "engine/files/Assets.h"
#include "engine/sound/AudioMixer.h"
#include "resources/audio/QelSoundPlayer.h"
#include "resources/loading/QelResourceManager.h"
#include "superstars/rules/WrestlerItem.h"
#include "support/DemoTables.h"
#include "support/SceneTest.h"

namespace {

class WrestlerModelTest : public SceneTest {
protected:
    DemoTables tables;
    Hold pan = Assets::AddRoot(ContentFolder::Demo().GetRoot() / "bundles/odb/weapons/pan");

    static Ref<WrestlerFightController> BuildRing() {
        return Build(R"({"canvas": 0, "children": [{"class": "ODBManager"}, {"use": "audio/Sound"},
                         {"use": "ui/shared-sprites"}, {"use": "battle/fight-ring"}]})")
            ->GetComponentInChildren<WrestlerFightController>();
    }
};

/// A server on which every download stalls.
struct StalledServer : Component, IBundleSource {
    std::vector<Completion> downloads;
    void LoadAssetBundle(const BundleRequest&, Completion loaded) override { downloads.push_back(std::move(loaded)); }
};

TEST_F(WrestlerModelTest, BothSidesGetTheirHitsAndSoundsFromThePackagesOfTheirWeapons) {
    const auto ring = BuildRing();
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

TEST_F(WrestlerModelTest, AFightBeginsWithoutPackagesThatDoNotComeAndUsesThemLater) {
    const auto ring = BuildRing();
    QelResourceManager::Instance()->forceLoadODBSS = true;
    const Ref<StalledServer> server = SceneObject::Create("Server")->AddComponent<StalledServer>();
    bool isReady = false;
    ring->LoadTeam(PlayerType::User, {Entrant::Of(std::make_shared<WrestlerItem>("CH_chef"))},
                   Completion([&](Outcome) { isReady = true; }));
    EXPECT_TRUE(RunUntil([&] { return isReady; }));
    const Ref<WrestlerModel> chef = FindFirst<WrestlerModel>();
    EXPECT_EQ(chef->GetHitEffectType(), AttackEffectType::None);
    const auto hasArrived = [&] {
        for (const Completion& download : std::exchange(server->downloads, {})) download.Done();
        return chef->GetHitEffectType() == AttackEffectType::SwordSlash;
    };
    EXPECT_TRUE(RunUntil(hasArrived));
}

}  // namespace
