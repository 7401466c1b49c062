#include "battle/level/screens/PostMatchSimpleVictoryController.h"

#include "battle/board/tables/LevelData.h"
#include "battle/level/controller/GRGame.h"
#include "battle/level/screens/LevelScreens.h"
#include "battle/level/screens/PiggyBankNotice.h"
#include "core/text/FillText.h"
#include "engine/canvas/Image.h"
#include "engine/effects/Effect.h"
#include "engine/routines/PlayersAnswer.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Plate.h"
#include "inventory/chests/ChestManager.h"
#include "loot/tables/GrabBagData.h"
#include "loot/tiles/CharacterRewardItem.h"
#include "loot/tiles/RewardList.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/tables/CurrencyData.h"
#include "profile/tables/RecipeData.h"
#include "resources/audio/SoundEffect.h"
#include "superstars/stage/CharacterLoader.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"
#include "ui/parts/CountUp.h"

namespace {

/// However hastily the player taps, the plate that leads on does not come sooner.
constexpr float leastShowSeconds = 1.2f;
/// Stars ring a major chord.
constexpr std::array starPitches{1.f, 1.26f, 1.5f};

/// Keeps the server's answer until the screen reads it, and goes with the battle's scene.
class VictoryInbox : public Singleton<VictoryInbox> {
public:
    std::optional<LevelRewards> rewards;
    bool isPending = false;

    static VictoryInbox& Get() {
        return Instance() ? *Instance() : *SceneObject::Create("VictoryInbox")->AddComponent<VictoryInbox>();
    }

    bool HasAnswer() const { return rewards || isPending; }
};

// Shards that make nobody have no bar to fill, and neither have those of a superstar whom the player had before.
bool FillsABar(const RewardEntry& shards) {
    const GRResourceData::Amounts& before = GRResourceData::Current().LastShardCurrencies;
    const auto found = before.find(shards.GetItemID());
    return RecipeDataManager::Instance().GetRecipeFromCurrency(shards.GetItemID()).shardCount > 0 &&
           (found == before.end() || found->second >= 0);
}

// Two chests of one kind share a slot.
void AddToList(RewardList& list, RewardEntry prize) {
    for (const Ref<RewardListItem> item : list.items) {
        if (item->GetReward().GetItemID() != prize.GetItemID()) continue;
        prize.Amount += item->GetReward().Amount;
        return item->Set(prize);
    }
    list.Add(prize);
}

ScreenInfo MakePostMatchSimpleVictorySample() {
    ScreenInfo info = LevelScreens::MakeSample();
    const std::string bagId = GrabBagDataManager::Instance().GetDatabase().front()->ID;
    PostMatchSimpleVictoryController::SetRewardInfo(
        {.coins = {RewardEntry("SoftCurrency", 1200), RewardEntry("HardCurrency", 5)},
         .shards = {RewardEntry("Shard_yeti", 6)},
         .chests = {{.bagID = bagId, .grabBagOpenDataList = {{.bagID = bagId, .itemID = "HealthPack", .amount = 2}}}}});
    return info.Add("Score", 48250).Add("Level", 11).Add("Stars", 3);
}

}  // namespace

COMPONENT(VictoryInbox);
SCREEN("battle_postmatch_simple_victory", PostMatchSimpleVictoryController, MakePostMatchSimpleVictorySample);

void PostMatchSimpleVictoryController::SetRewardInfo(LevelRewards rewards) {
    VictoryInbox::Get().rewards = std::move(rewards);
}

void PostMatchSimpleVictoryController::ShowPending() {
    VictoryInbox::Get().isPending = true;
}

void PostMatchSimpleVictoryController::Star::Describe(Fields& f) {
    FIELDS(f, empty, filled, earnedTween);
}

void PostMatchSimpleVictoryController::Describe(Fields& f) {
    UIScreen::Describe(f);
    FIELDS(f, levelCompletedHeaderText, scoreText, stage, stars, starSound, prizeSound, trophySprite, cannons,
           matchRewards, rewardsText, characterPiecesSides, piggyBank, fullscreenClickDetector, tapToSkipPrompt,
           nextLevelButton, closeButton, showNextLevelButtonTween);
    ACTIONS(f, SkipSequence, OnNextLevelClicked, OnCloseScreenClicked);
}

