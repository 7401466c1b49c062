/*
 * Runs the show that the chest screens have in common. PostPush starts Run, which plays the
 * derived screen's Present as a routine of its own and then offers the plate that leads on.
 * Present calls ShowBox before OpenBox, and OpenBox hands the rewards one at a time to Reveal.
 * Pause, Play and BurstOpen keep asking PassesAtOnce, so a tap can cut short the step under way.
 * Music and toasts are held in `surroundings` until the show ends or the screen is popped.
 */
#include "inventory/chests/ChestRevealScreen.h"

#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/routines/Waits.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Plate.h"
#include "inventory/tiles/ItemInfo.h"
#include "loot/box/GachaBoxScript.h"
#include "loot/gacha/GachaManager.h"
#include "loot/tiles/CharacterRewardItem.h"
#include "loot/tiles/RewardList.h"
#include "profile/tables/RecipeData.h"
#include "resources/audio/QelMusicController.h"
#include "resources/audio/SoundEffect.h"
#include "resources/loading/ShowPicture.h"
#include "roster/tiles/TileButton.h"
#include "superstars/tables/PosterData.h"
#include "ui/framework/overlays/ToastController.h"
#include "ui/framework/tweens/Ramp.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

/// The player sees the closed chest for this long.
constexpr float suspenseSeconds = 0.5f;
constexpr float rewardSeconds = 0.4f;
constexpr float flightSeconds = 0.22f;
/// Rewards climb a scale of five notes.
constexpr std::array rewardPitches{1.f, 1.122f, 1.26f, 1.498f, 1.682f};

/// The kinds of trunk, by `ChestLook`.
constexpr const char* boxModels[] = {"wood", "wood", "steel", "steel", "wood",  "steel",
                                     "red",  "gold", "red",   "teal",  "green", "blue"};

// True for a new superstar's poster and for an item that a recipe takes as its shards. Reveal
// shows these as a tile with a bar instead of a plain picture.
bool FillsABar(const RewardEntry& reward) {
    const InventoryItem& item = reward.ItemRewarded;
    return (item.Poster && item.PosterUsage == PosterUsageType::New) ||
           RecipeDataManager::Instance().GetRecipeFromCurrency(reward.GetItemID()).shardCount > 0;
}

}  // namespace

void ChestRevealScreen::Describe(Fields& f) {
    UIScreen::Describe(f);
    FIELDS(f, frame, prize, chestName, box, rays, reward, rewardContainer, rewardTitle, rewardAmount, slots,
           rewardCountBadge, rewardCount, button, skipButton, rewardOpenTween, rewardOverflowTween, buttonInTween,
           revealSound, revealQuickSound, claimTitle, skippingTimeScale);
    ACTIONS(f, OnClaimRewards, OnClickTapToSkip);
}

void ChestRevealScreen::OnCreate() {
    ShowScreen::OnCreate();
    // The template's own height is kept here because FitFrame changes the frame later. ShowBox
    // goes back to it for the next chest.
    wholeHeight = frame->GetRect().GetSizeDelta().y;
}

Routine ChestRevealScreen::PushRoutine(ScreenInfo info) {
    isSkipping = isRevealed = mayOpen = false;
    button->SetActive(false);
    co_await ShowScreen::PushRoutine(info);
}

void ChestRevealScreen::PostPush() {
    UIScreen::PostPush();
    if (const Ref<QelMusicController> music = QelMusicController::Instance())
        surroundings.music = music->LowerMusicVolume();
    if (const Ref<ToastController> toasts = ToastController::Instance()) surroundings.toasts = toasts->Block();
    StartRoutine(Run());
}

Routine ChestRevealScreen::PopRoutine() {
    // Gives back what is still held if the player leaves before Run has come to its end.
    surroundings = {};
    co_await ShowScreen::PopRoutine();
}

// The screen that announces a superstar runs at its own pace.
void ChestRevealScreen::OnLostFocus() {
    UIScreen::OnLostFocus();
    surroundings.timeScale.Release();
}

void ChestRevealScreen::OnFocus() {
    UIScreen::OnFocus();
    // OnLostFocus has let go of the time scale but left isSkipping set, so the faster pace is
    // taken up again here.
    if (isSkipping) SpeedUp();
}

void ChestRevealScreen::Back() {
    skipButton->IsActiveSelf() ? OnClickTapToSkip() : UIScreen::Back();
}

void ChestRevealScreen::CloseScreen() {
    if (!CharacterRewardItem::IsCharUnlockScreenOpen(*this)) UIScreen::CloseScreen();
}

Routine ChestRevealScreen::Run() {
    const RoutineHandle show = StartRoutine(Present());
    // Present runs apart, and only its end is awaited. The lines below therefore run however it
    // ended, and the player gets the plate.
    co_await EndOf(show);
    isSkipping = false;
    isRevealed = true;
    surroundings = {};
    skipButton->SetActive(false);
    rewardCountBadge->SetActive(false);
    // LayOutSlots made the tiles deaf to taps for the length of the show. Now they may be tapped.
    for (const Ref<RewardListItem> slot : slots) SetTappable(*slot, true);
    // Present may have closed the screen itself, as it does when there are no rewards. Then no
    // plate comes up.
    if (!IsClosing()) ShowButton(claimTitle);
}

