/*
 * Lets the player choose experience items for a wrestler and spend them on levels. The `used`
 * amounts in `items` are the one record of the choice: the slider, the step buttons and the
 * pickers change them, and ShowChoice then redraws the whole area from them. Show has to come
 * first, because the other steps read the wrestler that it stores. A change by the player also
 * raises `choiceChanged`, while Show and RefreshOwnedAmounts leave it to their caller to update
 * what depends on the choice.
 */
#include "roster/screens/hub/LevelUpArea.h"

#include "core/text/FillText.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Slider.h"
#include "loot/bags/GrabBagPopup.h"
#include "loot/tables/GrabBagData.h"
#include "modes/pve/ItemFinder.h"
#include "profile/account/GRPlayerData.h"
#include "profile/rules/InventoryItem.h"
#include "profile/tables/CurrencyData.h"
#include "resources/loading/ShowPicture.h"
#include "roster/IRosterHub.h"
#include "roster/LevelUpRequest.h"
#include "roster/UpgradePrompts.h"
#include "roster/screens/hub/EnhancePopup.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/LevelCurve.h"
#include "ui/framework/overlays/ToolTip.h"
#include "ui/parts/PricePlate.h"

/// The picker of one experience item. A template without the plates and the count of owned ones only shows how many
/// are used.
class RosterSuperstarXPSpinner : public Component {
public:
    // The area sets this for its pickers but not for the small copies in the chosen row.
    std::function<void(int used)> onChanged;

    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, icon, counter, counterPattern, worth, plus, minus, group);
        ACTIONS(f, OnClickStep, OnClickItem);
    }

    void Show(const LevelUp::XpItem& newItem) {
        // The picture is asked for again only when the currency changes, since Show runs after
        // each click.
        if (item.currency != newItem.currency) ShowPicture(newItem.currency->IconTexture, icon);
        item = newItem;
        counter->SetText(FillText(counterPattern, {item.used, item.owned}));
        // This one check stands for `worth`, `minus` and `group` too, so a template has to bind
        // the four together or leave them all out.
        if (!plus) return;
        worth->SetText(FillText("!!LEVELUP_ITEM_XP", {item.xp}));
        plus->SetInteractable(item.used < item.owned);
        minus->SetInteractable(item.used > 0);
        group->SetAlpha(item.owned > 0 ? 1 : 0.35f);
    }

private:
    // The clamp turns a step of 10 with 3 used and 5 owned into 5. The result is not stored here:
    // the area may refuse it, and otherwise hands it back through Show.
    void OnClickStep(int step) { onChanged(std::clamp(item.used + step, 0, item.owned)); }

    void OnClickItem() {
        std::vector<std::string> allItems;
        for (const VornXPCurrencyValues* row : VornXPCurrencyValuesDataManager::Instance().GetDatabase())
            allItems.push_back(row->CurrencyID);
        ItemFinder::OpenFindPopup(item.currency->ID, allItems);
    }

    Ref<Image> icon;
    Ref<Label> counter;
    std::string counterPattern;
    Ref<Label> worth;
    Ref<Button> plus;
    Ref<Button> minus;
    Ref<CanvasGroup> group;

    // This copy is for display. The amounts that will be spent are in the area's own list.
    LevelUp::XpItem item;
};
COMPONENT(RosterSuperstarXPSpinner);
COMPONENT(LevelUpArea);

using enum LevelUpArea::LevelUpState;

void LevelUpArea::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, spinnerTemplate, spinnerList, chosenTemplate, chosenRow, nothingChosen, sliderRow, slider, targetLevel);
    FIELDS(f, levelUpButton, getMoreButton, maxLevelButton);
    ACTIONS(f, OnSliderMoved, OnClickLevelStep, OnClickLevelUp, OnLevelUpRefused, OnClickGetMore, OnClickWhatNext);
}

void LevelUpArea::Show(WrestlerPtr newWrestler) {
    wrestler = std::move(newWrestler);
    items = LevelUp::ListItems(*wrestler);
    // Pickers are kept from one wrestler to the next, and just the missing ones are created. The
    // picker at an index always stands for the item at that index, so the callback can capture the
    // index and stay valid when `items` is replaced.
    for (size_t index = spinners.size(); index < items.size(); ++index) {
        spinners.push_back(spinnerTemplate.Instantiate(spinnerList->content->GetObject()));
        spinners.back()->onChanged = [this, index](int used) { OnSpinnerChanged(index, used); };
        chosenItems.push_back(chosenTemplate.Instantiate(chosenRow));
    }
    // With the next level out of reach or behind a cap there is nothing to choose for, so the
    // amounts stay as ListItems gave them.
    if (GetState() == Available) LevelUp::ChooseForLevel(*wrestler, wrestler->Level() + 1, items);
    ShowChoice();
}

