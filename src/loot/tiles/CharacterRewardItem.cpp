/*
 * Turns a reward into counts of shards, draws them, and plays the fill and the unlocking as one
 * routine. `Populate` reads the counts, `Begin` resets the tile and draws its start, and `Present`
 * then runs `Fill` and, for a newly completed superstar, `Unlock`. The tiles share the profile's
 * `LastShardCurrencies`, which holds either the shards shown so far or the mark `unlocked`. They
 * also watch each other's waiting flag, so that a tile holds back its unlock screen while another
 * waits for its own.
 */
#include "loot/tiles/CharacterRewardItem.h"

#include "core/gates/FeatureSwitches.h"
#include "engine/canvas/Canvas.h"
#include "engine/ornaments/Bar.h"
#include "engine/ornaments/Stars.h"
#include "engine/routines/PlayersAnswer.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "icons/SharedSpritesHolder.h"
#include "loot/rules/RewardEntry.h"
#include "loot/rules/ShardUnlocks.h"
#include "profile/EconomyEvents.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/tables/RecipeData.h"
#include "resources/loading/QelResourceManager.h"
#include "superstars/tables/PosterData.h"
#include "ui/framework/input/BackButtonManager.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/Ramp.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

constexpr std::string_view unlockScreenName = "frontend_characterunlock";
/// In `LastShardCurrencies`, this marks the shards of a superstar who is owned or has been announced.
constexpr int unlocked = -1;
/// On its veil the tile is this much larger.
constexpr float spotlightScale = 1.8f;
/// An announcement lasts long enough to read the count.
constexpr float spotlightDelay = 0.8f;

// The result may be the mark `unlocked`, which is -1, so a caller that wants an amount has to rule
// that out. Shards without an entry count as 0.
int GetLastShards(std::string_view shardId) {
    const GRResourceData::Amounts& last = GRResourceData::Current().LastShardCurrencies;
    const auto entry = last.find(shardId);
    return entry != last.end() ? entry->second : 0;
}

/// Returns the shards whose entry in `LastShardCurrencies` says whether this item's superstar is known. They stand for
/// his poster too, so that nobody is announced once for each of them.
std::string FindMarkedShards(const std::string& itemId) {
    // An id that is no poster, such as that of a shard, is its own mark, and so is a poster that
    // converts to no shards.
    const PosterData* poster = PosterDataManager::Instance().GetData(itemId, AllowNull);
    const std::string shardId = poster ? poster->ConvertToShardId() : "";
    return shardId.empty() ? itemId : shardId;
}

bool IsKnown(const std::string& itemId) {
    return GetLastShards(FindMarkedShards(itemId)) == unlocked;
}

bool IsAnyWaiting(const auto& tiles) {
    return std::ranges::any_of(tiles, [](const auto& tile) { return tile->WaitingOnCharacterUnlockScreen(); });
}

void FillSample(CharacterRewardItem& tile) {
    // Nothing is obtained here, so the sample rests at 32/50 and never reaches the unlock screen.
    tile.Populate(
        {.ID = "Shard_owl", .Portrait_ODLPath = "wrestlers/owl-portrait", .ShardsNeeded = 50, .ShardsOwned = 32});
}

}  // namespace

SCREEN("all_characterreward_item_tile", CharacterRewardItem, FillSample);

const PosterData* CharacterRewardItem::CharacterData::FindPoster() const {
    // The id may be that of shards, which complete a poster, or that of a poster itself. The
    // shards are tried first.
    const PosterData* completed = ShardUnlocks::FindPoster(ID);
    return completed ? completed : PosterDataManager::Instance().GetData(ID, AllowNull);
}

Ref<CharacterRewardItem> CharacterRewardItem::CreateCharacterRewardItemTile(Ref<SceneObject> parent,
                                                                            CreatedStatus status) {
    auto& prototype = UITemplates::RequireTemplateComponent<CharacterRewardItem>("all_characterreward_item_tile");
    const Ref<CharacterRewardItem> tile = Instantiate(prototype, parent);
    tile->createdStatus = status;
    return tile;
}