std::vector<RewardEntry> ChestRevealScreen::Arrange(std::vector<RewardEntry> rewards) {
    // The order is settled before the conversion, because afterwards a duplicate's entry no longer
    // says which superstar it was.
    GachaManager::ArrangeRewardOrder(rewards);
    for (RewardEntry& entry : rewards) {
        // The copy holds on to the converted item, since the assignment overwrites the member it
        // was read from.
        if (const auto converted = entry.ConvertedToItem) entry = *converted;
    }
    return rewards;
}

void ChestRevealScreen::ShowBox(ChestLook look, std::string_view name) {
    SetChestName(name);
    SetFrameHeight(wholeHeight);
    // The look is used directly as an index, so `boxModels` must have an entry for each ChestLook,
    // in the order of the enum.
    box->SetModel(boxModels[static_cast<int>(look)]);
    rays->SetActive(false);
    rewardCountBadge->SetActive(false);
    LayOutSlots(0);
    // Not awaited: the chest lands while the caller goes on, to fetch the rewards for instance.
    box->StartRoutine(box->Show());
}

void ChestRevealScreen::SetChestName(std::string_view name) {
    chestName->SetText(QelLocalization::Get(name));
}

// Opens the chest that ShowBox has put up and returns when the last reward lies in its slot. There
// must be at least one slot, as the page is found by a remainder.
Routine ChestRevealScreen::OpenBox(std::vector<RewardEntry> rewards) {
    LayOutSlots(rewards.size());
    if (AutoClaim) {
        OfferToSkip();
        co_await Pause(suspenseSeconds);
    } else {
        // The loop below waits for OnClaimRewards to set mayOpen. The exchange uses the tap up, so
        // the next chest waits for a tap of its own.
        ShowButton("!!OPEN");
        while (!std::exchange(mayOpen, false)) co_await NextFrame();
        OfferToSkip();
    }
    rewardCount->SetText(std::to_string(rewards.size()));
    rewardCountBadge->SetActive(true);
    co_await BurstOpen();
    rays->SetActive(true);
    for (size_t i = 0; i < rewards.size(); ++i) {
        // With 6 slots and 8 rewards, rewards 0 to 5 fill the first page. Reward 6 gets slot 0
        // again, which clears the page and lays out 8 - 6 = 2 slots.
        const size_t slot = i % slots.size();
        if (i > 0 && slot == 0) {
            co_await Play(rewardOverflowTween);
            rewardOverflowTween->StopAndReset();
            LayOutSlots(rewards.size() - i);
        }
        // The badge counts what is still in the chest: of 3 rewards it shows 3 at the burst, then
        // 2, 1 and 0.
        rewardCount->SetText(std::to_string(rewards.size() - i - 1));
        // The scale starts over after five notes, so the sixth reward sounds at pitch 1 again.
        PlaySoundEffect(isSkipping ? revealQuickSound : revealSound, rewardPitches[i % rewardPitches.size()]);
        if (i > 0) box->PopItem();
        co_await Reveal(rewards[i], slots[slot]);
    }
    box->Finish();
    rewardTitle->SetText("");
    rewardAmount->SetText("");
}

// The title lies on the frame's upper end, and the plate that leads on at its foot.
Routine ChestRevealScreen::FitFrame(float contentHeight) {
    constexpr float roomAround = 230;
    constexpr float seconds = 0.2f;
    const float height = std::min(contentHeight + roomAround, wholeHeight);
    // The ramp starts from the whole height, which is where ShowBox left the frame. Content of 236
    // asks for 466, and the whole height is the upper limit.
    co_await Ramp(wholeHeight, height, PassesAtOnce() ? 0 : seconds, {this, &ChestRevealScreen::SetFrameHeight});
}

void ChestRevealScreen::SetFrameHeight(float height) {
    RectTransform& rect = frame->GetRect();
    rect.SetSizeDelta({rect.GetSizeDelta().x, height});
}

// A tap may come while the trunk still rattles.
Routine ChestRevealScreen::BurstOpen() {
    const RoutineHandle opening = StartRoutine(box->Open());
    co_await Until([this, &opening] { return PassesAtOnce() || !opening.IsActive(); });
    // The chest has opened by itself. Otherwise the player skipped, and the routine is stopped and
    // the trunk put straight into its open state.
    if (!opening.IsActive()) co_return;
    opening.Stop();
    box->SetOpen();
}

void ChestRevealScreen::LayOutSlots(size_t count) {
    for (size_t i = 0; i < slots.size(); ++i) {
        slots[i]->GetObject().SetActive(false);
        SetTappable(*slots[i], false);
        // The parent is the empty place that the player sees, and the tile in it stays hidden
        // until Reveal fills it. Places beyond `count` vanish.
        slots[i]->GetObject().GetParent()->SetActive(i < count);
    }
}

