#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "engine/routines/Waits.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "modes/lineup/tiles/CardEmblem.h"
#include "profile/rules/CountdownTexts.h"
#include "social/feud/FactionFeudManager.h"

namespace {

/// Tells on the faction's page how its feud stands. A tap opens the feud: {"use": "feud/tray"}.
class AllianceFactionFeudTrayScript : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, trayRoot, emblem, messageText, timerInfoText, timerText);
        ACTIONS(f, OnClickTray);
    }

    void OnEnable() override {
        const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
        if (!feuds) return trayRoot->SetActive(false);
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
        trayRoot->SetActive(feud != nullptr);
        if (!feud) return;
        const News news = GetNews(*feuds);
        const bool isBrawl = feuds->GetState() == FactionFeudManager::State::Brawling;
        const std::string subject = isBrawl ? feuds->GetOpponentTeam()->factionName : QelLocalization::Get(feud->Name);
        messageText->SetText(FillText(news.message, {subject}));
        timerInfoText->SetText(QelLocalization::Get(news.valueName));
        timerText->SetText(news.value);
        emblem->Show(feud->battleHubOTAArt, feud->primaryColor1, feud->primaryColor2, feud->secondaryColor1,
                     feud->secondaryColor2);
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

    void OnClickTray() { FactionFeudManager::Instance()->OpenHub(); }

    Ref<SceneObject> trayRoot;
    Ref<CardEmblem> emblem;
    Ref<Label> messageText, timerInfoText, timerText;
};

COMPONENT(AllianceFactionFeudTrayScript);

}  // namespace
