#include "battle/board/tables/LevelData.h"
#include "battle/level/hud/BoosterIcons.h"
#include "core/text/FillText.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "inventory/tables/ConsumableData.h"
#include "inventory/tiles/ItemInfo.h"
#include "profile/PlayerInfoScript.h"
#include "profile/SamplePlayer.h"
#include "profile/tables/CurrencyData.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

constexpr std::string_view boosterIds[] = {"Consumable_PreMatch_StarBoost", "Consumable_PreMatch_PowerBoost",
                                           "Consumable_PreMatch_Moves3", "Consumable_PreMatch_ShardCapture"};

/// One booster with what it does, and the level from which it can be used.
class BoostInfoRow : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, icon, title, description, lock, unlockText);
    }

    void Show(const ConsumableData& booster) {
        const GRPlayerData& account = GRPlayerData::Current();
        const int unlocking = LevelDataManager::Instance().GetLevelToUnlock(booster.ID);
        const bool isLocked = account.currentLevel < unlocking && !account.HasPurchasedBoost(booster.ID);
        icon->SetSprite(BoosterIcons::Get(booster.ID));
        icon->SetEffect(isLocked ? PictureEffect::Grey : PictureEffect::None);
        title->SetText(booster.ConsumableCurrency->CurrencyName());
        description->SetText(ItemInfo::Describe(InventoryItem(booster.ConsumableCurrency)));
        lock->SetActive(isLocked);
        // The booster can first be taken into the level after the one that unlocks it.
        const bool hasLevel = isLocked && unlocking < std::numeric_limits<int>::max();
        unlockText->SetText(hasLevel ? FillText("!!BOOSTER_FROM_LEVEL", {unlocking + 1}) : "");
    }

private:
    Ref<Image> icon;
    Ref<Label> title, description, unlockText;
    Ref<SceneObject> lock;
};

/// Explains the boosters that can be taken into a level.
class BoostInfoScreen : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, rows);
    }

    Routine PushRoutine(ScreenInfo info) override {
        for (size_t index = 0; index < rows.size(); ++index) {
            const ConsumableData* booster = ConsumableDataManager::Instance().GetData(boosterIds[index], AllowNull);
            rows[index]->GetObject().SetActive(booster);
            if (booster) rows[index]->Show(*booster);
        }
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    std::vector<Ref<BoostInfoRow>> rows;
};

ScreenInfo MakeBoostInfoSample() {
    MakeSamplePlayer();
    return {};
}

}  // namespace

COMPONENT(BoostInfoRow);
SCREEN("battle_boost_info", BoostInfoScreen, MakeBoostInfoSample);
