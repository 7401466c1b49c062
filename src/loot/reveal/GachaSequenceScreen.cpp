#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/files/Assets.h"
#include "engine/routines/Waits.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/templates/Templates.h"
#include "engine/text/Label.h"
#include "loot/box/GachaBoxScript.h"
#include "loot/reveal/GachaContainerTileScript.h"
#include "loot/reveal/GachaShardDisplay.h"
#include "loot/reveal/GachaTrayBigContainerScript.h"
#include "loot/rules/GachaRevealPlan.h"
#include "loot/rules/ShardUnlocks.h"
#include "loot/screens/PresentationScreen.h"
#include "loot/tables/GachaEventData.h"
#include "profile/SamplePlayer.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/tables/CurrencyData.h"
#include "resources/audio/SoundEffect.h"
#include "roster/tiles/Portraits.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/stage/FrontEndWrestlerController.h"
#include "superstars/tables/PosterData.h"
#include "ui/framework/overlays/ToastController.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/Ramp.h"
#include "ui/framework/tweens/UITweenController.h"
#include "ui/parts/CountUp.h"

namespace {

constexpr int mostFlyingShards = 8;
constexpr float shardInterval = 0.035f;
constexpr float shardFlightSeconds = 0.34f;
constexpr float trayStep = 84;
constexpr float trayStepSeconds = 0.18f;

/// The usual box stands in for an unknown one.
std::string_view GetBox(const GachaEventData& event) {
    const std::string& box = event.GachaBoxTemplate;
    const Ref<SceneObject> prototype = box.empty() ? nullptr : Templates::Find(box);
    if (prototype && prototype->GetComponent<GachaBoxScript>()) return box;
    if (!box.empty()) Assets::Report("The machine {} has the usual box, not {}", event.ID, box);
    return "loot/box";
}

/// Plays a `GachaRevealPlan`, its parameter "plan": the trunk of the event "event" lands in the light and waits for a
/// tap, then one card after another flies out of it. A tap ends the current card's show, and the plate all of them.
class GachaSequenceScreen : public PresentationScreen {
public:
    void Describe(Fields& f) override {
        PresentationScreen::Describe(f);
        FIELDS(f, boxSpot, boxAsideTween, openPrompt, card, shardDisplay, flyingShard, tray, smallCard, count,
               skipPlate, nextPlate, counter, counterIcon, counterValue, counterTween, readySound, cheerSound,
               pullOneSound, pullTenSound, pullThirtySound);
        ACTIONS(f, OnClickSkipTraySequence);
    }

    Routine PushRoutine(ScreenInfo info) override {
        plan = info.Get<std::shared_ptr<const GachaRevealPlan>>("plan");
        event = info.Get<const GachaEventData*>("event");
        if (const Ref<ToastController> toasts = ToastController::Instance()) blockedToasts = toasts->Block();
        box = Instantiate<GachaBoxScript>(GetBox(*event), boxSpot);
        box->GetRect().SetSize(boxSpot->GetRect().GetSize());
        box->GetObject().SetActive(false);
        FillTray();
        Prepare(plan->items.front());
        for (const GachaRevealItem& item : plan->items) {
            if (!GRResourceData::IsInventoryItemAlreadyCollected(item.rewardEntry))
                GRResourceData::AddInventoryItemToCollectedList(item.rewardEntry);
        }
        co_await PresentationScreen::PushRoutine(info);
    }

    // A pull is shown to its end, or skipped with a tap.
    void Back() override {}

private:
    Routine Perform() override {
        stage->ConvertToClassColor();
        co_await Seconds(0.25f);
        step = StartRoutine(Land());
        co_await EndOf(step);
        step = StartRoutine(AwaitTap());
        co_await EndOf(step);
        step = StartRoutine(OpenBox());
        co_await EndOf(step);
        ShowOpened();
        for (size_t i = 0; i < plan->items.size(); ++i) {
            step = StartRoutine(Reveal(i));
            co_await EndOf(step);
            ShowRevealed(i);
            step = StartRoutine(Rest(i));
            co_await EndOf(step);
            if (i + 1 < plan->items.size()) co_await PutAside(i);
        }
    }

    void Skip() override { step.Stop(); }

    void ShowEnd() override {
        // The way on comes first: a damaged box may fail.
        continuePrompt->SetActive(false);
        skipPlate->SetActive(false);
        nextPlate->SetActive(true);
        box->Finish();
        ITutorial& tutorial = Neighbour<ITutorial>();
        if (!tutorial.IsFTUEComplete()) tutorial.AdvanceToState("Meta1_v2_PosterEarned");
    }

    void OnClickSkipTraySequence() { Leave(); }

    Routine Land() {
        box->GetObject().SetActive(true);
        Announce(event->Name);
        co_await box->Show();
    }

    Routine AwaitTap() {
        openPrompt->SetActive(true);
        while (true) co_await NextFrame();
    }

    Routine OpenBox() {
        openPrompt->SetActive(false);
        co_await box->Open();
        co_await Seconds(0.5f);
    }

