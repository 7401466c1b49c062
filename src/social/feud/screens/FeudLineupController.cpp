#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/text/TextFormat.h"
#include "core/time/ServerClock.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "modes/lineup/LineupHubScreen.h"
#include "modes/lineup/PreMatch.h"
#include "modes/lineup/tables/FightCardSlotTemplateData.h"
#include "modes/lineup/tiles/CardEmblem.h"
#include "resources/loading/ShowPicture.h"
#include "roster/SampleRoster.h"
#include "social/feud/FeudLineup.h"
#include "social/feud/FeudLineups.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/parts/Countdown.h"

namespace {

/// The three teams that a faction's member has entered for a feud. It takes "FeudLineup". The player edits only his
/// own, and only until the feud has them.
class FeudLineupController : public LineupHubScreen {
public:
    void Describe(Fields& f) override {
        LineupHubScreen::Describe(f);
        FIELDS(f, emblem, feudTitle, memberText, memberNote, warScoreText, multiplierText);
        FIELDS(f, headCountText, timerText, editGroup, saveButton);
        ACTIONS(f, OnClickSave);
    }

    Routine PushRoutine(ScreenInfo info) override {
        feud = info.Get<FeudLineup>("FeudLineup");
        screenTitle = feud.save ? "!!FF_YOUR_LINEUP" : feud.feudName;
        const LineupSlots places(feud.slots);
        if (IsOpen()) feud.wrestlers = ReplaceBooked(places, feud.wrestlers);
        Begin(places, feud.wrestlers);
        emblem->Show(feud.logo, feud.primaryColor1, feud.primaryColor2, feud.secondaryColor1, feud.secondaryColor2);
        ShowPicture(feud.edgePicture, OTAEdge);
        feudTitle->SetText(QelLocalization::Get(feud.feudName));
        memberText->SetText(FillText("!!FF_MEMBERNAME", {{"member", feud.memberName}}));
        memberNote->SetText(feud.memberNote);
        warScoreText->SetText(FillText("{0}", {feud.warScore}));
        editGroup->SetActive(IsOpen());
        ShowTimer();
        ShowLineup();
        co_await UIScreen::PushRoutine(info);
    }

    void PostPush() override {
        LineupHubScreen::PostPush();
        if (!IsOpen()) return;
        const bool isEarly = QZUtils::ServerTimeUtc() < feud.startTime;
        Neighbour<ITutorial>().StartTutorialBlock(isEarly ? "FactionFeud_Prep_Lineup" : "FactionFeud_Open_Lineup",
                                                  false);
    }

    MatchMode GetMatchMode() const override { return MatchMode::FF; }
    bool IsJoined() const override { return !feud.save; }

private:
    bool IsOpen() const override { return static_cast<bool>(feud.save); }

    void ShowTimer() {
        const bool hasStarted = feud.startTime <= QZUtils::ServerTimeUtc();
        timerText->pattern = hasStarted ? "!!CAMPAIGN_EVENT_ENDS" : "!!CAMPAIGN_EVENT_OPENS";
        const Callback<> next(this, &FeudLineupController::ShowTimer);
        timerText->Start(hasStarted ? feud.endTime : feud.startTime, hasStarted ? Callback<>() : next);
    }

    void ShowLineup() override {
        LineupHubScreen::ShowLineup();
        const std::vector<WrestlerPtr> members = GetMembers();
        const int missing = feud.MinSuperstarsRequired - static_cast<int>(members.size());
        const bool mustHeal = IsOpen() && PreMatch::CountPacksToHeal(members) > 0;
        headCountText->SetText(missing > 0
                                   ? FillText("!!FC_ADD_MORE_VORNS", {missing})
                                   : QelLocalization::Get(mustHeal ? "!!FF_INFOBOX_HURT" : "!!FC_REQUIREMENTS_MET"));
        saveButton->SetInteractable(missing < 1);
        const float multiplier = feud.getMultiplier ? feud.getMultiplier(GetCurrentTotalTalent()) : 1;
        multiplierText->SetText(EngineUtils::FormatMultiplier(multiplier));
    }

    void OnClickSave() {
        feud.save(lineup, Completion(this, [this](Outcome outcome) {
                      if (outcome != Outcome::Done) return;
                      changesMade = false;
                      CloseScreen();
                  }));
    }

    Ref<CardEmblem> emblem;
    Ref<Label> feudTitle, memberText, memberNote, warScoreText, multiplierText, headCountText;
    Ref<Countdown> timerText;
    Ref<SceneObject> editGroup;
    Ref<Button> saveButton;

    FeudLineup feud;
};

ScreenInfo MakeFeudLineupSample() {
    SampleRoster::Ensure();
    FeudLineup feud{.feudName = "!!LEAGUE_LAUNDRY",
                    .memberName = "Oma Avalanche",
                    .memberNote = FillText("!!FF_MEMBER_NOTE", {"Manager", 24, "5 min"}),
                    .warScore = 12450,
                    .logo = "UI/Misc/feud-trophy",
                    .edgePicture = "UI/FactionFeuds/pies-edge",
                    .primaryColor1 = {0.94f, 0.2f, 0.24f, 1},
                    .primaryColor2 = {0.64f, 0.07f, 0.18f, 1},
                    .secondaryColor1 = {1, 0.76f, 0.1f, 1},
                    .secondaryColor2 = {0.72f, 0.37f, 0, 1}};
    for (const char* id : {"Slots_Laundry_1", "Slots_Laundry_2", "Slots_Laundry_3"})
        feud.slots.push_back(FightCardSlotTemplateDataManager::Instance().GetData(id));
    feud.wrestlers.resize(LineupSlots(feud.slots).GetCount());
    feud.wrestlers[0] = SampleRoster::GetWrestler("SS_mothwing");
    feud.startTime = QZUtils::ServerTimeUtc() + std::chrono::hours(30);
    feud.endTime = feud.startTime + std::chrono::hours(48);
    feud.MinSuperstarsRequired = 5;
    feud.getMultiplier = [](int talent) { return talent > 1000 ? 1.5f : 1.0f; };
    feud.save = [](const std::vector<WrestlerPtr>&, Completion saved) { saved.Done(); };
    return ScreenInfo().Add("FeudLineup", feud);
}

}  // namespace

SCREEN("frontEnd_factionfeud_fightcard", FeudLineupController, MakeFeudLineupSample);
// What a feature gate shows in its place: see Prefabs/prefabs_ui.json.
SCREEN("frontEnd_factionfeud_fightcard_alt", FeudLineupController, MakeFeudLineupSample);
