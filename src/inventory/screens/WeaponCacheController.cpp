#include <algorithm>
#include <cmath>

#include "core/params/MiscParams.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/ornaments/Stars.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "icons/SharedSpritesHolder.h"
#include "inventory/WeaponCache.h"
#include "inventory/WeaponRequests.h"
#include "inventory/rules/WeaponRules.h"
#include "inventory/tables/WeaponCacheLimitData.h"
#include "profile/SamplePlayer.h"
#include "profile/account/GRPlayerData.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/tables/CurrencyData.h"
#include "resources/loading/ShowPicture.h"
#include "roster/SampleRoster.h"
#include "roster/UpgradePrompts.h"
#include "roster/tiles/Portraits.h"
#include "roster/tiles/RarityStars.h"
#include "roster/tiles/WeaponTileScript.h"
#include "superstars/rules/WeaponItem.h"
#include "superstars/rules/WrestlerClass.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/overlays/ToolTip.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/Ramp.h"
#include "ui/framework/widgets/DropDownControllerScript.h"
#include "ui/parts/PricePlate.h"

namespace {

using FilterType = WeaponListing::FilterType;

constexpr float xpPresentationTime = 0.4f;
constexpr std::array sortNames = {"!!SORT_TALENT", "!!SORT_LEVEL", "!!SORT_RARITY"};
constexpr std::array filterNames = {"!!GEM_RED",
                                    "!!GEM_GREEN",
                                    "!!GEM_BLUE",
                                    "!!GEM_PURPLE",
                                    "!!GEM_YELLOW",
                                    "!!GEM_BLACK",
                                    "!!NEW",
                                    "!!WEAPON_FILTER_UNEQUIPPED",
                                    "!!WEAPON_FILTER_SELECTED"};

/// A wrestler who could carry the focused weapon.
class WeaponCharacterSelectTileScript : public Component {
public:
    WrestlerPtr Character;

    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, frame, imgCharacter, rarityStars, textLevel);
    }

    void Populate(const WrestlerPtr& wrestler) {
        Character = wrestler;
        frame->SetSprite(SharedSpritesHolder::Instance()->GetRarityFrameSprite(wrestler->Form->Rarity));
        ShowPortrait(imgCharacter, *wrestler);
        SetEarnedStars(*rarityStars, wrestler->Form->Rarity);
        textLevel->SetText(std::to_string(wrestler->Level()));
    }

private:
    Ref<Image> frame, imgCharacter;
    Ref<Stars> rarityStars;
    Ref<Label> textLevel;
};

/// All of the player's weapons. The focused one can be equipped, dropped, or improved by consuming others. It starts
/// on the weapon "equippedWeapon" in the mode "startMode", and stays open while it holds more than it has room for.
class WeaponCacheController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, panel, list, buttonBars, goSortRoot, sortDropDown, filterDropDown, sortArrow, valEquipRequirement,
               valSlotCount, expandButton, goWarning, impButton, valImproveLv, valImproveDescription, imgLevelFillbar,
               improveButton);
        ACTIONS(f, OnClickEquip, OnClickImprove, OnClickCancel, OnClickDrop, OnClickImproveProceed, OnClickIncreaseCap,
                OnClickSortReverse, OnCharacterTileTapped, OnImproveRefused, OnProceedRefused);
    }

    Routine PushRoutine(ScreenInfo info) override {
        listing.filters.reset();
        FillDropDowns();
        const auto weapon = info.TryGet<WeaponPtr>("equippedWeapon");
        if (weapon) currentWeapon = GRResourceData::Current().FindWeapon(weapon->UniqueID);
        SetMenuMode(currentWeapon ? info.TryGet<WeaponMenuMode>("startMode") : WeaponMenuMode::MAIN);
        co_await PopupContentScreen::PushRoutine(info);
    }

    // The weapons that were chosen are gone if the modal above has consumed them.
    void OnFocus() override {
        PopupContentScreen::OnFocus();
        if (!consumed.empty() && !GRResourceData::Current().FindWeapon(consumed.front()->UniqueID))
            return OnWeaponChanged();
        // An offer that was bought above may have brought some.
        if (menuMode != WeaponMenuMode::EQUIP) ListWeapons();
        Refresh();
    }

    void Back() override {
        if (!GRResourceData::Current().IsWeaponCacheFull()) return PopupContentScreen::Back();
        SimplePopupController::Instance()->ShowMessage("!!WEAPON_CACHE_FULL_TITLE", "!!WEAPON_CACHE_FULL_DESC");
    }

