/*
 * Shows a wrestler on a sheet that flips between his poster and his details, or a plain reward
 * panel if there is no wrestler. PushRoutine reads the parameters into fields, fills both sides
 * and the banners, and only then hands over to the base class. The front and the shards go by
 * `wrestler`, while the statistics and moves go by `shown`, which may be a maxed copy. The loot
 * event's details can arrive later, so ShowBanners is written to run again on its own. Flips by
 * tap and by timer share one path, OnClickInfo.
 */
#include "battle/fight/rules/buffs/BuffData.h"
#include "core/params/MiscParams.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/ornaments/Stars.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Plate.h"
#include "loot/gacha/GachaManager.h"
#include "loot/tables/GachaEventData.h"
#include "loot/tables/GachaWeightTable.h"
#include "profile/ItemManager.h"
#include "profile/inventory/GRResourceData.h"
#include "roster/SampleRoster.h"
#include "roster/rules/ShardProgress.h"
#include "roster/tiles/RarityStars.h"
#include "roster/tiles/SmallTiles.h"
#include "roster/tiles/TrainerTiles.h"
#include "roster/tiles/WrestlerTileScript.h"
#include "roster/tiles/cards/HealthBarScript.h"
#include "roster/tiles/moves/MoveInfoTileScript.h"
#include "superstars/WrestlerDisplay.h"
#include "superstars/rules/TrainerBuffs.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/stage/CharacterLoader.h"
#include "superstars/tables/EraAndStableData.h"
#include "superstars/tables/PosterData.h"
#include "superstars/tables/lineups/WrestlerLinksData.h"
#include "superstars/tables/looks/SkinData.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/overlays/ToolTip.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/Ramp.h"

namespace {

// The values serve as indexes into `tabs` and as the parameter "tab", so the order here must match
// the order of the buttons.
enum class PosterTab { Moves, Trainer, Links, Skin };

constexpr float autoFlipDelay = 0.5f;
// A whole flip takes two halves, 0.24 seconds.
constexpr float halfFlipSeconds = 0.12f;

/// Of the event's posters of that group, the one with the fewest stars, or null.
const PosterData* FindPosterInLoot(const GachaEventData* event, std::string_view groupId) {
    const PosterData* lowest = nullptr;
    if (!event || !event->WeightTable) return nullptr;
    for (const RewardEntry& reward : event->WeightTable->AllPossibleRewards) {
        const PosterData* poster = reward.ItemRewarded.Poster;
        if (!poster || !poster->WrestlerToRecruit || poster->WrestlerToRecruit->SSGroupID != groupId) continue;
        // The strict comparison keeps the first of equals: of posters with 3, 2 and 2 stars, the
        // second one stays.
        if (!lowest || poster->Rarity < lowest->Rarity) lowest = poster;
    }
    return lowest;
}

WrestlerPtr MakeBestOf(const WrestlerData& form) {
    const WrestlerData* highest = WrestlerDataManager::Instance().GetHighestForm(form.SSGroupID);
    // A new item is made because MaxOutWrestler changes it, and the player's own wrestler must
    // stay as he is.
    const auto best = std::make_shared<WrestlerItem>(highest ? *highest : form);
    best->MaxOutWrestler();
    return best;
}

/// Tells all about one wrestler, owned or not. His poster turns over to his stats and moves, and below it stands how
/// far the player is from having him. docs/roster.md lists the parameters.
class PosterManagementController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, sheet, front, back, rewardPanel, rays, figure, posterStars, posterTitle, quote);
        FIELDS(f, tile, subName, levelText, healthBar, statTexts, bioButton, tabs, list);
        FIELDS(f, shardBanner, shardBar, shardCounter, shardGoal, gachaState, lootPrompt, lootButton, flipButton);
        ACTIONS(f, OnClickInfo, OnClickBioInfo, OnClickTab, OnClickGoToLoot);
    }

    Routine PushRoutine(ScreenInfo info) override {
        // This has to come first, as the choice between the sheet and the reward panel rests on
        // the wrestler that it finds.
        ReadSubject(info);
        lootEvent = GachaEventDataManager::Instance().GetData(info.TryGet<std::string>("loot_id"), AllowNull);
        // The details are asked for only if the manager doesn't have them yet. The page doesn't
        // wait for them; whatever the outcome, the banners are shown again, and the loot button
        // appears if the event is there by then.
        if (lootEvent && !GachaManager::Instance()->Exist(lootEvent->ID))
            GachaManager::Instance()->GetGachaDetails(Completion(this, [this](Outcome) { ShowBanners(); }));

        sheet->SetActive(wrestler != nullptr);
        flipButton->SetActive(wrestler != nullptr);
        rewardPanel->SetActive(!wrestler);
        if (wrestler) {
            titleString = wrestler->Form->Name();
            ShowFront();
            ShowDetails();
            ShowSide(info.TryGet<bool>("showDetails"));
            OnClickTab(info.TryGet<int>("tab"));
        } else {
            ShowReward(info);
        }
        ShowBanners();
        co_await PopupContentScreen::PushRoutine(info);
    }

    void PostTween() override {
        PopupContentScreen::PostTween();
        // A page that was opened on its details stays there, since the timer starts only while the
        // front is showing.
        if (wrestler && front->IsActiveSelf()) autoFlip = CallLater(autoFlipDelay, [this] { OnClickInfo(); });
    }

