#include "battle/fight/scene/WrestlerModel.h"

#include "battle/fight/effects/VFXManager.h"
#include "battle/fight/scene/WrestlerFightController.h"
#include "engine/files/Assets.h"
#include "engine/files/AtomicFile.h"
#include "engine/files/TemporaryFolder.h"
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
        EXPECT_EQ(model->GetHitStyle().type, hasPan ? AttackEffectType::SwordSlash : AttackEffectType::None);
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
    EXPECT_EQ(chef->GetHitStyle().type, AttackEffectType::None);
    const auto hasArrived = [&] {
        for (const Completion& download : std::exchange(server->downloads, {})) download.Done();
        return chef->GetHitStyle().type == AttackEffectType::SwordSlash;
    };
    EXPECT_TRUE(RunUntil(hasArrived));
}

TEST_F(WrestlerModelTest, AWeaponRepeatsTheLastHitOfAMoveAndLetsAnOpponentStrikeFromAfar) {
    const TemporaryFolder folder;
    ASSERT_TRUE(WriteFileAtomically(folder / "templates/AnimPackage/Pan/Pan.json", R"(
        {"class": "OSPWeaponPackage", "pkgType": "WEAPON", "HitEffectTemplate": "effects/gong", "TotalHitCount": 3,
         "HitInterval": 0.2, "OpponentAtkBehavior": "InPlace"})"));
    const Hold slingshot = Assets::AddRoot(folder.GetPath());
    const auto ring = BuildRing();
    for (const PlayerType side : {PlayerType::User, PlayerType::Opponent})
        ring->LoadTeam(side, {Entrant::Of(std::make_shared<WrestlerItem>("CH_chef"))});
    RunFrames(3);

    std::vector<int> damages;
    ring->hitLanded.Connect(ring.Get(), [&](const RingHit& hit) { damages.push_back(hit.damage); });
    /// How near the two came to each other.
    const auto play = [&](const RingAttack& attack) {
        const std::vector<Ref<WrestlerModel>> chefs = FindAll<WrestlerModel>();
        float nearest = 1000;
        ring->PlayDamageSequence(attack, {});
        EXPECT_TRUE(RunUntil([&] {
            const auto getPlace = [&](int index) { return chefs[index]->GetPerformer().GetPlace("hips"); };
            nearest = std::min(nearest, glm::distance(getPlace(0), getPlace(1)));
            return !ring->IsPlaying();
        }));
        return nearest;
    };
    EXPECT_LT(play({.kind = RingAttack::Kind::Move, .act = "dropkick", .damage = 100}), 200);
    EXPECT_EQ(damages, (std::vector{25, 25, 50}));
    EXPECT_GT(play({.attacker = {PlayerType::Opponent}, .target = {PlayerType::User}, .damage = 60}), 200);
    EXPECT_EQ(damages.back(), 60);
}

}  // namespace
