#include "battle/board/view/effects/Flight.h"
#include "battle/fight/hud/LootGemCounter.h"
#include "battle/level/hud/BattlePowerupButton.h"
#include "battle/level/hud/BattleVFXController.h"
#include "battle/level/hud/MoveCounter.h"
#include "battle/level/hud/TempAbilityHelp.h"
#include "battle/level/hud/wrestler/CharacterClipEventReceiver.h"
#include "core/gates/FeatureGateData.h"
#include "core/params/MiscParams.h"
#include "core/tables/ContentFolder.h"
#include "engine/animation/Animator.h"
#include "engine/canvas/Image.h"
#include "engine/figures/Figure.h"
#include "engine/scene/LiveComponents.h"
#include "engine/scene/Transform.h"
#include "support/PlayTest.h"
#include "support/TextTables.h"

namespace {

class LevelHudTest : public PlayTest {
protected:
    LevelHudTest() {
        Tables::LoadAll(ContentFolder::Demo());
        Show(R"({"children": [{"use": "ui/services"}, {"use": "battle/level-stage"}]})");
    }

    TextTables tables;
};

TEST_F(LevelHudTest, TheWarningComesEachTimeTheMovesStepDownOntoTheLowCountButNeverAfterAWin) {
    MoveCounter& counter = *FindFirst<MoveCounter>();
    int warnings = 0;
    counter.becameLow.Connect(&counter, [&](int) { ++warnings; });
    const int low = MiscParams::LowMoveValue();
    for (const int moves : {low + 1, low, low, low - 1, low, low + 1, low}) counter.Show(moves, false);
    EXPECT_EQ(warnings, 2);
    for (const int moves : {low + 1, low}) counter.Show(moves, true);
    EXPECT_EQ(warnings, 2);
}

TEST_F(LevelHudTest, ASecondBannerIsDroppedWhileTheFirstShows) {
    TempAbilityHelp& help = *TempAbilityHelp::Instance();
    help.StartBoardHelpSequence("First", "", 0.5f);
    help.StartBoardHelpSequence("Second", "", 0.5f);
    Play("wait 0.4 \n expect text boardHelpTitle First \n wait 0.6 \n expect gone boardHelpStrap");
    help.StartBoardHelpSequence("Third", "", 0.5f);
    Play("wait 0.4 \n expect text boardHelpTitle Third");
}

TEST_F(LevelHudTest, WhatIsThrownTakesTheCurveAndTheScalesOfItsSet) {
    using enum TrailVFXSet::CurveType;
    for (const auto& [curve, isBelow] : {std::pair(Original, false), {New, false}, {Sine, true}}) {
        TrailVFXSet set;
        set.TrailVFX = TemplateRef<>("battle/thrown");
        set.DestPos = {300, 0, 0};
        set.FlyTime = 1;
        set.curveType = curve;
        set.scaleValues = {1, 1, 3, 3};
        BattleVFXController::Instance()->PlaySingleTrail(set, Sprite::Load("gems/red"), 40);
        Play("wait 0.8");
        const Ref<Flight> thrown = FindFirst<Flight>();
        EXPECT_EQ(thrown->GetTransform().GetPosition().y < 0, isBelow) << GetEnumName(curve);
        EXPECT_NEAR(thrown->GetComponentInChildren<Image>()->GetTransform().GetLocalScale().x, 3, 0.1);
        Play("wait 2 \n expect gone Thrown");
    }
}

TEST_F(LevelHudTest, AnEmptyBoosterOffersMoreOnlyIfItCanBeBought) {
    const Ref<SceneObject> shown = Show(R"({"name": "Booster", "use": "battle/booster-button"})");
    BattlePowerupButton& button = *shown->GetComponent<BattlePowerupButton>();
    button.Init("Consumable_InMatch_Shuffle", 0);
    Play("expect exists Booster/emptyMark");

    FeatureGateDataManager::Instance().Unload();
    FeatureGateDataManager::Instance().LoadText(R"([{"id": "consumable_boosts", "a": false}])");
    button.Init("POWERUP_SHUFFLE", 0);
    Play(R"(expect gone Booster/emptyMark
            tap Booster
            wait text Balloon contains "none left")");
}

TEST_F(LevelHudTest, TheLootCounterCountsAtOnceAndItsTrunksFillAsTheGemsArrive) {
    Show(R"({"name": "Loot", "use": "screens/battle_loot_counter"})");
    LootGemCounter& counter = *LootGemCounter::Instance();
    // The demo's rewards need 3, 6 and 10 gems.
    counter.Show(7, 4);
    Play(R"(expect text Loot/counterLabel 7/10
            expect exists lootGemIcons[0]/check
            expect gone lootGemIcons[1]/check
            expect value lootGemIcons[1]/lootGemFill fillAmount between 0.33 0.34
            expect value lootGemIcons[2]/lootGemFill fillAmount 0)");
    EXPECT_NE(counter.GetNextLootGemTarget(2), counter.GetNextLootGemTarget(3));

    counter.Show(12, 12);
    Play("expect text Loot/counterLabel Max");
    EXPECT_FALSE(counter.GetNextLootGemTarget(10));
}

TEST_F(LevelHudTest, APackagesEffectStaysOnceOnItsBoneUntilTheStateIsLeft) {
    const JsonDocument json = JsonDocument::Parse(R"({"class": "DWAnimationPackage",
        "effects": {"CommonVFXList": [{"name": "Glove", "image": "gems/red"}]}})");
    const Ref<SceneObject> wrestler = Instantiate("battle/level-wrestler");
    wrestler->GetComponent<Figure>()->SetModel("comet");
    wrestler->GetComponent<CharacterClipEventReceiver>()->RegisterPackageItems(
        *Templates::Build(json.GetRoot())->GetComponent<DWAnimationPackage>());

    wrestler->GetComponent<Animator>()->SetBool("InPreAbility", true);
    Play("wait 2 \n expect exists Throws/Glove[1] \n expect gone Throws/Glove[2]");
    wrestler->GetComponent<Animator>()->SetBool("InPreAbility", false);
    Play("wait 0.2 \n expect gone Throws/Glove");
}

}  // namespace