void LevelUpArea::RefreshOwnedAmounts() {
    // Comparing `owned` alone keeps the player's choice from counting as a change. Amounts of 5
    // and 2 against 5 and 1 differ, and so do lists of unequal length; both lead to a new choice.
    if (!std::ranges::equal(items, LevelUp::ListItems(*wrestler), {}, &LevelUp::XpItem::owned, &LevelUp::XpItem::owned))
        return Show(wrestler);
    // Even with the same items the money may have changed, and the price shows whether the player
    // can pay it.
    ShowChoice();
}

LevelUpArea::LevelUpState LevelUpArea::GetState() const {
    // The order of the checks decides which reason the player sees: a capped wrestler reports the
    // cap even when there are items enough for another level.
    if (wrestler->IsMaxLevel()) return MaxLevelReached;
    // A table may have fewer ranks than levels, and then no star lifts the cap.
    if (wrestler->IsLevelCapped()) return GetMissingStars() > 0 ? LevelCapReached : MaxLevelReached;
    return wrestler->CanLevelup() ? Available : NotEnoughXPCurrency;
}

int LevelUpArea::GetMissingStars() const {
    const GRPlayerData& player = GRPlayerData::Current();
    // The rank that is looked up has the number of the wrestler's next level. If it takes 120
    // stars and the player has 100, 20 are missing; zero or less means that stars are not what
    // holds him back.
    return player.GetXpToReachRank(wrestler->Level() + 1) - player.RankXP;
}

const GrabBagData* LevelUpArea::FindUpsellBag() const {
    // Both lookups may find nothing, either because the table has no row for the next level or
    // because the row names no known bag. Callers therefore have to test the result.
    const auto* next = VornLevelDataManager::Instance().GetData(std::to_string(wrestler->Level() + 1), AllowNull);
    if (!next) return nullptr;
    return GrabBagDataManager::Instance().GetData(next->ContextualUpsellBag, AllowNull);
}

void LevelUpArea::ShowChoice() {
    const LevelUpState state = GetState();
    for (size_t index = 0; index < items.size(); ++index) {
        spinners[index]->Show(items[index]);
        chosenItems[index]->Show(items[index]);
        chosenItems[index]->GetObject().SetActive(items[index].used > 0);
    }
    nothingChosen->SetActive(GetChosenXp() == 0);
    spinnerList->GetObject().SetActive(state == Available || state == NotEnoughXPCurrency);
    sliderRow->SetActive(state == Available);
    // In the other states the row is hidden, so the slider may keep an outdated range until it is
    // next shown.
    if (state == Available) ShowSlider();
    ShowButton(state);
}

void LevelUpArea::ShowSlider() {
    const int reached = LevelUp::GetReachedLevel(*wrestler, items);
    const int highest = wrestler->GetMaxLevelWithCurrentInventory();
    // A new range may move the knob, which is not the player's doing.
    isPlacingSlider = true;
    slider->SetRange(static_cast<float>(wrestler->Level()), static_cast<float>(highest));
    slider->SetValue(static_cast<float>(reached));
    isPlacingSlider = false;
    targetLevel->SetText(FillText("!!STATS_LEVEL", {reached, highest}));
}

void LevelUpArea::ShowButton(LevelUpState state) {
    // Exactly one of the three buttons is shown. The bag offer takes the place of the level-up
    // button when items are lacking and a bag exists; without a bag the level-up button stays and
    // its caption gives the reason.
    const bool offersBag = state == NotEnoughXPCurrency && FindUpsellBag();
    getMoreButton->SetActive(offersBag);
    maxLevelButton->SetActive(state == MaxLevelReached);
    levelUpButton->GetObject().SetActive(!offersBag && state != MaxLevelReached);

    const int reached = LevelUp::GetReachedLevel(*wrestler, items);
    // The pickers can be turned down until the items no longer fill a level, and then there is
    // nothing to buy even though the state is Available.
    levelUpButton->GetComponent<Button>()->SetInteractable(state == Available && reached > wrestler->Level());
    if (state != Available) {
        levelUpButton->SetCaption(state == LevelCapReached ? FillText("!!LEVEL_CAP_REACHED", {GetMissingStars()})
                                                           : "!!LEVELUP_MORE_FIRMWARE_NEEDED");
        // The same plate may have shown a price for an earlier state, so it has to be emptied.
        return levelUpButton->SetPriceText("");
    }
    const int cost = LevelUp::GetCost(*wrestler, GetChosenXp());
    // From level 7, reaching 8 shows the plain caption, while reaching 10 names the level.
    levelUpButton->SetCaption(reached > wrestler->Level() + 1 ? FillText("!!LEVELUP_TO", {reached}) : "!!LEVEL_UP");
    levelUpButton->SetPrice(CurrencyIds::SoftCurrency, cost,
                            cost <= wrestler->Owner().GetCurrencyAmount(CurrencyIds::SoftCurrency));
}

