// The two popups of the gear tab.

#include <optional>

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/effects/Effect.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "icons/ItemIcons.h"
#include "inventory/tables/BoostData.h"
#include "modes/pve/ItemFinder.h"
#include "net/protocol/InventoryRecords.h"
#include "profile/SamplePlayer.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/rules/InventoryItem.h"
#include "profile/tables/CurrencyData.h"
#include "profile/tables/RecipeData.h"
#include "resources/audio/SoundEffect.h"
#include "roster/UpgradePrompts.h"
#include "roster/UpgradeRequests.h"
#include "roster/rules/RecipeTrail.h"
#include "roster/tiles/NeededItemTile.h"
#include "superstars/rules/WrestlerGear.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/upgrades/VornGearData.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/overlays/ToolTip.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"
#include "ui/parts/PricePlate.h"

namespace {

int GetHeld(std::string_view currencyId) {
    return GRResourceData::Current().GetCurrencyAmount(currencyId);
}

void ShowPrice(PricePlate& plate, const ItemDataStrings& price) {
    if (price.CurrencyAmount < 1) return plate.SetPriceText("!!FREE");
    plate.SetPrice(price.CurrencyID, price.CurrencyAmount, GetHeld(price.CurrencyID) >= price.CurrencyAmount);
}

/// Money is a recipe's fee, and all else its materials.
bool IsFee(const ItemDataStrings& input) {
    return InventoryItem(input.CurrencyID).IsCurrencyCategory(CurrencyCategoryEnum::NormalCurrency);
}

/// Shows the item of the slot "targetIndex" of the wrestler "vorn_item". The player equips it, or crafts it and
/// whatever its recipe lacks.
class GearEquipController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, gearListRoot, arrowTemplate, itemTileTemplate, gearImage, gearName, gearCount, gearStats,
               gearDescription, textRequirement, goCraftBody, recipeGrid, btnCraft, btnEquip, btnFind, goCheckmark,
               craftEffectTween, equipSound);
        ACTIONS(f, OnClickEquip, OnClickCraft, OnClickFind, OnEquipRefused, OnCraftRefused);
    }

    Routine PushRoutine(ScreenInfo info) override {
        wrestler = info.Get<WrestlerPtr>("vorn_item");
        index = info.Get<int>("targetIndex");
        tier = WrestlerGear::GetTier(*wrestler);
        trail.emplace(GetSlot().GearCurrency, GetHeld);
        Populate();
        co_await PopupContentScreen::PushRoutine(info);
    }

    void OnFocus() override {
        Populate();
        PopupContentScreen::OnFocus();
    }