Routine CharacterRewardItem::Announce(RewardEntry reward) {
    const Ref<CharacterRewardItem> tile = CreateCharacterRewardItemTile({}, CreatedStatus::Store);
    tile->delayAfterDone = spotlightDelay;
    // The lambda may refer to `reward` because the routine holds its own copy. The tile has no
    // parent, so `Present` destroys it at the end.
    co_await PlayersAnswer([&](Completion shown) { tile->Populate(reward, shown, true); });
}

bool CharacterRewardItem::Completes(const RewardEntry& reward) {
    // With `Store`, the reward is taken as not yet counted. With 45 of 50 shards noted, a reward
    // of 5 completes the superstar. Once he is marked, `ShardsOwned` equals `ShardsNeeded` and the
    // answer is false.
    const CharacterData data = ReadReward(reward, CreatedStatus::Store);
    return data.FindPoster() && data.ShardsOwned < data.ShardsNeeded &&
           data.ShardsOwned + data.ShardsObtained >= data.ShardsNeeded;
}

bool CharacterRewardItem::IsCharUnlockScreenOpen(UIScreen& screen) {
    return IsAnyWaiting(screen.GetObject().GetComponentsInChildren<CharacterRewardItem>());
}

void CharacterRewardItem::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, canvas, veil, card, portrait, frame, stars, bar, shardCountText, unlockedMark, sunburst, showTween,
           progressBarPulse, unlockedFlash, delayAfterDone);
}

void CharacterRewardItem::Populate(const RewardEntry& entry, Completion done, bool background) {
    // This has to come before the noted amount is moved on below, or the reward would be counted
    // twice.
    CharacterData data = overrideCharacterData ? *overrideCharacterData : ReadReward(entry, createdStatus);
    GRResourceData::Amounts& last = GRResourceData::Current().LastShardCurrencies;
    const auto noted = last.find(data.ID);
    // With 20 noted and 10 obtained, the entry becomes 30, where the next tile starts. A
    // repopulated tile reads 30 as 20 + 10 and so writes 30 again. The mark `unlocked` must not be
    // overwritten, or the superstar would be announced once more.
    if (!overrideCharacterData && noted != last.end() && noted->second != unlocked)
        noted->second = data.ShardsOwned + data.ShardsObtained;

    // The reward's own id is used and not `data.ID`, which may come from the override or have been
    // turned into shards.
    const PosterData* poster = CharacterData{entry.GetItemID()}.FindPoster();
    data.Name = poster ? poster->Name : entry.GetItemName();
    data.Portrait_ODLPath = poster ? poster->PortraitTexture : entry.GetIconPath();
    Begin(std::move(data), std::move(done), background);
}

void CharacterRewardItem::Populate(CharacterData data, Completion done) {
    Begin(std::move(data), std::move(done), false);
}

CharacterRewardItem::CharacterData CharacterRewardItem::ReadReward(const RewardEntry& entry, CreatedStatus status) {
    const PosterData* poster = entry.ItemRewarded.Poster;
    CharacterData data{.ID = entry.GetItemID(), .ShardsObtained = entry.Amount};
    // A further poster of a superstar is turned into his shards.
    const std::string shardId = poster && poster->DupeValue > 0 ? poster->ConvertToShardId() : "";
    if (!shardId.empty() && IsKnown(shardId)) {
        data.ID = shardId;
        // Two posters with a `DupeValue` of 25 become 50 shards.
        data.ShardsObtained *= poster->DupeValue;
    }
    // A poster is complete with one piece. This also holds for one that was turned into shards
    // above: its superstar is known, so it reads as 1 of 1.
    data.ShardsNeeded = poster ? 1 : RecipeDataManager::Instance().GetRecipeFromCurrency(data.ID).shardCount;
    const int last = GetLastShards(data.ID);
    // The noted amount of a repopulated tile already includes this reward. Taking it off lets the
    // bar start where it stood before: 30 noted less 10 gives 20.
    const int counted = status == CreatedStatus::Repopulated ? entry.Amount : 0;
    const bool isOwned = IsKnown(data.ID) || entry.ItemRewarded.PosterUsage == PosterUsageType::Dupe;
    // An owned superstar starts complete, which makes `Present` pass over both the fill and the
    // unlocking.
    data.ShardsOwned = isOwned ? data.ShardsNeeded : std::max(last - counted, 0);
    return data;
}