    void ShowOpened() {
        openPrompt->SetActive(false);
        ClearAnnouncement();
        box->SetOpen();
        boxAsideTween->Play();
        PlayPullSound();
        const bool hasSeveral = plan->items.size() > 1;
        tray->GetParent()->SetActive(hasSeveral);
        skipPlate->SetActive(hasSeveral && Neighbour<ITutorial>().IsFTUEComplete());
        count->GetObject().GetParent()->SetActive(hasSeveral);
        ShowCount(0);
    }

    void PlayPullSound() {
        const size_t pulls = plan->items.size();
        if (pulls == 1) PlaySoundEffect(pullOneSound);
        if (pulls == 10) PlaySoundEffect(pullTenSound);
        if (pulls > 20) PlaySoundEffect(pullThirtySound);
    }

    Routine Reveal(size_t index) {
        const GachaRevealItem& item = plan->items[index];
        if (item.hideCurrentVornDisplay) shardDisplay->Hide();
        if (item.BringsNewcomer()) LoadNewcomer(item);
        box->PopItem();
        co_await card->Enter(box->GetMouth().GetTransform().GetPosition());
        if (item.rewardEntry.ItemRewarded.Poster) {
            co_await Seconds(0.2f);
            card->ShowPoster();
            co_await Seconds(0.45f);
            co_await card->StampStars();
        }
        if (item.showNewVornDisplay) shardDisplay->Show(item);
        if (item.BringsNewcomer()) co_await Introduce();
        if (item.IsCharacter() && item.awardedValue > 0) co_await PourShards(item);
        if (item.kind == GachaRevealItem::Kind::Skin && item.awardedValue > 0) co_await ConvertSkin(item);
    }

    /// The state after the card, from wherever its show has got to.
    void ShowRevealed(size_t index) {
        const GachaRevealItem& item = plan->items[index];
        flyingRoot->DestroyChildren();
        ShowCount(index + 1);
        smallCards[index]->RevealContent();
        if (item.BringsNewcomer()) {
            card->Hide();
            stage->SetWrestlerVisible(true);
            stage->PlayWrestlerFuseEvoAnim("Flex");
            FireConfetti();
            PlaySoundEffect(cheerSound);
        } else {
            card->ShowEnd();
        }
        if (!item.IsCharacter()) return;
        if (!shardDisplay->GetObject().IsActiveSelf()) shardDisplay->Show(item);
        shardDisplay->ShowEnd(item);
        if (!item.isNowActivatable && !item.isNowPromotable) return;
        shardDisplay->ShowReady(item);
        PlaySoundEffect(readySound);
        Announce(GetReadyText(item));
    }

    Routine Rest(size_t index) {
        const GachaRevealItem& item = plan->items[index];
        const bool isAnnounced = item.isNowActivatable || item.isNowPromotable;
        co_await Seconds(isAnnounced ? 1.1f : 0.35f);
    }

    Routine PutAside(size_t index) {
        ClearAnnouncement();
        counter->SetActive(false);
        if (plan->items[index].BringsNewcomer()) {
            stage->UnloadWrestlerModel();
            stage->ConvertToClassColor();
        } else {
            co_await card->Leave(smallCards[index]->GetTransform().GetPosition());
        }
        Prepare(plan->items[index + 1]);
        const auto from = static_cast<float>(index);
        co_await Ramp(from, from + 1, trayStepSeconds, {this, &GachaSequenceScreen::MoveTray});
    }

    /// Fills the card and the counter while both are hidden, so that their pictures have arrived when they appear.
    void Prepare(const GachaRevealItem& item) {
        card->Populate(item);
        if (item.kind == GachaRevealItem::Kind::Skin && item.awardedCurrency)
            ShowPortrait(counterIcon, item.awardedCurrency->IconTexture);
    }

    static std::string GetReadyText(const GachaRevealItem& item) {
        if (item.isNowPromotable) return QelLocalization::Get("!!GACHA_READY_TO_PROMOTE");
        const PosterData* poster =
            PosterDataManager::Instance().GetPosterBySSGroupId(item.currentWrestlerData->SSGroupID);
        const bool joins = poster && ShardUnlocks::RecruitsByItself(*poster);
        return QelLocalization::Get(joins ? "!!GACHA_JOINS" : "!!GACHA_READY_TO_ACTIVATE");
    }

    void LoadNewcomer(const GachaRevealItem& item) {
        stage->SetWrestlerVisible(false);
        stage->SpawnWrestlerModel(std::make_shared<WrestlerItem>(*item.currentWrestlerData));
    }

    /// The poster bursts, and he walks in.
    Routine Introduce() {
        co_await Until([this] { return stage->IsModelLoadingDone(); });
        SpawnEffect("poster-shreds", card->GetObject());
        card->Hide();
        box->BoxOpenVFX_Switch(false);
        stage->ConvertToClassColor();
        co_await stage->WalkIn();
    }