private:
    void ReadSubject(const ScreenInfo& info) {
        poster = info.TryGet<const PosterData*>("poster");
        wrestler = info.TryGet<WrestlerPtr>("wrestler");
        // The poster's wrestler takes precedence over the parameter "wrestler", and he is a fresh
        // item of that form, not the one that the player may own.
        if (poster && poster->WrestlerToRecruit) wrestler = std::make_shared<WrestlerItem>(*poster->WrestlerToRecruit);
        if (!wrestler) return;
        // A wrestler passed without a poster gets the one of his group. ShowFront allows for there
        // being none.
        if (!poster) poster = PosterDataManager::Instance().GetPosterBySSGroupId(wrestler->Form->SSGroupID);
        isAtBest = !info.TryGet<bool>("showCurrent");
        // With "showCurrent" both pointers share one object; otherwise `shown` is a maxed copy of
        // the highest form.
        shown = isAtBest ? MakeBestOf(*wrestler->Form) : wrestler;
    }

    void ShowReward(const ScreenInfo& info) {
        // We get here without a wrestler, so a poster is one that recruits nobody, and it counts
        // as a reward of one piece. Without a poster the parameter "reward" is used.
        const RewardEntry reward = poster ? RewardEntry(InventoryItem(poster), 1) : info.TryGet<RewardEntry>("reward");
        titleString = reward.HasItem() ? reward.GetItemName() : "-";
        ItemManager::Instance()->PopulateItemPanel(rewardPanel, reward, {});
    }

    void ShowFront() {
        rays->SetColor(WrestlerDisplay::GetClassColor(*wrestler));
        figure->Load(*wrestler);
        // The front keeps the stars of the wrestler's own form, even if the details show the best
        // one.
        SetRarityStars(*posterStars, wrestler->Form->Rarity);
        posterTitle->SetText(wrestler->Form->SSGroup->Title);
        quote->SetTemplateText(poster ? poster->Quote : "");
    }

    void ShowDetails() {
        tile->TileMode = WrestlerTileMode::TrainerSelect;
        tile->Populate(shown);
        subName->SetText(shown->Form->SSGroup->Title);
        subName->SetColor(GetGemColorForText(shown->GetMainGemType()));
        // At his best only the top level is given; otherwise his level is set against his present
        // maximum.
        levelText->SetText(isAtBest ? fmt::format("{} {}", QelLocalization::Get("!!MAX_LV"), shown->Level())
                                    : FillText("!!POSTER_LEVEL", {shown->Level(), shown->MaxLevel()}));
        healthBar->SetHealth(shown->GetCurrentHP(), shown->HP(),
                             isAtBest ? QelLocalization::GetFormattedNumber(shown->HP()) : "");
        // The labels must cover all of `statColors`, because at() throws on a missing one.
        for (size_t stat = 0; stat < statColors.size(); ++stat)
            statTexts.at(stat)->SetText(
                QelLocalization::GetFormattedNumber(shown->GetStatForGemType(statColors[stat])));
    }

    void OnClickTab(int index) {
        for (int tab = 0; tab < std::ssize(tabs); ++tab)
            tabs[tab]->GetComponentInChildren<Plate>()->SetStyle(tab == index ? "gold" : "teal");
        switch (static_cast<PosterTab>(index)) {
        case PosterTab::Moves: ListMoves(); break;
        case PosterTab::Trainer: ListTrainerSkills(); break;
        case PosterTab::Links: ListLinks(); break;
        case PosterTab::Skin: ListLooks(); break;
        }
        // The tabs share one list, so without this a new tab would open at the place to which the
        // last one was scrolled.
        list->ScrollTo(0);
    }

    void ListMoves() {
        std::vector<MoveTileCell> cells;
        // Each cell carries whether its move is unlocked and the rarity that goes with it, so a
        // row can present a locked move as well.
        for (const WrestlerItem::AbilityResult& move : shown->GetAllAbilities(MiscParams::AbilityRevealRarityMax()))
            cells.push_back({shown, move.ability, move.unlocked, false, move.unlock_rarity});
        list->Show<MoveInfoTileScript>(
            cells, [](MoveInfoTileScript& row, const MoveTileCell& cell) { row.Populate(cell, false, true); });
    }

    void ListTrainerSkills() {
        list->Show<TrainerSkillTileController>(
            TrainerBuffs::GetTrainerBuffList(*shown, TrainerType::User),
            [](TrainerSkillTileController& row, const TrainerBuffs::Band& band) { row.Populate(band); });
    }

    void ListLinks() {
        const auto fill = [](LinkInfoTileScript& row, const EraAndStableData* link) {
            row.Populate(link->Name, BuffData::GetBuffDescription(*link).player, link->LogoTexture);
        };
        list->Show<LinkInfoTileScript>(WrestlerLinksDataManager::Instance().GetSSLinkList(shown->Form->SSGroupID),
                                       fill);
    }

    void ListLooks() {
        const SSGroupData& group = *wrestler->Form->SSGroup;
        const WrestlerPtr owned = GRResourceData::Current().GetWrestlerBySSGroupID(group.ID);
        // The looks are shown on the player's own wrestler if he has one of this group, and
        // otherwise on the poster's. The callbacks below hold the pointer by value, so he lives as
        // long as they do.
        const WrestlerPtr wearer = owned ? owned : wrestler;
        list->Show<PosterSkinTileScript>(
            group.SkinVisuals, [wearer](PosterSkinTileScript& look, const auto* row) { look.Populate(*wearer, *row); },
            {.columns = 4});
        // Add puts the boosts into the same list, after the looks that Show has just placed there.
        list->Add<PosterSkinBoostTileScript>(
            SkinBoostsDataManager::Instance().GetBoostsOfGivenBoostGroupID(group.SkinBoostGroupID),
            [wearer](PosterSkinBoostTileScript& line, const auto* row) { line.Populate(*wearer, *row); });
    }

    void ShowBanners() {
        const bool isPullShown = UIManager::Instance()->IsOpen("frontEnd_gacha_result");
        // The link is dropped where it would lead the player back to the page he came from: when
        // this event's details are already open, or when a pull's result is on show.
        const bool leadsToLoot = lootEvent && GachaManager::GetOpenDetailEvent() != lootEvent->ID && !isPullShown;
        // The button also needs the event's details, but the prompt doesn't, so the text may stand
        // there before the button does.
        lootButton->SetActive(leadsToLoot && GachaManager::Instance()->Exist(lootEvent->ID));
        lootPrompt->SetText(leadsToLoot ? DescribeLoot() : "");
        shardBanner->SetActive(wrestler && !isPullShown);
        // This must follow the line above, because ShowShards may switch the banner off again.
        if (wrestler) ShowShards();
    }

    std::string DescribeLoot() const {
        const std::string prompt =
            QelLocalization::Get(wrestler ? "!!GACHA_UPSELL_CHANCE_TO_GET_TP" : "!!GACHA_UPSELL_CHANCE_TO_GET");
        // A full-width colon, as East Asian texts use it, already has room after it, so only other
        // endings get a space.
        return prompt + (prompt.ends_with("：") ? "" : " ") + QelLocalization::Get(lootEvent->Name);
    }

    // The shards count towards the form that the player owns now, or else towards the one that the loot would bring.
    void ShowShards() {
        const SSGroupData& group = *wrestler->Form->SSGroup;
        const PosterData* inLoot = FindPosterInLoot(lootEvent, group.ID);
        // The highest of the three counts. A wrestler with 2 stars, a group that starts at 1 and a
        // loot poster with 3 give 3; a missing poster counts as 0.
        const int rarity = std::max({wrestler->Form->Rarity, group.BaseRarity, inLoot ? inLoot->Rarity : 0});
        const WrestlerPtr owned = GRResourceData::Current().GetWrestlerBySSGroupID(group.ID);
        // An owned wrestler's form takes precedence over that rarity. The lookup may find none,
        // and then the form on the poster is used below.
        const WrestlerData* form = owned ? owned->Form : WrestlerDataManager::Instance().GetForm(group.ID, rarity);
        // An owned wrestler who can't be promoted, or whose form has no shard type, has no goal to
        // show, so the banner goes.
        if (owned && (!owned->CanPromote() || !owned->Form->ShardType)) return shardBanner->SetActive(false);

        const ShardProgress shards(form ? *form : *wrestler->Form, GRResourceData::Current());
        shardBar->SetFillAmount(shards.GetFraction());
        shardCounter->SetText(shards.GetText());
        shardGoal->SetTemplateText(owned ? "!!TO_PROMOTE" : "!!TO_ACTIVATE");
        // For an owned wrestler the line tells what a duplicate is worth, or stays empty if the
        // loot doesn't have him.
        if (owned) return gachaState->SetText(inLoot ? FillText("!!ALREADY_OWNED", {inLoot->DupeValue}) : "");
        // Shards alone bring him with the stars that he begins with.
        gachaState->SetText(
            FillText("!!CHANCE_TO_GET_STARS", {group.Name, inLoot ? inLoot->Rarity : std::max(group.BaseRarity, 1)}));
    }

    void ShowSide(bool details) {
        front->SetActive(!details);
        back->SetActive(details);
        // The caption names the side that a tap would bring, not the one in view.
        flipButton->GetComponentInChildren<Plate>()->SetCaption(details ? "!!POSTER_SHOW_FRONT"
                                                                        : "!!POSTER_SHOW_DETAILS");
    }

    Routine Flip() {
        // The side in view decides the direction, so no separate flag can get out of step with the
        // sheet.
        const bool toDetails = !back->IsActiveSelf();
        const Callback<float> setWidth(this, [this](float width) {
            sheet->GetTransform().SetLocalScale({width, 1, 1});
        });
        co_await Ramp(1, 0, halfFlipSeconds, setWidth);
        // The sides change places while the sheet has no width, so the swap itself isn't seen.
        ShowSide(toDetails);
        co_await Ramp(0, 1, halfFlipSeconds, setWidth);
    }

    // A flip takes no input lock, because the one that comes by itself would swallow the player's tap.
    void OnClickInfo() {
        // Without this, a tap within the first half second would be followed by the timer's flip,
        // which would turn the sheet back.
        autoFlip.Stop();
        // A tap during a flip is ignored, since two routines would set the width of the same sheet
        // against each other.
        if (!flipping.IsActive()) flipping = StartRoutine(Flip());
    }

    void OnClickBioInfo() { ToolTip::Explain(*bioButton, shown->Form->SSGroup->Bio); }
    // The event is set whenever this button shows, as ShowBanners hides it otherwise.
    void OnClickGoToLoot() { GachaManager::Instance()->OpenGachaDetailMenu(lootEvent->ID); }

    Ref<SceneObject> sheet, front, back, rewardPanel, bioButton, shardBanner, lootButton, flipButton;
    Ref<Image> rays, shardBar;
    Ref<CharacterLoader> figure;
    Ref<Stars> posterStars;
    Ref<Label> posterTitle, quote, subName, levelText, shardCounter, shardGoal, gachaState, lootPrompt;
    Ref<WrestlerTileScript> tile;
    Ref<HealthBarScript> healthBar;
    /// They are in the order of `statColors`, and the tabs in that of `PosterTab`.
    std::vector<Ref<Label>> statTexts;
    std::vector<Ref<SceneObject>> tabs;
    Ref<TileList> list;

    const PosterData* poster = nullptr;
    const GachaEventData* lootEvent = nullptr;
    /// The details are those of `shown`, who is either the poster's wrestler or the best that he can become.
    WrestlerPtr wrestler, shown;
    bool isAtBest = true;
    /// The flip that comes by itself, unless the player is quicker.
    RoutineHandle autoFlip;
    RoutineHandle flipping;
};

// The sample needs an available event with this wrestler in its loot, because at() throws without
// one. It opens on the details, so no flip starts by itself.
ScreenInfo MakePosterManagementSample() {
    SampleRoster::Ensure();
    const auto events = GachaEventDataManager::Instance().GetAvailableCharacterListInLoot(true);
    GachaManager::Instance()->GachaInfo = {{.ID = events.at("SS_gardener")}};
    return ScreenInfo()
        .Add("poster", PosterDataManager::Instance().GetPosterBySSGroupId("SS_gardener"))
        .Add("showDetails", true)
        .Add("loot_id", events.at("SS_gardener"));
}

}  // namespace

SCREEN("frontEnd_poster_detail", PosterManagementController, MakePosterManagementSample);