void CharacterRewardItem::Begin(CharacterData data, Completion done, bool background) {
    // The routine of the previous reward reads `TileData`, so it is stopped before that is
    // replaced.
    presenting.Stop();
    TileData = std::move(data);
    // `isSkipping` and `mayFill` are left as they are, so that `SkipToEnd` or `PlayAnimateShard`
    // may be called ahead of `Populate`. `Present` clears them at its end.
    isFillSkipped = isWaitingOnUnlockScreen = false;
    ShowPortrait();
    ShowBackground(background || !GetObject().GetParent());
    ShowCount(TileData.ShardsOwned, static_cast<float>(TileData.ShardsOwned));
    ShowComplete(TileData.ShardsOwned >= TileData.ShardsNeeded);
    // This replaces the text and the bar's visibility that the two calls above have set, so it has
    // to follow them.
    ShowFurtherShards();
    if (!isSkipping) showTween->Play();
    // The routine goes on while the tile's screen is switched off below the unlock screen.
    presenting = QelResourceManager::Instance()->StartRoutine(Present(std::move(done)));
}

void CharacterRewardItem::ShowPortrait() {
    const PosterData* poster = TileData.FindPoster();
    // Without a poster the rarity is 0, which hides the stars.
    const int rarity = poster ? poster->Rarity : 0;
    portrait->SetFit(poster ? ImageFit::Cover : ImageFit::KeepAspect);
    ShowPicture(TileData.Portrait_ODLPath, portrait, {.fadeInTime = 0.1f});
    stars->SetStars(rarity);
    stars->GetObject().SetActive(rarity > 0);
    const bool hasOwnFrame = !TileData.PortraitFrame_ODLPath.empty();
    frame->SetSprite(hasOwnFrame ? QelResourceManager::LoadResource<SpritePtr>(TileData.PortraitFrame_ODLPath)
                                 : SharedSpritesHolder::Instance()->GetRarityFrameSprite(rarity));
}

void CharacterRewardItem::ShowCount(int shards, float filled) {
    shardCountText->SetText(fmt::format("{}/{}", shards, TileData.ShardsNeeded));
    // The bar stops at full while the text may go on, as in 55/50. The lower limit of 1 prevents a
    // division by zero.
    bar->SetFillAmount(std::min(filled / static_cast<float>(std::max(TileData.ShardsNeeded, 1)), 1.0f));
}

void CharacterRewardItem::ShowComplete(bool isComplete) {
    bar->GetObject().SetActive(!isComplete);
    unlockedMark->SetActive(isComplete);
    sunburst->SetActive(false);
}

void CharacterRewardItem::ShowFurtherShards() {
    const bool areFurther = TileData.ShardsOwned >= TileData.ShardsNeeded && ShardUnlocks::FindPoster(TileData.ID);
    // Rewards that complete no poster keep the look that `ShowComplete` gave them.
    if (!areFurther || TileData.ShardsObtained == 0) return;
    bar->GetObject().SetActive(true);
    unlockedMark->SetActive(false);
    shardCountText->SetText(
        fmt::format("+{} <sprite=\"{}\">", TileData.ShardsObtained, InventoryItem(TileData.ID).GetIconPath()));
}

void CharacterRewardItem::ShowBackground(bool isShown) {
    veil->SetActive(isShown);
    canvas->SetOverrideSorting(isShown);
    card->GetTransform().SetLocalScale(Vec3(isShown ? spotlightScale : 1));
    veil->GetComponent<Button>()->onClick.Connect(this, &CharacterRewardItem::SkipAnimateShard);
    // The back key is taken only while the veil is shown, so `Present` has to hide the veil to
    // give the key back.
    BackButtonManager::SetTakesBackKey({this, &CharacterRewardItem::SkipAnimateShard}, isShown);
}

bool CharacterRewardItem::UnlocksSuperstar() const {
    // A deferred unlocking is let through only after `SkipAnimateShard` has been called for this
    // reward.
    if (createdStatus == CreatedStatus::Repopulated || (TileData.DeferProcessing && !isFillSkipped)) return false;
    return TileData.ShardsOwned + TileData.ShardsObtained >= TileData.ShardsNeeded && !IsKnown(TileData.ID);
}

