#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "engine/routines/Waits.h"
#include "engine/scene/RectTransform.h"
#include "engine/sound/AudioClip.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "modes/lineup/tiles/CardEmblem.h"
#include "profile/rules/CountdownTexts.h"
#include "resources/audio/QelSoundPlayer.h"
#include "social/feud/FactionFeudManager.h"
#include "ui/framework/tweens/Ramp.h"

namespace {

/// Tells on the faction's page how its feud stands. A tap opens the feud, and one on the arrow slides the tray away, so
/// that only its edge with the timer is left: {"use": "feud/tray"}.
class AllianceFactionFeudTrayScript : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, trayRoot, slider, arrowOut, arrowIn, timerRoot, expandSound, collapseSound, emblem, messageText,
               timerInfoText, timerText);
        ACTIONS(f, OnClickTray, OnClickArrow);
    }

    void OnEnable() override {
        trayRoot->SetActive(false);
        const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
        if (!feuds) return;
        feuds->changed.Connect(this, &AllianceFactionFeudTrayScript::Show);
        StartRoutine(ShowEachSecond());
    }

private:
    struct News {
        const char* message;
        /// What `value` is; empty for none.
        const char* valueName = "";
        std::string value = {};
    };

    Routine ShowEachSecond() {
        while (true) {
            Show();
            co_await RealSeconds(1);
        }
    }

    void Show() {
        const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
        const std::shared_ptr<const FactionFeudData> feud = feuds->GetFeud();
        const bool appears = feud && !trayRoot->IsActiveSelf();
        trayRoot->SetActive(feud != nullptr);
        if (!feud) return;
        const News news = GetNews(*feuds);
        const bool isBrawl = feuds->GetState() == FactionFeudManager::State::Brawling;
        const std::string subject = isBrawl ? feuds->GetOpponentTeam()->factionName : QelLocalization::Get(feud->Name);
        messageText->SetText(FillText(news.message, {subject}));
        timerInfoText->SetText(QelLocalization::Get(news.valueName));
        timerText->SetText(news.value);
        timerRoot->SetActive(!news.value.empty());
        emblem->Show(feud->battleHubOTAArt, feud->primaryColor1, feud->primaryColor2, feud->secondaryColor1,
                     feud->secondaryColor2);
        if (appears) {
            isExpanded = false;
            OnClickArrow();
        } else if (!sliding.IsActive()) {
            slider->SetAnchoredPosition({GetRestingPlace(), 0});
        }
    }

    static News GetNews(const FactionFeudManager& feuds) {
        using enum FactionFeudManager::State;
        const auto write = CountdownTexts::BuildSeasonDaysString;
        const auto secondsTo = [](DateTime time) {
            return static_cast<int>(QZUtils::EpochTime(time) - QZUtils::EpochTime());
        };
        const FactionFeudData& feud = *feuds.GetFeud();
        switch (feuds.GetState()) {
        case Upcoming:
            if (secondsTo(feud.priorTime) > 0) return {"!!FF_TRAY_COMING_SOON"};
            return {"!!FF_TRAY_STARTING_SOON", "!!STARTS_IN", write(secondsTo(feud.startTime))};
        case Active:
            return {feuds.IsFoughtOut() ? "!!FF_TRAY_FOUGHT_OUT" : "!!FF_TRAY_LIVE", "!!ENDS",
                    write(secondsTo(feud.endTime))};
        case Searching: return {"!!FF_TRAY_SEARCHING", "!!ELAPSED", write(feuds.GetSearchSeconds())};
        case Brawling: return {"!!FF_TRAY_IN_PROGRESS", "!!FF_ATTACK_TIMER", write(feuds.GetBrawlSecondsLeft())};
        case Inactive: break;
        }
        const int rank = feuds.GetMyFactionRank();
        return {"!!FF_TRAY_OVER", "!!FF_PLACE", rank > 0 ? FillText("{0}", {rank}) : "--"};
    }

    float GetRestingPlace() const {
        constexpr float wayOffTheScreen = 626;
        constexpr float widthOfArrow = 66, widthOfTimer = 134;
        if (isExpanded) return 0;
        return wayOffTheScreen - widthOfArrow - (timerRoot->IsActiveSelf() ? widthOfTimer : 0);
    }

    void OnClickArrow() {
        const float start = GetRestingPlace();
        isExpanded = !isExpanded;
        arrowIn->SetActive(isExpanded);
        arrowOut->SetActive(!isExpanded);
        if (const auto sounds = QelSoundPlayer::Instance())
            sounds->PlayOneShot(isExpanded ? expandSound : collapseSound);
        sliding.Stop();
        sliding = StartRoutine(Slide(start));
    }

    Routine Slide(float start) {
        constexpr float seconds = 0.25f;
        const Callback<float> move(this, [this](float x) { slider->SetAnchoredPosition({x, 0}); });
        co_await Ramp(start, GetRestingPlace(), seconds, move);
    }

    void OnClickTray() { FactionFeudManager::Instance()->OpenHub(); }

    Ref<SceneObject> trayRoot, timerRoot;
    Ref<RectTransform> slider;
    /// What the arrow shows while the tray is out, and while it is away.
    Ref<SceneObject> arrowIn, arrowOut;
    AudioClip expandSound, collapseSound;
    Ref<CardEmblem> emblem;
    Ref<Label> messageText, timerInfoText, timerText;

    bool isExpanded = false;
    RoutineHandle sliding;
};

COMPONENT(AllianceFactionFeudTrayScript);

}  // namespace
