// The victory and the defeat screen of a fight.

#include "battle/fight/controller/BattleServerController.h"
#include "battle/fight/scene/WrestlerQuip.h"
#include "battle/fight/screens/FightScreens.h"
#include "battle/fight/screens/PostMatchUtils.h"
#include "battle/fight/screens/StarLoot.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/effects/Effect.h"
#include "engine/ornaments/Bar.h"
#include "engine/routines/Waits.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/templates/TemplateRef.h"
#include "engine/text/Label.h"
#include "inventory/tiles/ItemTileScript.h"
#include "loot/RewardManager.h"
#include "loot/evolution/EvoSequenceController.h"
#include "loot/rules/RewardLists.h"
#include "loot/tiles/RewardList.h"
#include "profile/PlayerInfoScript.h"
#include "resources/audio/QelSoundPlayer.h"
#include "resources/audio/SoundEffect.h"
#include "roster/tiles/Portraits.h"
#include "store/tables/ItemParams.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/stage/CharacterLoader.h"
#include "superstars/tables/PosterData.h"
#include "superstars/tables/XPLevelData.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"
#include "ui/parts/CountUp.h"

namespace {

const GameStateData::Team& GetTeam() {
    return GameStateData::Current().PlayerWrestlers;
}

/// What the two screens share: the quest's titles, a wrestler on the stage, and a reveal that a tap hurries.
class FightResultScreen : public PostMatchUIScreen {
public:
    void Describe(Fields& f) override {
        PostMatchUIScreen::Describe(f);
        FIELDS(f, val_NodeTitle, val_NodeSubTitle, stage, skipArea, buttons, ShowButtonsTween);
        ACTIONS(f, Skip);
    }

    Routine PushRoutine(ScreenInfo info) override {
        const MatchKind::Titles titles = GameStateData::Current().GetKind().GetTitles();
        val_NodeTitle->SetText(titles.title);
        val_NodeSubTitle->SetText(titles.subtitle);
        if (const WrestlerItem* hero = GetHero()) stage->GetComponentInChildren<CharacterLoader>()->Load(*hero);
        co_await PostMatchUIScreen::PushRoutine(info);
    }

    void PostPush() override {
        PostMatchUIScreen::PostPush();
        StartRoutine(RevealAndShowButtons());
    }

    void Back() override { buttons->IsActiveSelf() ? Leave() : Skip(); }

protected:
    virtual void Leave() { PostMatchUIScreen::Back(); }
    virtual Routine Reveal() = 0;

    /// Whoever was the last in the ring for the player; null for an empty team.
    static const WrestlerItem* GetHero() {
        const std::shared_ptr<const WrestlerItem>& last = PostMatchUtils::Result().lastInRing;
        return last ? last.get() : GetTeam().front().get();
    }

    Routine Pause(float seconds) {
        const double end = World::GetClock().GetTime() + seconds;
        co_await Until([this, end] { return isHurried || World::GetClock().GetTime() >= end; });
    }

    // The player may be asked to retry the report, so this is no `Until`, which would tell the log.
    static Routine WaitForResult() {
        while (!PostMatchUtils::Result().resultReceived) co_await NextFrame();
    }

    bool isHurried = false;

private:
    void Skip() { isHurried = true; }

    // One reward that cannot be shown must not keep the player here.
    Routine RevealAndShowButtons() {
        const RoutineHandle reveal = StartRoutine(Reveal());
        co_await EndOf(reveal);
        skipArea->SetActive(false);
        buttons->SetActive(true);
        ShowButtonsTween->Play();
    }