void CharacterRewardItem::SkipAnimateShard() {
    // The flag is only noted here. `Fill` looks at it between two shards, so a step that has begun
    // still runs to its end.
    isFillSkipped = true;
}

Routine CharacterRewardItem::Present(Completion done) {
    if (TileData.ShardsOwned < TileData.ShardsNeeded) {
        co_await Fill();
        if (UnlocksSuperstar()) co_await Unlock();
    }
    co_await Seconds(isSkipping ? 0 : delayAfterDone);
    ShowBackground(false);
    // These belong to the reward just shown and would otherwise hurry or release the next one.
    isSkipping = mayFill = false;
    if (!GetObject().GetParent()) Destroy(GetObject());
    // `done` is a parameter of the routine and no member, so this does not touch the tile, which
    // may just have been destroyed.
    done.Done();
}

Routine CharacterRewardItem::Fill() {
    const auto isHurried = [this] { return isSkipping || isFillSkipped; };
    const int total = TileData.ShardsOwned + TileData.ShardsObtained;
    // Only the shards up to completion are played. With 45 owned, 10 obtained and 50 needed these
    // are 5 steps, after which the text jumps to 55/50.
    const int steps = std::min(total, TileData.ShardsNeeded) - TileData.ShardsOwned;
    // Many shards at once take no longer than ten.
    const float usualStep = FeatureSwitches::SeparatedTicketStore() ? 0.1f : 0.25f;
    // At 0.25 seconds a shard, 20 shards take 0.125 seconds each, which is 2.5 seconds in all, as
    // for 10.
    const float stepSeconds = usualStep * std::min(10.0f / static_cast<float>(std::max(steps, 1)), 1.0f);
    while (createdStatus == CreatedStatus::ChestOpening && !mayFill && !isHurried()) co_await NextFrame();

    for (int shards = TileData.ShardsOwned; shards < TileData.ShardsOwned + steps && !isHurried(); ++shards) {
        progressBarPulse->Play();
        // `shards` is captured by value: the text keeps the old count while the bar moves on
        // towards the next.
        const Callback<float> show(this, [=, this](float filled) { ShowCount(shards, filled); });
        co_await Ramp(static_cast<float>(shards), static_cast<float>(shards + 1), stepSeconds, show);
    }
    // This brings a hurried fill to its end as well, and adds the shards beyond completion.
    ShowCount(total, static_cast<float>(total));
    if (steps > 0 && !isHurried()) co_await Seconds(delayAfterDone);
}

Routine CharacterRewardItem::Unlock() {
    sunburst->SetActive(true);
    if (!isSkipping) co_await unlockedFlash->PlayAndWait();
    while (IsAnyWaiting(FindAll<CharacterRewardItem>())) co_await NextFrame();
    // Another tile may have announced the same superstar meanwhile.
    if (UnlocksSuperstar()) {
        // Nothing is awaited between the check above and the mark below, so no other tile's
        // routine can pass the same check in between.
        isWaitingOnUnlockScreen = true;
        GRResourceData& inventory = GRResourceData::Current();
        // The mark is set before the screen opens. From here on `UnlocksSuperstar` is false for
        // his shards and for his poster, on every tile.
        if (TileData.FindPoster()) inventory.LastShardCurrencies[FindMarkedShards(TileData.ID)] = unlocked;
        Analytics::TrackUnlockCharacter(TileData.ID, inventory.Wrestlers.size());

        const Ref<UIManager> screens = UIManager::Instance();
        // The push is only queued, so the screen may not exist yet. The loop below therefore waits
        // for the transitions to settle as well as for the screen to be gone.
        screens->QueuePush(unlockScreenName, ScreenInfo().Add("characterData", TileData), true);
        while (!screens->IsScreenTransitionIdle() || screens->GetScreen(unlockScreenName)) co_await NextFrame();
        isWaitingOnUnlockScreen = false;
    }
    // This is reached even if another tile made the announcement, since the superstar is complete
    // either way. It also puts out the sunburst.
    ShowComplete(true);
    if (!isSkipping) co_await showTween->PlayAndWait();
}
