/*
 * Empties the queue of the ChestManager and ends with a summary. Present takes bag after bag,
 * shows each through ShowBox and OpenBox of the base and gathers the rewards in `rewardCombine`.
 * ShowRewardsSummary then lays out a holder for each combined reward in one or two lines and fills
 * them one by one, scrolling along where they do not fit.
 */
#include "engine/routines/Waits.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/ScrollView.h"
#include "inventory/chests/ChestManager.h"
#include "inventory/chests/ChestRevealScreen.h"
#include "inventory/tiles/ItemTileSimple.h"
#include "loot/rules/RewardLists.h"
#include "profile/SamplePlayer.h"
#include "resources/audio/SoundEffect.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/Ramp.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

/// From this number on, the summary uses two lines, and then scrolls.
constexpr size_t twoLines = 4;
constexpr size_t scrolls = 6;
constexpr float lineHeight = 236;

/// One reward of the summary, with its name. It keeps its place free until it is filled.
class ChestRewardHolder : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, ItemNameText, tile);
    }

    // The name and the tile appear together. Until this call the holder only takes up its room in
    // the line.
    void Populate(const RewardEntry& reward) {
        ItemNameText->SetText(reward.GetItemName());
        tile->GetObject().SetActive(true);
        tile->Populate(reward, false, true);
    }

private:
    Ref<Label> ItemNameText;
    Ref<ItemTileSimple> tile;
};

/// Opens the bags that wait at the `ChestManager`, one after another, and then lists what they held in all.
class UIChestOpenScreen : public ChestRevealScreen {
public:
    void Describe(Fields& f) override {
        ChestRevealScreen::Describe(f);
        FIELDS(f, RewardsScroller, RewardGroups, RewardHolderTemplate, summaryTween, gachaRevealQuickSound);
    }

    // Bags that come during the summary open the same screen again.
    Routine PushRoutine(ScreenInfo info) override {
        rewardCombine = {};
        summaryTween->StopAndReset();
        // Removes the holders of an earlier summary, including the empty one that may have evened
        // out the lower line.
        for (const Ref<SceneObject> group : RewardGroups) group->DestroyChildren();
        co_await ChestRevealScreen::PushRoutine(info);
    }

private:
    Routine Present() override {
        // A reference, not a copy: bags that are pushed while a chest is being shown are still
        // opened in this loop.
        std::deque<GrabBagReassembled>& chests = ChestManager::Instance()->Chests;
        while (!chests.empty()) {
            // The plan is made before pop_front destroys the bag. The bag leaves the queue before
            // its show, so it is not presented a second time if the show breaks off.
            const ChestPlan plan = ChestPlan::ForBag(chests.front());
            chests.pop_front();
            const std::vector<RewardEntry> rewards = Arrange(plan.rewards);
            // A bag without rewards gets no chest at all.
            if (rewards.empty()) continue;
            rewardCombine.AddRewards(rewards);
            ShowBox(plan.look, plan.title);
            co_await OpenBox(rewards);
        }
        co_await ShowRewardsSummary(rewardCombine.GetList());
    }

    Routine ShowRewardsSummary(std::vector<RewardEntry> rewards) {
        // Reached with nothing in hand when the queue was empty or held only empty bags.
        if (rewards.empty()) co_return CloseScreen();
        // A tap during the chests skips those only. The summary starts at the usual pace and takes
        // a new tap to skip.
        StopSkipping();
        SetChestName("!!CHEST_HAUL");
        summaryTween->Play();
        // A few rewards stand in the middle.
        RewardsScroller->content->SetPivot({rewards.size() < scrolls ? 0.5f : 0, 1});
        // With up to three rewards the second line is switched off, and the height below allows
        // for one line: 236 instead of 472.
        RewardGroups[1]->SetActive(rewards.size() >= twoLines);
        const float height = rewards.size() < twoLines ? lineHeight : 2 * lineHeight;
        co_await FitFrame(height);
        std::vector<Ref<ChestRewardHolder>> holders;
        for (size_t i = 0; i < rewards.size(); ++i) {
            // Even places go to the upper line and odd ones to the lower, so 5 rewards give 0, 2,
            // 4 above and 1, 3 below. The flag then serves as the index of the line.
            const bool isBelow = rewards.size() >= twoLines && i % 2 == 1;
            holders.push_back(RewardHolderTemplate.Instantiate(RewardGroups[isBelow]));
        }
        // With 7 rewards the lines hold 4 and 3. An extra holder makes them equally long, and as
        // it is not in `holders` it stays empty.
        if (rewards.size() > scrolls && rewards.size() % 2 == 1) RewardHolderTemplate.Instantiate(RewardGroups[1]);
        // All holders are there a frame before the first is filled, so the lines have their full
        // length from the start.
        co_await NextFrame();
        for (size_t i = 0; i < rewards.size(); ++i) {
            holders[i]->Populate(rewards[i]);
            if (!PassesAtOnce()) PlaySoundEffect(gachaRevealQuickSound);
            // The first six need no scrolling. Of 8 rewards, the seventh scrolls to (7 - 6) / 2 =
            // 0.5 and the eighth to 1. The divisor cannot be 0, as an index of 6 means at least 7
            // rewards.
            if (i >= scrolls) co_await ScrollTo(static_cast<float>(i + 1 - scrolls) / (rewards.size() - scrolls));
            co_await Pause(0.2f);
        }
    }

    Routine ScrollTo(float place) {
        const Callback<float> scroll(this, [this](float at) { RewardsScroller->SetNormalizedPosition({at, 0}); });
        // Starts from wherever the view stands now, so a position that the player has changed does
        // not make it jump.
        co_await Ramp(RewardsScroller->GetNormalizedPosition().x, place, PassesAtOnce() ? 0 : 0.2f, scroll);
    }

    Ref<ScrollView> RewardsScroller;
    /// The summary's two lines.
    std::vector<Ref<SceneObject>> RewardGroups;
    TemplateRef<ChestRewardHolder> RewardHolderTemplate;
    /// Puts the summary in the chest's place.
    Ref<UITweenController> summaryTween;
    AudioClip gachaRevealQuickSound;

    // Grows over all chests of one show and is emptied in PushRoutine, so a screen opened again
    // for late bags lists only those.
    RewardCombine rewardCombine;
};

ScreenInfo MakeChestOpenSample() {
    MakeSamplePlayer();
    const auto open = [](std::string_view bagId, int bagIndex, std::string_view item, int amount) {
        return GrabBagOpenData{
            .bagID = std::string(bagId), .bagIndex = bagIndex, .itemID = std::string(item), .amount = amount};
    };
    const std::vector items{open("Consumables_Chest_Premium", 0, "HardCurrency", 250),
                            open("Consumables_Chest_Premium", 0, "Shard_diva", 6),
                            open("Consumables_Chest_Premium", 0, "Consumable_InMatch_TileDestroy", 2),
                            open("Consumables_Chest_Rare", 0, "SoftCurrency", 12000),
                            open("Consumables_Chest_Rare", 0, "XP_Medium", 3),
                            open("Consumables_Chest_Rare", 0, "AbilityUpgrade_Token_01", 4),
                            open("Consumables_Chest_Rare", 0, "Poster_diva", 1)};
    // The manager is a singleton and may still hold bags, which would otherwise be opened before
    // those of the sample.
    ChestManager::Instance()->Chests.clear();
    ChestManager::Instance()->PushBags(items);
    return {};
}

}  // namespace

COMPONENT(ChestRewardHolder);
SCREEN("general_chest", UIChestOpenScreen, MakeChestOpenSample);