private:
    const GearSlot& GetSlot() const { return *tier->GetSlot(index); }

    void Populate() {
        trail->LeaveCompleted();
        const bool isEquipped = wrestler->GearSlotState[index];
        const bool isShort = !isEquipped && trail->IsShort(trail->GetLayers().back());
        const bool isUnlocked = WrestlerGear::IsSlotUnlocked(*wrestler, index);
        ShowLayers();
        ShowItem(isEquipped);
        ShowRecipe(isEquipped ? nullptr : trail->GetRecipe());

        textRequirement->SetText(isUnlocked || isEquipped ? "" : DescribeRequirement());
        goCheckmark->SetActive(isEquipped);
        btnEquip->GetObject().SetActive(!isEquipped && !isShort);
        btnEquip->SetInteractable(isUnlocked);
        btnFind->SetActive(isShort);
    }

    std::string DescribeRequirement() const { return UpgradePrompts::DescribeNeed(GetSlot().Unlock); }

    void ShowLayers() {
        gearListRoot->DestroyChildren();
        gearListRoot->SetActive(!trail->IsAtRoot());
        if (trail->IsAtRoot()) return;
        for (size_t layer = 0; const ItemDataStrings& item : trail->GetLayers()) {
            if (layer > 0) arrowTemplate.Instantiate(gearListRoot);
            const Callback<> returnToIt(this, [this, layer] {
                trail->ReturnTo(layer);
                Populate();
            });
            itemTileTemplate.Instantiate(gearListRoot)->Show(item.CurrencyID, item.CurrencyAmount, returnToIt);
            ++layer;
        }
    }

    void ShowItem(bool isEquipped) {
        const ItemDataStrings& needed = trail->GetLayers().back();
        const InventoryItem item(needed.CurrencyID);
        const int held = GetHeld(needed.CurrencyID);
        ItemIcons::LoadItemTextureToImage(gearImage, item);
        gearName->SetText(item.GetItemName());
        gearCount->SetText(FillText(
            "!!GEAR_ITEM_COUNT",
            {{"amount", isEquipped ? std::to_string(held) : UpgradePrompts::FormatHeld(held, needed.CurrencyAmount)}}));
        gearStats->SetText(trail->IsAtRoot() ? tier->GetGearBenefitDescription(GetSlot()) : "");
        gearDescription->SetText(item.GetItemDescription());
    }

    void ShowRecipe(const RecipeData* offered) {
        recipe = offered;
        goCraftBody->SetActive(recipe != nullptr);
        recipeGrid->DestroyChildren();
        if (!recipe) return;

        fee = {};
        bool hasMaterials = true;
        for (const ItemDataStrings& input : recipe->Input) {
            if (IsFee(input) && !fee.IsValid()) {
                fee = input;
                continue;
            }
            Callback<> explore;
            if (trail->IsShort(input)) explore = {this, [this, input] { Explore(input); }};
            hasMaterials &= !trail->IsShort(input);
            itemTileTemplate.Instantiate(recipeGrid)->Show(input.CurrencyID, input.CurrencyAmount, explore);
        }
        ShowPrice(*btnCraft, fee);
        btnCraft->GetComponent<Button>()->SetInteractable(hasMaterials);
    }

    void Explore(const ItemDataStrings& input) {
        trail->Explore(input);
        Populate();
    }

    Routine OnClickEquip() {
        const ServerOp op = UpgradeRequests::EquipGear(*wrestler, index);
        co_await op->SendAndBlock();
        if (!op->succeeded) co_return;
        PlaySoundEffect(equipSound);
        CloseScreen();
    }

    // A visit to the store may change what the popup offers, so the recipe that was tapped is kept.
    void OnClickCraft() {
        UpgradePrompts::WhenAffordable(fee.CurrencyID, fee.CurrencyAmount,
                                       {this, [this, id = recipe->ID] { StartRoutine(Craft(id)); }});
    }

    Routine Craft(std::string recipeId) {
        const ServerOp op = MakeOp(CraftRequest{recipeId});
        co_await op->SendAndBlock();
        if (op->succeeded) co_await GearCraftSequence();
    }

    Routine GearCraftSequence() {
        const InputLock::Hold lock;
        const std::vector<Ref<NeededItemTile>> inputs = recipeGrid->GetComponentsInChildren<NeededItemTile>();
        for (const Ref<NeededItemTile>& input : inputs) {
            co_await Seconds(0.5f / static_cast<float>(inputs.size()));
            input->PlaySpend();
        }
        co_await Seconds(0.5f);
        craftEffectTween->Play();
        Effect::Spawn("power-born", gearImage->GetObject(), gearImage->GetTransform().GetPosition());
        ShowItem(false);
        co_await Seconds(1);
        Populate();
        PlaySoundEffect(equipSound);
    }

    void OnClickFind() { ItemFinder::OpenFindPopup(trail->GetLayers().back().CurrencyID); }
    void OnEquipRefused() { ToolTip::Explain(btnEquip->GetObject(), DescribeRequirement()); }
    void OnCraftRefused() { ToolTip::Explain(btnCraft->GetObject(), "!!GEAR_CRAFT_LACKING"); }

    Ref<SceneObject> gearListRoot;
    TemplateRef<> arrowTemplate;
    TemplateRef<NeededItemTile> itemTileTemplate;
    Ref<Image> gearImage;
    Ref<Label> gearName, gearCount, gearStats, gearDescription, textRequirement;
    Ref<SceneObject> goCraftBody, recipeGrid;
    Ref<PricePlate> btnCraft;
    Ref<Button> btnEquip;
    Ref<SceneObject> btnFind, goCheckmark;
    Ref<UITweenController> craftEffectTween;
    AudioClip equipSound;

    WrestlerPtr wrestler;
    const VornGearData* tier = nullptr;
    int index = 0;
    std::optional<RecipeTrail> trail;
    const RecipeData* recipe = nullptr;
    ItemDataStrings fee;
};

