// The three overlays that come and go by themselves while a level opens and closes.

#include "app/session/SessionEvents.h"
#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/tables/LevelData.h"
#include "battle/level/controller/GRGame.h"
#include "battle/level/hud/BattleTopPanel.h"
#include "battle/level/screens/LevelScreens.h"
#include "battle/level/tiles/GoalRow.h"
#include "engine/canvas/Image.h"
#include "engine/routines/Waits.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "icons/ItemIcons.h"
#include "inventory/tables/ConsumableData.h"
#include "profile/tables/CurrencyData.h"
#include "ui/framework/screens/UIScreen.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

/// Shows the goals before the first move, and explains what is new in the level. A tap closes it early.
class UiPrePuzzle : public UIScreen {
public:
    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, title, battleGoals, hardMark, hintRoot, hintPicture, hint);
    }

    void Setup() override {
        const LevelData* level = LevelScreens::GetPendingLevel();
        hardMark->SetActive(LevelData::IsShownAsHard(level));
        const LevelBoardDef* board = battleGoals->ShowTargets(level);
        const auto read = [board](const char* key) { return board ? board->GetText(key) : ""; };
        if (!read("name").empty()) title->SetTemplateText(read("name"));
        hint->SetTemplateText(read("hint"));
        hintRoot->SetActive(!read("hint").empty());
        hintPicture->GetObject().SetActive(!read("hintPicture").empty());
        if (!read("hintPicture").empty()) hintPicture->SetSprite(Sprite::Load(read("hintPicture")));
    }

    void PostPush() override {
        Analytics::TrackLevelLoad("start_goals");
        UIScreen::PostPush();
    }

    void PostTween() override {
        UIScreen::PostTween();
        StartRoutine(CloseWhenRead());
    }

    void CloseScreen() override {
        if (!IsClosing()) Analytics::TrackLevelLoad("end_goals");
        UIScreen::CloseScreen();
    }

private:
    static constexpr float autoCloseDelay = 2;
    static constexpr float readingTime = 4;

    Routine CloseWhenRead() {
        co_await Seconds(autoCloseDelay + (hintRoot->IsActiveSelf() ? readingTime : 0));
        CloseScreen();
    }

    Ref<Label> title;
    Ref<GoalRow> battleGoals;
    Ref<SceneObject> hardMark;
    Ref<SceneObject> hintRoot;
    Ref<Image> hintPicture;
    Ref<Label> hint;
};

/// Presents the boosters of its parameter "boostIds" one after the other, and hands each to the top panel.
class UiPreBoost : public UIScreen {
public:
    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, icon, caption, activateTween, leaveTween);
    }

    void PostPush() override {
        UIScreen::PostPush();
        StartRoutine(Present(GetInfoParam().TryGet<std::vector<std::string>>("boostIds")));
    }

    void Back() override {}

private:
    /// Any other consumable is not presented.
    static constexpr std::array<std::string_view, 4> boosts{
        "Consumable_PreMatch_StarBoost", "Consumable_PreMatch_PowerBoost", "Consumable_PreMatch_Moves3",
        "Consumable_PreMatch_ShardCapture"};
    static constexpr float showSeconds = 0.7f;

    Routine Present(std::vector<std::string> boostIds) {
        for (const std::string& id : boostIds) {
            const ConsumableData* booster = ConsumableDataManager::Instance().GetData(id, AllowNull);
            if (std::ranges::count(boosts, id) == 0 || !booster) continue;
            const CurrencyData& currency = *booster->ConsumableCurrency;
            ItemIcons::LoadTextureToImage(icon, currency);
            caption->SetText(currency.CurrencyName());
            co_await activateTween->PlayAndWait();
            co_await Seconds(showSeconds);
            co_await leaveTween->PlayAndWait();
            if (const auto panel = BattleTopPanel::Instance()) panel->StartBoostTween(id);
        }
        CloseScreen();
    }

    Ref<Image> icon;
    Ref<Label> caption;
    Ref<UITweenController> activateTween, leaveTween;
};

/// Announces that the goals are met, or with "infoText" why the board cannot go on. With "infoAutoClose" it leaves
/// after a second; a tap closes it in any case.
class UiPostPuzzle : public UIScreen {
public:
    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, bodyText, hardMark, celebration);
    }

    Routine PushRoutine(ScreenInfo info) override {
        const bool isGameOver = info.KeyExists("infoText");
        if (isGameOver) bodyText->SetTemplateText(info.Get<std::string>("infoText"));
        hardMark->SetActive(!isGameOver && LevelData::IsShownAsHard(LevelScreens::GetPendingLevel()));
        celebration->SetActive(!isGameOver);
        co_await UIScreen::PushRoutine(info);
    }

    void PostTween() override {
        UIScreen::PostTween();
        if (GetInfoParam().TryGet<bool>("infoAutoClose")) StartRoutine(CloseSoon());
    }

private:
    Routine CloseSoon() {
        co_await Seconds(1);
        CloseScreen();
    }

    Ref<Label> bodyText;
    Ref<SceneObject> hardMark;
    /// Confetti and a fanfare, which play when this is switched on.
    Ref<SceneObject> celebration;
};

ScreenInfo MakeSampleBoosts() {
    const std::vector<std::string> boostIds{"Consumable_PreMatch_PowerBoost", "Consumable_PreMatch_Moves3"};
    return ScreenInfo().Add("boostIds", boostIds);
}

}  // namespace

SCREEN("battle_prepuzzle_popup", UiPrePuzzle, LevelScreens::MakeSample);
SCREEN("battle_preboost", UiPreBoost, MakeSampleBoosts);
SCREEN("battle_postpuzzle_popup", UiPostPuzzle, LevelScreens::MakeSample);