private:
    // What is shown

    void SetMenuMode(WeaponMenuMode mode) {
        menuMode = mode;
        consumed.clear();
        if (mode == WeaponMenuMode::IMPROVE) xpFillValue = WeaponRules::PlanImprovement(*currentWeapon, {}).progress;
        RefreshFromTop();
    }

    void RefreshFromTop() {
        if (menuMode == WeaponMenuMode::EQUIP) {
            ListCharacters();
        } else {
            ListWeapons();
        }
        list->ScrollTo(0);
        Refresh();
    }

    void Refresh() {
        for (int bar = 0; bar < std::ssize(buttonBars); ++bar)
            buttonBars[bar]->SetActive(currentWeapon && bar == static_cast<int>(menuMode));
        goSortRoot->SetActive(menuMode != WeaponMenuMode::EQUIP);
        valEquipRequirement->GetObject().SetActive(menuMode == WeaponMenuMode::EQUIP);
        list->Refresh();
        ShowSlotCount();

        panel->Show(currentWeapon.get(), GRResourceData::Current().GetWrestlerWithWeapon(currentWeapon.get()).get());
        if (!currentWeapon) return;
        WeaponCache::MarkSeen(*currentWeapon);
        impButton->SetInteractable(WeaponCache::GetImproveObstacle(*currentWeapon).empty());
        if (menuMode == WeaponMenuMode::IMPROVE) ShowImprovement();
    }

    void ShowSlotCount() {
        const bool isFull = GRResourceData::Current().IsWeaponCacheFull();
        valSlotCount->SetText(fmt::format("<color={}>{}</color> / {}", isFull ? "red" : "ink",
                                          GRResourceData::Current().Weapons.size(),
                                          GRResourceData::Current().WeaponInventorySpace));
        goWarning->SetActive(isFull);
        expandButton->SetActive(GetNextCap() != nullptr);
    }

    void ListWeapons() {
        weapons.clear();
        for (const auto& [uniqueId, weapon] : GRResourceData::Current().Weapons) {
            const WeaponListing::Marks marks{
                .isNew = GRPlayerData::Current().Trackers.IsWeaponNew(uniqueId),
                .isEquipped = GRResourceData::Current().GetWrestlerWithWeapon(weapon.get()) != nullptr,
                .isSelected = IsSelected(weapon)};
            const bool isImproved = menuMode == WeaponMenuMode::IMPROVE && weapon == currentWeapon;
            if (!isImproved && listing.Passes(*weapon, marks)) weapons.push_back(weapon);
        }
        listing.Sort(weapons);
        if (!currentWeapon && !weapons.empty()) currentWeapon = weapons.front();
        list->emptyText = "!!WEAPON_CACHE_EMPTY";
        list->Show<WeaponTileScript>(weapons, [this](WeaponTileScript& tile, const WeaponPtr& weapon) {
            tile.Populate({weapon, IsSelected(weapon), {this, &WeaponCacheController::OnWeaponTileTapped}});
        });
    }

    void ListCharacters() {
        std::vector<WrestlerPtr> wrestlers;
        for (const WrestlerPtr& wrestler : GRResourceData::Current().Wrestlers) {
            if (WeaponRules::FitsClass(*currentWeapon, *wrestler)) wrestlers.push_back(wrestler);
        }
        list->emptyText = "!!WEAPON_NO_CARRIERS";
        list->Show<WeaponCharacterSelectTileScript>(wrestlers, &WeaponCharacterSelectTileScript::Populate);
        valEquipRequirement->SetText(FillText(
            "!!WEAPON_EQUIP_REQUIREMENT",
            {{"class", WrestlerClass::GetClassName(currentWeapon->Weapon->Color)}, {"lv", currentWeapon->Level()}}));
    }

    bool IsSelected(const WeaponPtr& weapon) const {
        return menuMode == WeaponMenuMode::IMPROVE ? std::ranges::count(consumed, weapon) > 0 : weapon == currentWeapon;
    }

    void OnWeaponTileTapped(WeaponPtr weapon) {
        WeaponCache::MarkSeen(*weapon);
        if (menuMode == WeaponMenuMode::MAIN) {
            currentWeapon = weapon;
        } else if (std::erase(consumed, weapon) == 0 && !improvement.reachesMaxLevel) {
            consumed.push_back(weapon);
        }
        Refresh();
    }

    void OnWeaponChanged() {
        SetMenuMode(WeaponMenuMode::MAIN);
        panel->PlayGain();
    }

    // Sorting and filtering

    void FillDropDowns() {
        for (int index = 0; index < std::ssize(sortNames); ++index) {
            sortDropDown->DefineDropDownDataItem(
                {.index = index, .textA = sortNames[index], .isSelected = index == static_cast<int>(listing.sortType)});
        }
        for (int index = 0; index < std::ssize(filterNames); ++index) {
            filterDropDown->DefineDropDownDataItem(
                {.index = index, .textA = filterNames[index], .showCheckbox = FilterType(index) >= FilterType::New});
        }
        sortDropDown->onSelectIndex.Connect(this, &WeaponCacheController::OnClickSortType);
        filterDropDown->onSelectIndex.Connect(this, &WeaponCacheController::OnClickFilterType);
        ShowSortDirection();
    }

    void ShowSortDirection() { sortArrow->SetLocalScale(Vec3(1, listing.isReversed ? -1 : 1, 1)); }

    void OnClickSortType(int index) {
        listing.sortType = WeaponListing::SortType(index);
        RefreshFromTop();
    }

    void OnClickSortReverse() {
        listing.isReversed = !listing.isReversed;
        ShowSortDirection();
        RefreshFromTop();
    }

    void OnClickFilterType(int index) {
        listing.Toggle(FilterType(index));
        for (int row = 0; row < std::ssize(filterNames); ++row)
            filterDropDown->SetSelectedFlag(row, listing.filters[row]);
        RefreshFromTop();
    }

    // Equipping and dropping

    void OnClickEquip() { SetMenuMode(WeaponMenuMode::EQUIP); }
    void OnClickCancel() { SetMenuMode(WeaponMenuMode::MAIN); }

    void OnCharacterTileTapped(Ref<WeaponCharacterSelectTileScript> tile) {
        WeaponCache::Equip(tile->Character, currentWeapon, {this, &WeaponCacheController::OnWeaponChanged});
    }

    void OnClickDrop() {
        SimplePopupController::Instance()->ShowPrompt(
            {.title = "!!WEAPON_DROP_TITLE",
             .body = FillText("!!WEAPON_DROP_DESC", {QelLocalization::Get(currentWeapon->Weapon->Name)}),
             .positiveCallback = Callback<>(this, [this] { StartRoutine(Drop()); }),
             .buttonText = "!!WEAPON_BUTTON_DROP",
             .noButtonText = "!!BUTTON_CANCEL"});
    }

    Routine Drop() {
        const ServerOp op = WeaponRequests::DropWeapon(currentWeapon);
        co_await op->SendAndBlock();
        if (!op->succeeded) co_return;
        // The next one in the list is worth about as much, so a hasty second drop costs no treasure.
        const size_t place = std::ranges::find(weapons, currentWeapon) - weapons.begin();
        currentWeapon = nullptr;
        ListWeapons();
        if (!weapons.empty()) currentWeapon = weapons[std::min(place, weapons.size() - 1)];
        Refresh();
    }

    // Improving

    void OnClickImprove() { SetMenuMode(WeaponMenuMode::IMPROVE); }

    void OnImproveRefused() {
        ToolTip::Explain(impButton->GetObject(), WeaponCache::GetImproveObstacle(*currentWeapon));
    }

    void OnProceedRefused() { ToolTip::Explain(improveButton->GetObject(), "!!WEAPON_PICK_FIRST"); }

    void ShowImprovement() {
        improvement = WeaponRules::PlanImprovement(*currentWeapon, consumed);
        panel->ShowPreview(*currentWeapon, improvement.newLevel);
        valImproveDescription->SetText(FillText("!!WEAPON_IMPROVE_DESC", {consumed.size()}));
        improveButton->SetPrice(CurrencyIds::SoftCurrency, improvement.cost,
                                GRResourceData::Current().SoftCurrency() >= improvement.cost);
        improveButton->GetComponent<Button>()->SetInteractable(!consumed.empty());
        xpPresentation.Stop();
        xpPresentation = StartRoutine(Ramp(xpFillValue, improvement.progress, xpPresentationTime,
                                           {this, &WeaponCacheController::UpdateImproveInfo}));
    }

    void UpdateImproveInfo(float progress) {
        xpFillValue = progress;
        if (menuMode != WeaponMenuMode::IMPROVE) return;
        imgLevelFillbar->SetFillAmount(progress - std::floor(progress));
        valImproveLv->SetText(WeaponCache::DescribeLevelStep(currentWeapon->Level(), static_cast<int>(progress),
                                                             improvement.reachesMaxLevel));
    }

    void OnClickImproveProceed() {
        UpgradePrompts::WhenAffordable(CurrencyIds::SoftCurrency, improvement.cost,
                                       {this, &WeaponCacheController::OpenWeaponUpgradeModal});
    }

    void OpenWeaponUpgradeModal() {
        UIManager::Instance()->QueuePush(
            "frontEnd_weapon_upgrade_modal",
            ScreenInfo().Add("targetWeapon", currentWeapon).Add("consumeWeapons", consumed));
    }

    // Expanding

    static const WeaponCacheLimitData* GetNextCap() {
        return WeaponCacheLimitDataManager::Instance().GetNextCap(GRResourceData::Current().WeaponInventorySpace);
    }

    void OnClickIncreaseCap() {
        UpgradePrompts::WhenAffordable(MiscParams::WeaponCacheLimitExpandCurrency(), GetNextCap()->HCCost,
                                       {this, &WeaponCacheController::OfferExpansion});
    }

    void OfferExpansion() {
        const WeaponCacheLimitData& next = *GetNextCap();
        const int room = next.Limit - GRResourceData::Current().WeaponInventorySpace;
        const auto* price = CurrencyDataManager::Instance().GetData(MiscParams::WeaponCacheLimitExpandCurrency());
        SimplePopupController::Instance()->ShowPrompt(
            {.title = "!!WEAPON_EXPAND_TITLE",
             .body = FillText("!!WEAPON_EXPAND_DESC",
                              {room, {"amount", next.HCCost}, {"currency", price->CurrencyName(next.HCCost)}}),
             .positiveCallback = Callback<>(this, [this] { StartRoutine(Expand()); }),
             .buttonText = "!!WEAPON_BUTTON_EXPAND",
             .noButtonText = "!!BUTTON_CANCEL",
             .cost = PopupData::Cost{MiscParams::WeaponCacheLimitExpandCurrency(), next.HCCost}});
    }

    Routine Expand() {
        const ServerOp op = WeaponRequests::IncreaseCap();
        co_await op->SendAndBlock();
        ShowSlotCount();
    }

    /// The order lasts as long as the program runs, the filters as long as the screen.
    static inline WeaponListing listing;

    Ref<WeaponPanel> panel;
    Ref<TileList> list;
    /// There is one for each mode.
    std::vector<Ref<SceneObject>> buttonBars;
    Ref<SceneObject> goSortRoot, expandButton, goWarning;
    Ref<DropDownControllerScript> sortDropDown;
    Ref<DropDownFilterControllerScript> filterDropDown;
    Ref<Transform> sortArrow;
    Ref<Label> valEquipRequirement, valSlotCount, valImproveLv, valImproveDescription;
    Ref<Button> impButton;
    Ref<Image> imgLevelFillbar;
    Ref<PricePlate> improveButton;

    WeaponMenuMode menuMode = WeaponMenuMode::MAIN;
    /// Those in the list, in its order.
    std::vector<WeaponPtr> weapons;
    WeaponPtr currentWeapon;
    /// The weapons that are chosen to be consumed, also those that a filter hides.
    std::vector<WeaponPtr> consumed;
    WeaponImprovement improvement;
    float xpFillValue = 0;
    RoutineHandle xpPresentation;
};

void FillCharacterSample(WeaponCharacterSelectTileScript& tile) {
    tile.Populate(MakeSamplePlayer().GetWrestler("CH_boogie"));
}

ScreenInfo MakeCacheSample() {
    return ScreenInfo().Add("equippedWeapon", SampleRoster::AddWeapons());
}

}  // namespace

SCREEN("frontEnd_weapon_character_select_tile", WeaponCharacterSelectTileScript, FillCharacterSample);
SCREEN("frontEnd_weapon_cache", WeaponCacheController, MakeCacheSample);
