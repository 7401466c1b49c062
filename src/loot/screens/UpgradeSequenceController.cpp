/*
 * Plays the level-up of a wrestler's gear as one timed sequence that needs no tap. PushRoutine
 * turns the numbered currency parameters into filled tiles, and Perform walks over those tiles
 * three times: to slide them in, to polish them and to send them into the wrestler's chest. The
 * flash, the strap and the confetti follow inside Perform, because ShowEnd has no picture of its
 * own and simply leaves.
 */
#include "engine/routines/Waits.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "inventory/tiles/ItemTileScript.h"
#include "loot/screens/PresentationScreen.h"
#include "profile/tables/CurrencyData.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/stage/FrontEndWrestlerController.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/Ramp.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

/// One piece of gear. It slides in from its side, is polished, and flies into the wrestler.
class UpgradeSequence_GearTile : public Component {
public:
    Ref<ItemTileScript> item;
    Ref<UITweenController> showTween;
    Ref<UITweenController> scannerTween;

    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, item, showTween, scannerTween);
    }

    Routine FlyInto(Ref<SceneObject> target) {
        // Both ends are read once, before the flight, so a target that moves meanwhile is not
        // followed.
        const Vec3 from = GetTransform().GetPosition();
        const Vec3 to = target->GetTransform().GetPosition();
        // Squaring the time makes the tile start slowly and speed up. Halfway through, at 0.5, it
        // has covered a quarter of the path and has the scale 1 - 0.6 * 0.25 = 0.85; it arrives at
        // 0.4.
        const Callback<float> move(this, [=, this](float time) {
            GetTransform().SetPosition(glm::mix(from, to, time * time));
            GetTransform().SetLocalScale(Vec3(1 - 0.6f * time * time));
        });
        co_await Ramp(0, 1, 0.2f, move);
        GetObject().SetActive(false);
    }
};

/// Celebrates that the gear of its parameter "wrestler" has risen a level, and then closes itself. The parameters
/// "CURRENCY_ID_1" to "CURRENCY_ID_6" name the pieces that he wore.
class UpgradeSequenceController : public PresentationScreen {
public:
    void Describe(Fields& f) override {
        PresentationScreen::Describe(f);
        FIELDS(f, gearTiles);
    }

    Routine PushRoutine(ScreenInfo info) override {
        stage->SpawnWrestlerModel(info.Get<WrestlerPtr>("wrestler"));
        for (size_t i = 0; i < gearTiles.size(); ++i) {
            // The keys count from 1 and the tiles from 0. A number without a known currency leaves
            // its tile out, and the later pieces keep their own places: with pieces 1 and 3 alone,
            // tiles 0 and 2 are filled.
            const auto id = info.TryGet<std::string>(fmt::format("CURRENCY_ID_{}", i + 1));
            const CurrencyData* piece = CurrencyDataManager::Instance().GetData(id, AllowNull);
            if (!piece) continue;
            gearTiles[i]->item->Populate(RewardEntry(id, 1), ItemNumberOrientation::None, {.suppressInfo = true});
            filledTiles.push_back(gearTiles[i]);
        }
        co_await PresentationScreen::PushRoutine(info);
    }

private:
    Routine Perform() override {
        stage->ConvertToClassColor();
        stage->PlayWrestlerFuseEvoAnim("Guard");
        for (const Ref<UpgradeSequence_GearTile> tile : filledTiles) {
            tile->showTween->Play();
            co_await Seconds(0.1f);
        }
        co_await Seconds(0.2f);
        for (const Ref<UpgradeSequence_GearTile> tile : filledTiles) {
            tile->scannerTween->Play();
            SpawnEffect("power-born", tile->GetObject());
            co_await Seconds(0.2f);
        }
        co_await Seconds(0.3f);
        for (const Ref<UpgradeSequence_GearTile> tile : filledTiles) {
            // Awaiting the flight sends the tiles off one by one, and the hit effect comes when
            // its tile has arrived.
            co_await tile->FlyInto(chest);
            SpawnEffect("energy-hit", *chest, 1.6f);
        }

        stage->PlayWrestlerFuseEvoAnim("Enhance");
        co_await Seconds(0.75f);
        Flash();
        Announce("!!LOC_GEARLEVELUP");
        FireConfetti();
        // This wait is the time in which the player sees the strap and the confetti, as ShowEnd
        // closes the show without holding them.
        co_await Seconds(2);
    }

    // A skip therefore leaves at once, even before the strap has appeared.
    void ShowEnd() override { Leave(); }

    std::vector<Ref<UpgradeSequence_GearTile>> gearTiles;

    std::vector<Ref<UpgradeSequence_GearTile>> filledTiles;
};

ScreenInfo MakeUpgradeSequenceSample() {
    ScreenInfo info;
    int slot = 0;
    for (const CurrencyData* currency : CurrencyDataManager::Instance().GetDatabase()) {
        // The count is raised before it is used, so the keys run from 1 to 6, and further gear in
        // the table is ignored.
        if (currency->CurrencyCategory == CurrencyCategoryEnum::Gear && slot < 6)
            info.Add(fmt::format("CURRENCY_ID_{}", ++slot), currency->ID);
    }
    return info.Add("wrestler", std::make_shared<WrestlerItem>("CH_chef"));
}

}  // namespace

COMPONENT(UpgradeSequence_GearTile);
SCREEN("frontEnd_upgradeSequence", UpgradeSequenceController, MakeUpgradeSequenceSample);