    Routine PourShards(GachaRevealItem item) {
        if (item.kind == GachaRevealItem::Kind::DuplicatePoster) {
            card->ShowDuplicate();
            co_await Seconds(0.4f);
        }
        const int shards = std::min(item.awardedValue, mostFlyingShards);
        for (int i = 0; i < shards; ++i) {
            const Ref<Image> shard = flyingShard.Instantiate(flyingRoot);
            ShowPortrait(shard, item.awardedCurrency->IconTexture);
            StartRoutine(FlyShard(shard, static_cast<float>(i % 2 == 0 ? 1 + i : -i)));
            co_await Seconds(shardInterval);
        }
        // The bar begins to fill when the first shard arrives.
        co_await Seconds(shardFlightSeconds - shardInterval * static_cast<float>(shards));
        co_await shardDisplay->Fill(item);
    }

    /// It swings aside on its way by so many times 25 units.
    Routine FlyShard(Ref<Image> shard, float swing) {
        const Vec3 from = card->GetTransform().GetPosition();
        const Vec3 to = shardDisplay->GetShardSlot().GetTransform().GetPosition();
        const Callback<float> move(shard.Get(), [=](float share) {
            const Vec3 aside(100 * share * (1 - share) * swing, 0, 0);
            shard->GetTransform().SetPosition(glm::mix(from, to, share * share) + aside);
        });
        co_await Ramp(0, 1, shardFlightSeconds, move);
        if (shard) Destroy(shard->GetObject());
    }

    Routine ConvertSkin(GachaRevealItem item) {
        card->ShowDuplicate();
        co_await Seconds(0.4f);
        card->ShowConversion();
        co_await Seconds(0.35f);
        counterValue->Set(item.startingCounterValue);
        counter->SetActive(true);
        counterTween->Play();
        counterValue->CountTo(item.endingCounterValue);
        co_await Seconds(0.6f);
    }

    void FillTray() {
        for (const GachaRevealItem& item : plan->items) {
            smallCards.push_back(smallCard.Instantiate(tray));
            smallCards.back()->Populate(item.rewardEntry);
            const auto place = static_cast<float>(smallCards.size() - 1);
            smallCards.back()->GetTransform().SetLocalPosition({place * trayStep, 0, 0});
        }
    }

    void MoveTray(float place) { tray->GetRect().SetAnchoredPosition({-place * trayStep, 0}); }

    void ShowCount(size_t revealed) { count->SetText(fmt::format("{}/{}", revealed, plan->items.size())); }

    Ref<SceneObject> boxSpot;
    Ref<UITweenController> boxAsideTween;
    Ref<SceneObject> openPrompt;
    Ref<GachaTrayBigContainerScript> card;
    Ref<GachaShardDisplay> shardDisplay;
    TemplateRef<Image> flyingShard;
    Ref<SceneObject> tray;
    TemplateRef<GachaContainerTileScript> smallCard;
    Ref<Label> count;
    Ref<SceneObject> skipPlate;
    Ref<SceneObject> nextPlate;
    Ref<SceneObject> counter;
    Ref<Image> counterIcon;
    Ref<CountUp> counterValue;
    Ref<UITweenController> counterTween;
    AudioClip readySound;
    AudioClip cheerSound;
    AudioClip pullOneSound;
    AudioClip pullTenSound;
    AudioClip pullThirtySound;

    std::shared_ptr<const GachaRevealPlan> plan;
    const GachaEventData* event = nullptr;
    Ref<GachaBoxScript> box;
    std::vector<Ref<GachaContainerTileScript>> smallCards;
    Hold blockedToasts;
    /// The part of the show that a tap ends.
    RoutineHandle step;
};

ScreenInfo MakeGachaSequenceSample() {
    GRResourceData& inventory = MakeSamplePlayer();
    const auto make = [](std::string_view id, int amount, PosterUsageType usage = PosterUsageType::None) {
        return RewardEntry(id, amount, {.posterUsage = usage});
    };
    RewardEntry skin = make("Skin_oma_Gala", 1);
    skin.ConvertedToItem = std::make_shared<RewardEntry>(CurrencyIds::SkinShardToken, 25);
    const std::vector rewards{make("SoftCurrency", 1000),
                              make("Shard_oma", 10),
                              make("Poster_robot", 1, PosterUsageType::New),
                              skin,
                              make("Shard_chef", 5),
                              make("Weapon_Guitar_3", 1),
                              make("Poster_comet", 1, PosterUsageType::Dupe),
                              make("Shard_oma", 10),
                              make("XP_Large", 3),
                              make("HardCurrency", 25)};
    return ScreenInfo()
        .Add("plan", std::shared_ptr<const GachaRevealPlan>(std::make_shared<GachaRevealPlan>(rewards, inventory)))
        .Add("event", GachaEventDataManager::Instance().GetData("PremiumGacha"));
}

}  // namespace

SCREEN("frontEnd_gacha_sequence", GachaSequenceScreen, MakeGachaSequenceSample);