    Ref<Label> val_NodeTitle, val_NodeSubTitle;
    Ref<SceneObject> stage, skipArea, buttons;
    Ref<UITweenController> ShowButtonsTween;
};

/// The superstars who have joined with a reward of this fight and have not been welcomed yet.
std::vector<WrestlerPtr> FindRecruits() {
    const QuestRewards& rewards = RewardManager::Current();
    std::vector<RewardEntry> prizes = rewards.ItemLooted;
    if (rewards.GuaranteedRewardEntry) prizes.push_back(*rewards.GuaranteedRewardEntry);
    std::vector<WrestlerPtr> recruits;
    for (const RewardEntry& prize : prizes) {
        const PosterData* poster = prize.ItemRewarded.Poster;
        if (!poster || !poster->WrestlerToRecruit) continue;
        const std::string& groupId = poster->WrestlerToRecruit->SSGroupID;
        if (EvoSequenceController::ShouldShowPresentation(groupId) == EvoSequenceMode::Activate)
            recruits.push_back(GRResourceData::Current().GetWrestlerBySSGroupID(groupId));
    }
    std::erase(recruits, nullptr);
    return recruits;
}

/// Follows a won fight. Once the server has answered, it shows the stars with their loot boxes, the rank XP, the
/// base rewards, and the prize for the quest's first win. Whoever has joined with it is welcomed before the way home.
class PostMatchVictoryController : public FightResultScreen {
public:
    void Describe(Fields& f) override {
        FightResultScreen::Describe(f);
        FIELDS(f, cannons, lootRow, starLootScripts, val_XP, val_XPGain, val_XPFill, rewardList, countingText, XPSound,
               XPLightSound, prizeSound, quip);
        FIELDS(f, firstWin, firstWinTile, firstWinName, ShowFirstWinTween, firstWinSound);
        ACTIONS(f, OnClickExit);
    }

    Routine PushRoutine(ScreenInfo info) override {
        const MatchKind& kind = GameStateData::Current().GetKind();
        if (!kind.HasLootBoxes()) {
            for (const auto& box : starLootScripts) box->GetObject().SetActive(false);
            starLootScripts.clear();
        }
        const TemplateRef<> panel(kind.GetVictoryPanel());
        if (panel) panel.Instantiate(lootRow);
        co_await FightResultScreen::PushRoutine(info);
    }

private:
    static constexpr float fillSeconds = 1;

    Routine Reveal() override {
        const GRPlayerData& player = GRPlayerData::Current();
        ShowXP(PostMatchUtils::Result().resultReceived ? player.RankXP - RewardManager::Current().XP : player.RankXP);
        for (const Ref<SceneObject> cannon : cannons)
            Effect::Spawn("confetti", cannon, cannon->GetTransform().GetPosition());
        if (const WrestlerItem* hero = GetHero()) quip->Say(hero->Form->SSGroup->dialogueVictory);
        co_await Pause(0.9f);
        co_await WaitForResult();
        const QuestRewards rewards = RewardManager::Current();
        countingText->SetActive(false);
        co_await ShowStars(rewards.GetLootBoxRewardsOnly());
        co_await AnimateXPBar(rewards.XP);
        co_await ShowBaseRewards(rewards.GetBaseRewardsOnly());
        if (rewards.GuaranteedRewardEntry) co_await ShowFirstWinPrize(*rewards.GuaranteedRewardEntry);
        for (const auto& box : starLootScripts) box->ShowUnlockButtonIfLocked();
    }

    Routine ShowStars(std::vector<RewardEntry> contents) {
        for (int i = 0; std::cmp_less(i, starLootScripts.size()); ++i) {
            const Ref<PostMatchVictoryStarLootScript> box = starLootScripts[i];
            const bool isFilled = std::cmp_less(i, contents.size());
            // A quest may have no boxes, and then nothing can be sold.
            box->Populate(i, isFilled ? std::optional(contents[i]) : std::nullopt,
                          contents.empty() ? std::nullopt : ItemParams::LootOpenCost(i));
            i < PostMatchUtils::Result().starCount ? box->ShowWonStar(isHurried) : box->ShowLostStar(isHurried);
            co_await Pause(0.45f);
        }
        co_await Pause(0.2f);
    }