Routine PostMatchSimpleVictoryController::PushRoutine(ScreenInfo info) {
    levelData = LevelScreens::GetPendingLevel();
    isToC = info.TryGet<int>("IsToC") == 1;
    levelCompletedHeaderText->SetText(FillText(isToC ? "!!MATCH_VICTORY_TOC_TITLE" : "!!MATCH_VICTORY_TITLE",
                                               {{"level", info.TryGet<int>("Level") + 1}}));
    scoreText->Set(0);
    if (isToC) {
        for (const Star& star : stars) {
            star.empty->SetSprite(trophySprite);
            star.empty->SetEffect(PictureEffect::Grey);
            star.filled->SetSprite(trophySprite);
        }
    }
    const Ref<GRGame> battle = GRGame::Instance();
    const WrestlerItem* hero = battle ? battle->GetWrestler() : GRResourceData::Current().GetCurrentWrestler().get();
    if (hero) stage->GetComponentInChildren<CharacterLoader>()->Load(*hero);
    co_await UIScreen::PushRoutine(info);
}

void PostMatchSimpleVictoryController::PostPush() {
    UIScreen::PostPush();
    StartRoutine(Present());
}

Routine PostMatchSimpleVictoryController::Present() {
    const double earliestEnd = World::GetClock().GetTime() + leastShowSeconds;
    for (const Ref<SceneObject> cannon : cannons)
        Effect::Spawn("confetti", cannon, cannon->GetTransform().GetPosition());
    scoreText->CountTo(GetInfoParam().TryGet<int>("Score"));
    co_await WaitForSecondsOrSkip(0.6f);
    if (!isToC) co_await AnimateStars(GetInfoParam().TryGet<int>("Stars"));

    co_await Until([] { return VictoryInbox::Get().HasAnswer(); });
    if (!VictoryInbox::Get().rewards) co_await WaitForLateRewards();
    if (hasLedOn) co_return;
    rewards = *VictoryInbox::Get().rewards;
    rewardsText->GetObject().SetActive(false);
    // One prize that cannot be shown must not keep the player here.
    const RoutineHandle listing = StartRoutine(PopulateRewards());
    co_await EndOf(listing);
    co_await Until([earliestEnd] { return World::GetClock().GetTime() >= earliestEnd; });
    ShowButtons();
}

// The answer may take any time, so this is no `Until`, which would tell the log.
Routine PostMatchSimpleVictoryController::WaitForLateRewards() {
    rewardsText->SetTemplateText("!!MATCH_REWARDS_PENDING");
    ShowButtons();
    while (!VictoryInbox::Get().rewards) co_await NextFrame();
    if (!hasLedOn) HideButtons();
}

Routine PostMatchSimpleVictoryController::WaitForSecondsOrSkip(float seconds) {
    const double end = World::GetClock().GetTime() + seconds;
    co_await Until([this, end] { return skipRewardSequence || World::GetClock().GetTime() >= end; });
}

Routine PostMatchSimpleVictoryController::AnimateStars(int count) {
    for (size_t i = 0; i < stars.size() && std::cmp_less(i, count); ++i) {
        SceneObject& star = stars[i].filled->GetObject();
        star.SetActive(true);
        stars[i].earnedTween->Play();
        if (skipRewardSequence) continue;
        Effect::Spawn("power-born", star.GetParent(), star.GetTransform().GetPosition());
        PlaySoundEffect(starSound, starPitches[i]);
        co_await WaitForSecondsOrSkip(0.3f);
    }
}

