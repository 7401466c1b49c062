#include "core/text/FillText.h"
#include "core/time/ServerClock.h"
#include "engine/routines/PlayersAnswer.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Plate.h"
#include "loot/tiles/RewardList.h"
#include "modes/events/tables/DailyRewardData.h"
#include "profile/PlayerInfoScript.h"
#include "profile/SamplePlayer.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UIScreen.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"
#include "ui/parts/Countdown.h"

namespace {

constexpr int daysAWeek = DailyRewardDataManager::daysAWeek;

/// One day of the calendar: its chest, and what is in it.
class RewardChest : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, Day, Today, ChestOpened, ChestClosed, Glow, DarkOverlay, Check, rewards, ChestOpenTween);
    }

    void Populate(int dayCount, bool isToday, bool isOpened) {
        Day->SetText(FillText("!!DAILY_LOGIN_DAY", {dayCount + 1}));
        Day->GetObject().SetActive(!isToday);
        Today->SetActive(isToday);
        Glow->SetActive(isToday && !isOpened);
        ChestClosed->SetActive(!isOpened);
        ChestOpened->SetActive(isOpened);
        DarkOverlay->SetActive(isOpened);
        Check->SetActive(isOpened);
        rewards->Clear();
        const DailyRewardData* day = DailyRewardDataManager::Instance().GetRewardData(dayCount);
        if (!day) return;
        for (const RewardEntry& reward : day->GetShownRewards()) rewards->Add(reward);
    }

    Ref<UITweenController> ChestOpenTween;

private:
    Ref<Label> Day;
    Ref<SceneObject> Today, ChestOpened, ChestClosed, Glow, DarkOverlay, Check;
    Ref<RewardList> rewards;
};

/// The week of daily rewards. With the parameters "DailyRewardDay" and "DailyReward" it opens today's chest, whose
/// rewards the player has been paid already; without them it shows when the next one comes,
/// which home asks for.
class DailyRewardController : public UIScreen {
public:
    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, RewardChests, MainButton, nextReward, MainButtonRemainingTime);
        ACTIONS(f, OnClickButton);
    }

    Routine PushRoutine(ScreenInfo info) override {
        rewards = info.TryGet<std::vector<std::string>>("DailyReward");
        isDisplayOnly = rewards.empty();
        dayCount =
            isDisplayOnly ? GRPlayerData::Current().DailyRewardNotificationProgress : info.Get<int>("DailyRewardDay");
        PopulatePanel();
        co_await UIScreen::PushRoutine(info);
    }

    void PostTween() override {
        UIScreen::PostTween();
        if (!isDisplayOnly) RewardChests[GetToday()]->ChestOpenTween->Play();
    }

    // The chest has been paid, so there is no way past it.
    void Back() override { OnClickButton(); }

private:
    /// The place of today's chest. Whoever has had no reward yet stands before the first.
    int GetToday() const { return std::max(dayCount, 0) % daysAWeek; }

    void PopulatePanel() {
        const int today = GetToday();
        for (int day = 0; day < daysAWeek; ++day) {
            const bool isOpened = day < today || (day == today && isDisplayOnly);
            RewardChests[day]->Populate(std::max(dayCount, 0) - today + day, day == today, isOpened);
        }
        MainButton->GetComponentInChildren<Plate>()->SetCaption(isDisplayOnly ? "!!BUTTON_OK" : "!!DAILY_LOGIN_CLAIM");
        nextReward->SetActive(isDisplayOnly);
        if (!isDisplayOnly) return;
        MainButtonRemainingTime->Start(std::chrono::ceil<std::chrono::days>(QZUtils::ServerTimeUtc()));
    }

    void OnClickButton() {
        if (IsClosing() || isOpening) return;
        if (isDisplayOnly) return CloseScreen();
        isOpening = true;
        GRPlayerData::Current().DailyRewardNotificationProgress = dayCount;
        PlayerInfoScript::SaveGR();
        StartRoutine(OpenChest());
    }

    Routine OpenChest() {
        co_await PlayersAnswer([this](Completion closed) {
            UIManager::Instance()->QueuePush("frontEnd_starchest_details",
                                             ScreenInfo()
                                                 .Add("GachaEventID", "GACHAEVENT_DAILYREWARD")
                                                 .Add("DailyReward", rewards)
                                                 .Add("DailyRewardDay", dayCount)
                                                 .Add("AutoOpenChest", true)
                                                 .AddPopRoutineCallback(closed),
                                             true);
        });
        CloseScreen();
    }

    std::vector<Ref<RewardChest>> RewardChests;
    Ref<SceneObject> MainButton, nextReward;
    Ref<Countdown> MainButtonRemainingTime;

    /// As "id:amount".
    std::vector<std::string> rewards;
    int dayCount = 0;
    bool isDisplayOnly = false;
    bool isOpening = false;
};

ScreenInfo MakeDailyRewardSample() {
    MakeSamplePlayer();
    return ScreenInfo().Add("DailyRewardDay", 10).Add("DailyReward", std::vector<std::string>{"HardCurrency:30"});
}

}  // namespace

COMPONENT(RewardChest);
SCREEN("frontEnd_daily_reward", DailyRewardController, MakeDailyRewardSample);