    void ShowXP(int xp) {
        const XPLevelData level = GRPlayerData::Current().RankXpLevelDataAt(std::max(xp, 0));
        val_XP->SetText(level.mIsAtMaxLevel ? level.GetXpPercentString() : level.GetXpCountString());
        val_XPFill->SetFillAmount(level.mPercentThroughCurrentLevel);
    }

    Routine AnimateXPBar(int gained) {
        const int target = GRPlayerData::Current().RankXP;
        val_XPGain->GetObject().SetActive(gained > 0);
        if (gained > 0 && !isHurried) {
            val_XPGain->CountTo(gained);
            PlaySoundEffect(XPLightSound);
            const Hold sound = LoopXPSound();
            for (float time = 0; time < fillSeconds && !isHurried; time += World::GetClock().GetFrameTime()) {
                ShowXP(target - gained + static_cast<int>(static_cast<float>(gained) * time / fillSeconds));
                co_await NextFrame();
            }
        }
        val_XPGain->Set(gained);
        ShowXP(target);
    }

    Hold LoopXPSound() const {
        const Ref<QelSoundPlayer> sounds = QelSoundPlayer::Instance();
        if (sounds) sounds->PlayLoopSound(XPSound);
        return Hold([sounds, clip = XPSound] {
            if (sounds) sounds->StopLoopSound(clip);
        });
    }

    Routine ShowBaseRewards(std::vector<RewardEntry> rewards) {
        for (const RewardEntry& reward : RewardCombine::SumKept(rewards)) {
            rewardList->Add(reward);
            if (!isHurried) PlaySoundEffect(prizeSound);
            co_await Pause(0.2f);
        }
        co_await Pause(0.3f);
    }

    Routine ShowFirstWinPrize(RewardEntry prize) {
        if (!prize.HasItem()) co_return;
        const RewardEntry& shown = prize.GetKept();
        firstWin->SetActive(true);
        firstWinTile->Populate(shown, ItemNumberOrientation::Below);
        firstWinName->SetText(shown.GetItemName());
        ShowFirstWinTween->Play();
        PlaySoundEffect(firstWinSound);
        co_await Pause(0.6f);
    }

    void Leave() override { OnClickExit(); }

    void OnClickExit() {
        if (!leaving.IsActive()) leaving = StartRoutine(WelcomeRecruitsAndExit());
    }

    Routine WelcomeRecruitsAndExit() {
        const std::vector<WrestlerPtr> recruits = FindRecruits();
        for (const WrestlerPtr& recruit : recruits) {
            co_await Answer([&](Completion closed) {
                EvoSequenceController::StartEvoEnhanceSequence(recruit, EvoSequenceMode::Activate, closed);
            });
        }
        PostMatchUtils::Exit();
    }

    RoutineHandle leaving;

    Ref<WrestlerQuip> quip;
    std::vector<Ref<SceneObject>> cannons;
    Ref<SceneObject> lootRow;
    std::vector<Ref<PostMatchVictoryStarLootScript>> starLootScripts;
    Ref<Label> val_XP;
    Ref<CountUp> val_XPGain;
    Ref<Bar> val_XPFill;
    Ref<RewardList> rewardList;
    Ref<SceneObject> countingText, firstWin;
    Ref<ItemTileScript> firstWinTile;
    Ref<Label> firstWinName;
    Ref<UITweenController> ShowFirstWinTween;
    AudioClip XPSound, XPLightSound, prizeSound, firstWinSound;
};

/// Follows a lost fight. It says what would have helped and what else the fight has cost, and offers the same fight
/// again.
class PostMatchDefeatController : public FightResultScreen {
public:
    struct Portrait {
        Ref<SceneObject> tile;
        Ref<Image> val_CharacterPortrait;
        Ref<UITweenController> showTween;

        void Describe(Fields& f) { FIELDS(f, tile, val_CharacterPortrait, showTween); }
    };

    void Describe(Fields& f) override {
        FightResultScreen::Describe(f);
        FIELDS(f, advice, characters, statLoss, val_StatLossIcon, val_StatLossName, val_StatLossQty);
        ACTIONS(f, OnTapExit, OnTapTryAgain, OnTapManageTeam);
    }