Routine PostMatchSimpleVictoryController::PopulateRewards() {
    if (isToC) co_await AnimateStars(rewards.SumOf("TrophyStar"));
    std::vector<RewardEntry> prizes;
    for (const char* currencyId : {"SoftCurrency", "HardCurrency"}) {
        if (rewards.SumOf(currencyId) > 0) prizes.emplace_back(currencyId, rewards.SumOf(currencyId));
    }
    std::ranges::copy_if(rewards.coins, std::back_inserter(prizes),
                         [](const RewardEntry& reward) { return reward.ItemRewarded.Weapon != nullptr; });
    co_await ListPrizes(prizes);
    piggyBank->Fill();
    co_await ShowShards(rewards.shards);

    prizes.clear();
    for (const GrabBagReassembled& chest : rewards.chests) {
        const GrabBagData* bag = GrabBagDataManager::Instance().GetData(chest.bagID, AllowNull);
        if (bag && bag->IsTokenBag()) prizes.emplace_back(bag->Currency->ID, 1);
    }
    co_await ListPrizes(prizes);
}

Routine PostMatchSimpleVictoryController::ListPrizes(std::vector<RewardEntry> prizes) {
    for (const RewardEntry& prize : prizes) {
        AddToList(*matchRewards, prize);
        if (!skipRewardSequence) PlaySoundEffect(prizeSound);
        co_await WaitForSecondsOrSkip(0.2f);
    }
}

Routine PostMatchSimpleVictoryController::ShowShards(std::vector<RewardEntry> shards) {
    for (const RewardEntry& reward : shards) {
        if (!FillsABar(reward)) {
            const std::vector prize{reward};
            co_await ListPrizes(prize);
            continue;
        }
        const Ref<CharacterRewardItem> tile = CharacterRewardItem::CreateCharacterRewardItemTile(
            characterPiecesSides[shardTileCount++ % 2], CharacterRewardItem::CreatedStatus::EndLevel);
        if (skipRewardSequence) tile->SkipToEnd();
        co_await Answer([&](Completion filled) { tile->Populate(reward, filled); });
    }
}

void PostMatchSimpleVictoryController::SkipSequence() {
    skipRewardSequence = true;
    tapToSkipPrompt->SetActive(false);
    scoreText->Set(GetInfoParam().TryGet<int>("Score"));
    for (const auto tile : GetObject().GetComponentsInChildren<CharacterRewardItem>(Inactive::Skip)) tile->SkipToEnd();
}

void PostMatchSimpleVictoryController::ShowButtons() {
    fullscreenClickDetector->SetActive(false);
    tapToSkipPrompt->SetActive(false);
    nextLevelButton->GetObject().SetActive(true);
    nextLevelButton->GetComponentInChildren<Plate>()->SetCaption(rewards.chests.empty() ? "!!BUTTON_CONTINUE"
                                                                                        : "!!DAILY_LOGIN_CLAIM");
    closeButton->SetActive(!IsForcedHome());
    showNextLevelButtonTween->Play();
}

void PostMatchSimpleVictoryController::HideButtons() {
    nextLevelButton->GetObject().SetActive(false);
    closeButton->SetActive(false);
    fullscreenClickDetector->SetActive(true);
    skipRewardSequence = false;
}

bool PostMatchSimpleVictoryController::IsForcedHome() const {
    return levelData && levelData->ForceToMainMenu;
}

void PostMatchSimpleVictoryController::OnNextLevelClicked() {
    if (rewards.chests.empty()) return LeadOn();
    StartRoutine(OpenChests());
}

// The server has opened the chests already. This only shows what came out.
Routine PostMatchSimpleVictoryController::OpenChests() {
    const std::string_view kind = rewards.GetChestKind();
    const std::vector<RewardEntry> contents = rewards.MergeChestRewards();
    HideButtons();
    co_await PlayersAnswer([&](Completion closed) { ChestManager::ShowOpenedChest(kind, contents, closed); });
    LeadOn();
}

void PostMatchSimpleVictoryController::LeadOn() {
    if (IsForcedHome() || !GRGame::Instance()) return OnCloseScreenClicked();
    if (!std::exchange(hasLedOn, true)) GRGame::Instance()->ProceedToNextLevelPreMatch(false);
}

void PostMatchSimpleVictoryController::OnCloseScreenClicked() {
    hasLedOn = true;
    GRGame::Instance() ? GRGame::Instance()->OnExitCallback() : CloseScreen();
}
