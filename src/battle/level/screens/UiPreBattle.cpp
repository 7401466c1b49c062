#include "battle/board/rules/level/LevelBoardDef.h"
#include "battle/board/tables/LevelData.h"
#include "battle/board/tables/LevelSequenceData.h"
#include "battle/level/controller/GRGame.h"
#include "battle/level/controller/TrialCharacter.h"
#include "battle/level/screens/CharacterPreview.h"
#include "battle/level/screens/CharacterSelect.h"
#include "battle/level/screens/LevelScreens.h"
#include "battle/level/tiles/GoalRow.h"
#include "battle/level/tiles/UiPowerSelect.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/base/WhenDone.h"
#include "engine/routines/PlayersAnswer.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Plate.h"
#include "frontend/loading/ScreenFades.h"
#include "frontend/loading/SlideShowController.h"
#include "frontend/navigation/TopMenuController.h"
#include "loot/tiles/RewardList.h"
#include "profile/PlayerInfoScript.h"
#include "profile/SamplePlayer.h"
#include "resources/audio/QelMusicController.h"
#include "store/StoreConfirmModals.h"
#include "store/Upsell.h"
#include "store/tables/OffersData.h"
#include "superstars/tables/WrestlerData.h"
#include "tutorial/tables/TipsData.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/menus/UiBadgeImage.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/scenes/SceneFlowManager.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UIScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// Stands before every level: it shows the goals, lets the player pick a superstar and boosters, and starts the battle.
/// Without the parameters "infoMode" and "infoLevelID" it offers the player's next level.
class UiPreBattle : public UIScreen {
public:
    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, titleText, levelName, battleGoals, hardMark, hardLight, bonus, heartCount, slots, preview,
               charSelector, playBtn);
        ACTIONS(f, OnPlayClick, OnPlayRefused, OnCloseClick, OnBoostInfoClick, OnClickCharacterPurchase,
                OnClickTryBeforeYouBuy);
    }

    Routine PushRoutine(ScreenInfo info) override {
        levelData = &FindLevel(info.TryGet<PuzzleMode>("infoMode"), info.TryGet<std::string>("infoLevelID"));
        puzzleMode = dynamic_cast<const LevelSequenceData*>(levelData) ? PuzzleMode::ToC : PuzzleMode::Regular;
        Neighbour<ITutorial>().ResetBlockCompletionForRepeat();
        ShowLevel();
        if (info.TryGet<bool>("isTryingAgainID"))
            playBtn->GetComponentInChildren<Plate>()->SetCaption("!!PM_SUMMARY_TRY_AGAIN");
        slots->changed.Connect(this, &UiPreBattle::ShowSelection);
        slots->Show(*levelData, colors);
        Neighbour<ITutorial>().TipEvent("PreLevel", GRPlayerData::Current().currentLevel);
        co_await UIScreen::PushRoutine(info);
    }

    // A heart may grow back while the player is choosing.
    void ManagedUpdate() override {
        const int hearts = TopMenuController::IsInfiniteHeartsActive() ? -1 : GRResourceData::Current().HealthPack();
        if (std::exchange(shownHearts, hearts) != hearts)
            heartCount->SetText(hearts < 0 ? "∞" : QelLocalization::GetFormattedNumber(hearts));
    }

    void Back() override { charSelector->IsOpen() ? charSelector->Close() : OnCloseClick(); }