void LevelUpArea::Choose(int level, bool goesDown) {
    // The choice made by level does not go below the next level. At level 7, a slider pulled back
    // to 7 still chooses for 8; only the pickers can go lower.
    LevelUp::ChooseForLevel(*wrestler, std::max(level, wrestler->Level() + 1), items, goesDown);
    ShowChoice();
    choiceChanged.Raise();
}

void LevelUpArea::OnSliderMoved(float level) {
    // A move reported while the flag is set comes from ShowSlider. Acting on it would choose again
    // and lead back into ShowSlider through ShowChoice.
    if (!isPlacingSlider) Choose(static_cast<int>(level), false);
}

void LevelUpArea::OnClickLevelStep(int step) {
    // Steps count from the level that the chosen items reach, which the pickers may have changed
    // since the slider was moved. With 9 reached and 12 possible, a step up asks for 10 and a step
    // down for 8.
    const int level = LevelUp::GetReachedLevel(*wrestler, items) + step;
    Choose(std::min(level, wrestler->GetMaxLevelWithCurrentInventory()), step < 0);
}

void LevelUpArea::OnSpinnerChanged(size_t index, int used) {
    // Beyond the cap, one more item would bring nothing.
    const int levelCap = std::min(wrestler->LevelData().mMaxLevel, wrestler->MaxLevel());
    // This looks at the choice before the change, so the item that first reaches or passes the cap
    // is still accepted. Taking items away is possible at any time.
    const bool reachesCap = LevelUp::GetReachedLevel(*wrestler, items) >= levelCap;
    if (reachesCap && used > items[index].used)
        return ToolTip::Explain(spinners[index]->GetObject(), "!!LEVELUP_ENOUGH");
    items[index].used = used;
    ShowChoice();
    choiceChanged.Raise();
}

void LevelUpArea::OnClickLevelUp() {
    const int cost = LevelUp::GetCost(*wrestler, GetChosenXp());
    // The prompt is given this same method to call, so a later attempt works out the cost and
    // checks the money afresh.
    if (cost > wrestler->Owner().GetCurrencyAmount(CurrencyIds::SoftCurrency))
        return UpgradePrompts::WhenAffordable(CurrencyIds::SoftCurrency, cost, {this, &LevelUpArea::OnClickLevelUp});
    // The used amounts are copied now, because a listener to `leveledUp` may call Show, which
    // replaces `items` before the celebration reads them.
    const Completion raised(this, [this, used = LevelUp::GetUsedAmounts(items)](Outcome outcome) {
        if (outcome != Outcome::Done) return;
        leveledUp.Raise();
        Neighbour<IRosterHub>().CelebrateLevelUp(used, *chosenRow);
    });
    LevelUpWrestler(wrestler, items, raised);
}

void LevelUpArea::OnLevelUpRefused() {
    SceneObject& plate = levelUpButton->GetObject();
    switch (GetState()) {
    case LevelCapReached: return ToolTip::Explain(plate, "!!LEVEL_CAP_REACHED_DESC");
    case NotEnoughXPCurrency: return ToolTip::Explain(plate, "!!LEVELUP_MORE_NEEDED_DESC");
    // What remains is a level-up that would be possible but for which too few items are chosen.
    default: return ToolTip::Explain(plate, "!!LEVELUP_CHOOSE_MORE");
    }
}

void LevelUpArea::OnClickGetMore() {
    if (const GrabBagData* bag = FindUpsellBag()) GrabBagPopup::ShowOffer(*bag);
}

void LevelUpArea::OnClickWhatNext() {
    OpenEnhancePopup(wrestler, GetSSEnhanceInfoAtNextRarity(*wrestler));
}