/// One slot of the tier that a level-up opens.
struct GearPreview {
    Ref<SceneObject> root;
    Ref<Image> image;
    Ref<Label> description;

    void Describe(Fields& f) { FIELDS(f, root, image, description); }
};

/// Sells the next gear tier of the wrestler "vorn_item", whose present one is complete.
class GearLevelUpController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, currentLevel, nextLevel, levelUpBonus, previewRoot, previews, levelUpButton);
        ACTIONS(f, OnClickUpgrade);
    }

    Routine PushRoutine(ScreenInfo info) override {
        wrestler = info.Get<WrestlerPtr>("vorn_item");
        const VornGearData& tier = *WrestlerGear::GetTier(*wrestler);
        const VornGearData& next = *WrestlerGear::GetTrack(*wrestler)->GetTier(wrestler->GearLevel + 1);
        price = tier.UpgradeCost;
        currentLevel->SetText(std::to_string(wrestler->GearLevel));
        nextLevel->SetText(next.MaxLevel() ? QelLocalization::Get("!!MAX") : std::to_string(wrestler->GearLevel + 1));
        ShowBonus(tier);
        ShowSlots(next);
        ShowPrice(*levelUpButton, price);
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    void ShowBonus(const VornGearData& tier) {
        std::string text = FillText("!!GEAR_TALENT_GAIN", {tier.PowerLevel});
        for (const GearBoost& bonus : tier.BaseBoosts)
            text += "\n" + bonus.boost.data->GetBoostDescriptionForceUpdate(true);
        levelUpBonus->SetText(text);
    }

    void ShowSlots(const VornGearData& next) {
        previewRoot->SetActive(!next.MaxLevel());
        for (int index = 0; const GearPreview& preview : previews) {
            const GearSlot* slot = next.GetSlot(index++);
            preview.root->SetActive(slot != nullptr);
            if (!slot) continue;
            ItemIcons::LoadItemTextureToImage(preview.image, InventoryItem(slot->GearCurrency.CurrencyID));
            preview.description->SetText(next.GetGearBenefitDescription(*slot));
        }
    }

    void OnClickUpgrade() {
        UpgradePrompts::WhenAffordable(price.CurrencyID, price.CurrencyAmount,
                                       {this, [this] { StartRoutine(Upgrade()); }});
    }

    Routine Upgrade() {
        const ServerOp op = UpgradeRequests::UpgradeGear(*wrestler);
        co_await op->SendAndBlock();
        if (op->succeeded) CloseScreen();
    }

    Ref<Label> currentLevel, nextLevel, levelUpBonus;
    Ref<SceneObject> previewRoot;
    std::vector<GearPreview> previews;
    Ref<PricePlate> levelUpButton;

    WrestlerPtr wrestler;
    ItemDataStrings price;
};

ScreenInfo MakeEquipSample() {
    GRResourceData& inventory = MakeSamplePlayer();
    inventory.CurrencyInventory["Gear_Boots_2"] = 0;
    const WrestlerPtr comet = inventory.GetWrestler("CH_comet");
    comet->GearLevel = 3;
    return ScreenInfo().Add("vorn_item", comet).Add("targetIndex", 1);
}

ScreenInfo MakeLevelUpSample() {
    const WrestlerPtr comet = MakeSamplePlayer().GetWrestler("CH_comet");
    comet->GearLevel = 2;
    return ScreenInfo().Add("vorn_item", comet);
}

}  // namespace

SCREEN("frontEnd_gear_equip", GearEquipController, MakeEquipSample);
SCREEN("frontEnd_gear_level_up", GearLevelUpController, MakeLevelUpSample);
