#include "core/text/QelLocalization.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "frontend/navigation/BottomMenuController.h"
#include "modes/lineup/tiles/CardEmblem.h"
#include "social/factions/AllianceManager.h"
#include "social/feud/FactionFeudManager.h"
#include "ui/parts/Countdown.h"

namespace {

/// The feud among the limited-time events: {"use": "feud/war-games-tile"}. It takes no room while there is none.
class WarGamesTileScript : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, tileRoot, emblem, titleText, timerText);
        ACTIONS(f, OnClickTile);
    }

    void OnEnable() override {
        const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
        if (feuds) feuds->changed.Connect(this, &WarGamesTileScript::Show);
        Show();
    }

private:
    void Show() {
        const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
        const std::shared_ptr<const FactionFeudData> feud = feuds ? feuds->GetFeud() : nullptr;
        tileRoot->SetActive(feud != nullptr);
        if (!feud) return;
        emblem->Show(feud->battleHubOTAArt, feud->primaryColor1, feud->primaryColor2, feud->secondaryColor1,
                     feud->secondaryColor2);
        titleText->SetText(QelLocalization::Get(feud->Name));
        timerText->pattern = feud->IsBeforeStart() ? "!!CAMPAIGN_EVENT_OPENS" : "!!CAMPAIGN_EVENT_ENDS";
        timerText->Start(feud->IsBeforeStart() ? feud->startTime : feud->endTime);
    }

    /// Whoever has no faction has to find one first, if he may.
    void OnClickTile() {
        if (BottomMenuController::IsMenuUnlocked(MenuType::Alliance) &&
            AllianceManager::Instance()->GetPlayerAlliance()) {
            FactionFeudManager::Instance()->OpenHub();
        } else {
            BottomMenuController::Instance()->OnClickAllianceMenu();
        }
    }

    Ref<SceneObject> tileRoot;
    Ref<CardEmblem> emblem;
    Ref<Label> titleText;
    Ref<Countdown> timerText;
};

COMPONENT(WarGamesTileScript);

}  // namespace