private:
    static const LevelData& FindLevel(PuzzleMode mode, const std::string& levelID) {
        const LevelDataManager& levels = LevelDataManager::Instance();
        const LevelData* found = nullptr;
        if (levelID.empty()) {
            found = levels.GetLevelDataWithToC(GRPlayerData::Current().GetLevelProgress());
        } else if (mode == PuzzleMode::ToC) {
            found = LevelSequenceDataManager::Instance().GetData(levelID, AllowNull);
        } else {
            found = levels.GetData(levelID, AllowNull);
        }
        if (!found) Throw("There is no level \"{}\" to play", levelID);
        return *found;
    }

    void ShowLevel() {
        titleText->SetText(FillText(puzzleMode == PuzzleMode::ToC ? "!!PREMATCH_TOC_LEVEL" : "!!PREMATCH_LEVEL",
                                    {levelData->LevelName}));
        if (const LevelBoardDef* board = battleGoals->ShowTargets(levelData)) {
            levelName->SetTemplateText(board->GetText("name"));
            colors = board->GetUsedColorGemTypes();
        }
        const bool isHard = LevelData::IsShownAsHard(levelData);
        hardMark->SetActive(isHard);
        hardLight->SetActive(isHard);
        const RewardEntry* award = levelData->GetHighlightAward();
        if (isHard && award) bonus->Add(*award);
        GetComponentInChildren<UiPowerSelect>()->SetLevel(*levelData);
    }

    void ShowSelection() {
        const CharacterSlots::Slot* selected = slots->GetSelected();
        preview->Show(selected, !levelData->BlockTrialCharacter, colors);
        playBtn->SetInteractable(selected && selected->FindOwned());
    }

    void OnPlayRefused() {
        SimplePopupController::Instance()->ShowMessage("!!PREBATTLE_NOBODY_TITLE", "!!PREBATTLE_NOBODY");
    }

    Routine OnPlayClick() {
        co_await OfferHeart();
        if (HasHeart()) co_await StartLevel();
    }

    // It costs no heart. The superstar leaves the roster again at the end of the level.
    Routine OnClickTryBeforeYouBuy() {
        const CharacterSlots::Slot trial = *slots->GetSelected();
        TrialCharacter::Lend(*trial.form, trial.offer->ID);
        co_await StartLevel();
    }

    static bool HasHeart() {
        return TopMenuController::IsInfiniteHeartsActive() || GRResourceData::Current().HealthPack() > 0;
    }

    Routine OfferHeart() {
        if (HasHeart()) co_return;
        const UpsellJob job = UpsellJob::ForHeart();
        co_await PlayersAnswer([&](Completion bought) { job.Start(bought); });
    }

    Routine StartLevel() {
        const bool isInBattle = SceneFlowManager::InBattleScene();
        if (!isInBattle && !SceneFlowManager::InFrontEnd()) co_return;
        const InputLock::Hold lock;
        Neighbour<ICompendiumBadges>().RemoveNewFriendInPuzzleBadge(slots->GetSelected()->form->SSGroupID);
        if (!isInBattle) QelMusicController::Instance()->StopMusicImmediately();
        co_await Answer([](Completion dark) { ScreenFadeController::Instance()->ShowBlackFade(dark); });

        SlideShowController::Start(TipsType::Common);
        GameStateData& pending = GameStateData::Current();
        pending.CurrentPuzzleMode = puzzleMode;
        pending.CurrentLevelData = levelData;
        if (isInBattle) {
            GRGame::ContinueToNextLevel();
        } else {
            // The popup must not be among the screens that come back after the battle.
            Close();
            SceneFlowManager::Instance()->LoadBattleScene(true, false);
        }
    }

    void OnCloseClick() { SceneFlowManager::InBattleScene() ? GRGame::GoBackToFrontEnd() : UIScreen::Back(); }
    void OnBoostInfoClick() { UIManager::Instance()->QueuePush("battle_boost_info"); }

    void OnClickCharacterPurchase() {
        const Completion bought = WhenDone(this, [this] { slots->Show(*levelData, colors); });
        StoreConfirmModals::Show(StoreOrder::Of(slots->GetSelected()->offer), bought,
                                 {{ProposalLocationType::battle, "prebattle"}});
    }

    Ref<Label> titleText;
    Ref<Label> levelName;
    Ref<GoalRow> battleGoals;
    /// These show on a hard level only.
    Ref<SceneObject> hardMark, hardLight;
    Ref<RewardList> bonus;
    Ref<Label> heartCount;
    Ref<CharacterSlots> slots;
    Ref<CharacterPreview> preview;
    Ref<CharacterSelect> charSelector;
    Ref<Button> playBtn;

    PuzzleMode puzzleMode = PuzzleMode::Regular;
    const LevelData* levelData = nullptr;
    /// The colours of the pieces that fall in this level.
    std::vector<GemType> colors;
    std::optional<int> shownHearts;
};

ScreenInfo MakePreBattleSample() {
    MakeSamplePlayer().SetCurrentWrestler("CH_mothwing");
    return {};
}

}  // namespace

SCREEN("battle_prebattle_popup", UiPreBattle, MakePreBattleSample);