// Shows one reward large, then lets it fly to its slot. The tile in the slot appears only after
// the flight, so the reward is not seen twice.
Routine ChestRevealScreen::Reveal(RewardEntry entry, Ref<RewardListItem> slot) {
    const bool fillsABar = FillsABar(entry);
    reward->GetObject().SetActive(!fillsABar);
    if (!fillsABar) ShowPictureOf(entry);
    rewardTitle->SetText(entry.GetItemName());
    rewardAmount->SetText(ItemInfo::FormatCount(entry));
    if (fillsABar) AddShardTile(entry);
    co_await Play(rewardOpenTween);
    co_await Pause(rewardSeconds);
    if (fillsABar) co_await FillShards();
    co_await FlyInto(slot->GetObject().GetParent());
    if (fillsABar) Destroy(characterRewardItem->GetObject());
    slot->GetObject().SetActive(true);
    slot->Set(entry);
}

void ChestRevealScreen::ShowPictureOf(const RewardEntry& entry) {
    const PosterData* poster = entry.ItemRewarded.Poster;
    const std::string path = poster ? poster->PortraitTexture : entry.GetIconPath();
    ShowPicture(path, reward, {.fadeInTime = 0});
}

void ChestRevealScreen::AddShardTile(const RewardEntry& shards) {
    characterRewardItem = CharacterRewardItem::CreateCharacterRewardItemTile(
        rewardContainer, CharacterRewardItem::CreatedStatus::ChestOpening);
    // Asks isSkipping and not PassesAtOnce, so the tile jumps to its end even where skipping
    // merely speeds up the show.
    if (isSkipping) characterRewardItem->SkipToEnd();
    // Cleared before Populate, which receives the completion that sets it. The other way round, an
    // early answer would be lost and FillShards would wait forever.
    isShardTileDone = false;
    characterRewardItem->Populate(shards, Completion(this, [this](Outcome) { isShardTileDone = true; }));
}

// The player may stay on the screen that announces a superstar, so this is no `Until`, which would tell the log.
Routine ChestRevealScreen::FillShards() {
    characterRewardItem->PlayAnimateShard();
    while (!isShardTileDone) co_await NextFrame();
}

Routine ChestRevealScreen::FlyInto(Ref<SceneObject> slot) {
    const Vec3 from = prize->GetTransform().GetPosition();
    const Vec3 to = slot->GetTransform().GetPosition();
    const Callback<float> move(this, [=, this](float time) {
        // Squaring the time makes the prize start slowly and speed up. Halfway through it has gone
        // a quarter of the way at scale 0.825, and it arrives at 0.3.
        prize->GetTransform().SetPosition(glm::mix(from, to, time * time));
        prize->GetTransform().SetLocalScale(Vec3(1 - 0.7f * time * time));
    });
    // The flight shortens with the time scale: at scale 2, Ramp gets 0.11 seconds instead of 0.22.
    const float seconds = PassesAtOnce() ? 0 : flightSeconds / World::GetClock().GetTimeScale();
    co_await Ramp(0, 1, seconds, move);
    prize->SetActive(false);
}

Routine ChestRevealScreen::Pause(float seconds) {
    const double end = World::GetClock().GetTime() + seconds;
    co_await Until([this, end] { return PassesAtOnce() || World::GetClock().GetTime() >= end; });
}

Routine ChestRevealScreen::Play(Ref<UITweenController> tween) {
    tween->Play();
    co_await Until([this, tween] { return PassesAtOnce() || !tween->IsPlaying(); });
    // After a skip the tween is still under way, so it is brought to its final state here.
    tween->End();
}

void ChestRevealScreen::ShowButton(std::string_view caption) {
    button->SetActive(true);
    button->GetComponentInChildren<Plate>()->SetCaption(caption);
    buttonInTween->Play();
}

void ChestRevealScreen::OnClaimRewards() {
    // One button serves two ends. After the show it leaves the screen, before that it opens the
    // waiting chest.
    if (isRevealed) return CloseScreen();
    mayOpen = true;
    button->SetActive(false);
}

void ChestRevealScreen::OfferToSkip() {
    // A skip lasts over all following chests until StopSkipping, so the button stays hidden for
    // them.
    skipButton->SetActive(!isSkipping);
}

void ChestRevealScreen::OnClickTapToSkip() {
    isSkipping = true;
    skipButton->SetActive(false);
    SpeedUp();
    // FillShards does not look at isSkipping, so the tile itself has to be told to finish.
    if (characterRewardItem) characterRewardItem->SkipToEnd();
}

void ChestRevealScreen::StopSkipping() {
    isSkipping = false;
    surroundings.timeScale.Release();
    OfferToSkip();
}

void ChestRevealScreen::SpeedUp() {
    // At 0 no time scale is held, as PassesAtOnce already ends the waits.
    if (skippingTimeScale > 0) surroundings.timeScale = World::GetClock().HoldTimeScale(skippingTimeScale);
}