    Routine PushRoutine(ScreenInfo info) override {
        advice->SetText(PostMatchUtils::Result().advice);
        co_await FightResultScreen::PushRoutine(info);
    }

private:
    Routine Reveal() override {
        co_await Pause(0.9f);
        for (size_t i = 0; i < characters.size(); ++i) {
            if (!GetTeam()[i]) continue;
            characters[i].tile->SetActive(true);
            ShowPortrait(characters[i].val_CharacterPortrait, *GetTeam()[i]);
            characters[i].showTween->Play();
            co_await Pause(0.15f);
        }
        StartRoutine(ShowLoss());
        co_await Pause(0.3f);
    }

    Routine ShowLoss() {
        co_await WaitForResult();
        const std::optional<RewardEntry> loss = GameStateData::Current().GetKind().GetLoss();
        if (!loss) co_return;
        statLoss->SetActive(true);
        ShowPortrait(val_StatLossIcon, loss->GetIconPath());
        val_StatLossName->SetText(loss->GetItemName());
        val_StatLossQty->SetText(FillText(loss->Amount > 0 ? "<color=greenShade>+{0}</color>" : "{0}", {loss->Amount}));
    }

    void OnTapExit() { PostMatchUtils::Exit(ReturnLocation::MainMenu); }

    /// A team that is not fit for the same fight comes back to the screen before it.
    Routine OnTapTryAgain() {
        if (std::exchange(isLeaving, true)) co_return;
        co_await WaitForResult();
        if (!Neighbour<ITutorial>().IsFTUEComplete()) co_return PostMatchUtils::Exit();
        const std::optional<ReturnLocation> elsewhere = GameStateData::Current().GetKind().StageRematch();
        if (elsewhere) co_return PostMatchUtils::Exit(*elsewhere);
        BattleServerController::StartMatch(Completion([](Outcome outcome) {
            if (outcome == Outcome::Failed) PostMatchUtils::Exit();
        }));
    }

    void OnTapManageTeam() { PostMatchUtils::Exit(ReturnLocation::Roster); }

    Ref<Label> advice;
    std::vector<Portrait> characters;
    Ref<SceneObject> statLoss;
    Ref<Image> val_StatLossIcon;
    Ref<Label> val_StatLossName, val_StatLossQty;
    bool isLeaving = false;
};

ScreenInfo MakeVictorySample() {
    ScreenInfo info = FightScreens::MakeSample();
    PostMatchUtils::Result() = {.resultReceived = true, .resultWin = true, .starCount = 2};
    RewardManager::Current() = {
        .XP = 12,
        .GuaranteedRewardEntry = RewardEntry("Poster_diva", 1),
        .ItemLooted = {RewardEntry("SoftCurrency", 1200), RewardEntry("HealthPack", 1), RewardEntry("HardCurrency", 5),
                       RewardEntry("SoftCurrency", 300), RewardEntry("Shard_yeti", 3)}};
    return info;
}

/// A match whose loss costs fame.
struct CostlySample : MatchKind {
    CostlySample() : MatchKind(MatchMode::PVP) {}
    std::optional<RewardEntry> GetLoss() const override { return RewardEntry("PVPFamePoint", -35); }
};

ScreenInfo MakeDefeatSample() {
    ScreenInfo info = FightScreens::MakeSample();
    PostMatchUtils::Result() = {.resultReceived = true,
                                .advice = FillText("!!DEFEAT_MOVE_READY", {QelLocalization::Get("!!MOVE_OMA_1")})};
    GameStateData::Current().Kind = std::make_shared<CostlySample>();
    return info;
}

}  // namespace

SCREEN("battle_postmatch_victory", PostMatchVictoryController, MakeVictorySample);
SCREEN("battle_postmatch_defeat", PostMatchDefeatController, MakeDefeatSample);
