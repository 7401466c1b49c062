#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "resources/bundles/ODLMiscData.h"
#include "resources/loading/ShowPicture.h"
#include "social/feud/FeudModal.h"
#include "social/feud/SampleFeud.h"
#include "social/feud/tables/FactionFeudLeaderboardData.h"
#include "social/feud/tables/FactionFeudScoring.h"
#include "social/feud/tables/FactionFeudTrophyData.h"
#include "social/feud/tiles/WarScoreMetricTileScript.h"
#include "store/tables/StoreData.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/parts/Countdown.h"

namespace {

/// The price of a pass in diamonds.
int GetTokenPrice() {
    const StoreData* row = StoreDataManager::Instance().GetData("HC_to_FightCardGenericTicket", AllowNull);
    return row ? row->CurrencyCountFrom : 0;
}

/// The rules of the running feud: how a brawl goes, what scores, and the trophy for which all this is done. With
/// "modalMode" it says or asks something else in their place: `OpenFeudModal`.
class FactionFeudModalsScript : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, FeudRulesRoot, trophyImage, scoringLines, metricTemplate, bodyText, timerText, confirmText);
        ACTIONS(f, OnClickConfirm);
    }

    Routine PushRoutine(ScreenInfo info) override {
        const auto mode = info.TryGet<FeudModal>("modalMode");
        facts = info.TryGet<FeudModalFacts>("facts");
        FeudRulesRoot->SetActive(mode == FeudModal::Rules);
        const Layout layout = GetLayout(mode);
        SetTitle(layout.title);
        bodyText->GetObject().SetActive(!layout.body.empty());
        bodyText->SetText(layout.body);
        confirmText->SetTemplateText(layout.button);
        timerText->GetObject().SetActive(mode == FeudModal::NewFeudConfirm);
        if (mode == FeudModal::Rules) ShowRules();
        if (mode == FeudModal::NewFeudConfirm) ShowTimer();
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    struct Layout {
        std::string title;
        std::string body;
        std::string button = "!!BUTTON_OK";
    };

    Layout GetLayout(FeudModal mode) const {
        using enum FeudModal;
        switch (mode) {
        case QuitConfirm: return {"!!FF_MODAL_QUIT", Get("!!FF_MODAL_QUIT_DESC"), "!!FF_MODAL_QUIT_YES"};
        case JoinConfirm:
            return {"!!FF_MODAL_BEGIN_SEARCH", FillText("!!FF_MODAL_BEGIN_SEARCH_DESC", {facts.numMembers}),
                    "!!FF_JOIN"};
        case BuyConfirm:
            return {"!!FF_MODAL_NOT_ENOUGH_TOKENS",
                    FillText("!!FF_MODAL_NOT_ENOUGH_TOKENS_DESC", {facts.tokenCost, facts.tokenCost * GetTokenPrice()}),
                    "!!BUTTON_BUY"};
        case NewFeudConfirm: return {"!!FF_MODAL_NEW_FEUD", Get("!!FF_MODAL_NEW_FEUD_DESC")};
        case ReadyConfirm: return {"!!FF_MODAL_READY", Get("!!FF_MODAL_READY_DESC")};
        case MoreMembersConfirm:
            return {"!!FF_MODAL_BRING_MORE",
                    FillText("!!FF_MODAL_BRING_MORE_DESC", {facts.numMembersMax, facts.numMembers})};
        case NoOpponentConfirm: return {"!!FF_MODAL_NO_OPPONENT", Get("!!FF_MODAL_NO_OPPONENT_DESC")};
        case MatchSummary: return {facts.isMatchVictory ? "!!ENDMATCH_VICTORY" : "!!ENDMATCH_DEFEATED", ""};
        case Rules: break;
        }
        return {"!!FF_MODAL_RULES", ""};
    }
    static std::string Get(const char* key) { return QelLocalization::Get(key); }

    void ShowRules() {
        const std::shared_ptr<const FactionFeudData> feud = FactionFeudManager::Instance()->GetFeud();
        ShowPicture(FindBestTrophyArt(feud.get()), trophyImage);
        for (const FactionFeudScoringData* rule :
             FactionFeudScoringDataManager::Instance().getDataForScoringId(feud ? feud->scoringID : ""))
            metricTemplate.Instantiate(scoringLines)
                ->Populate(FillText(rule->ParameterDescription, {{"value", rule->InValue}}), rule->OutValue);
    }

    void ShowTimer() {
        const std::shared_ptr<const FactionFeudData> feud = FactionFeudManager::Instance()->GetFeud();
        if (!feud) return;
        const bool isAhead = feud->startTime > QZUtils::ServerTimeUtc();
        timerText->pattern = isAhead ? "!!CAMPAIGN_EVENT_OPENS" : "!!CAMPAIGN_EVENT_ENDS";
        const Callback<> next(this, &FactionFeudModalsScript::ShowTimer);
        timerText->Start(isAhead ? feud->startTime : feud->endTime, isAhead ? next : Callback<>());
    }

    void OnClickConfirm() {
        CloseScreen();
        if (facts.confirmCall) facts.confirmCall();
    }

    static std::string FindBestTrophyArt(const FactionFeudData* feud) {
        const FactionFeudLeaderboardData* prizes = feud ? feud->leaderboard : nullptr;
        const FactionFeudTrophyData* trophy =
            prizes && !prizes->tiers.empty()
                ? FactionFeudTrophyDataManager::Instance().GetData(prizes->tiers.front().trophyReward, AllowNull)
                : nullptr;
        return trophy && !trophy->trophyArt.empty()
                   ? trophy->trophyArt
                   : ODLMiscDataManager::Instance().GetODLPath("GenericFactionFeudTrophy");
    }

    Ref<SceneObject> FeudRulesRoot, scoringLines;
    TemplateRef<WarScoreMetricTileScript> metricTemplate;
    Ref<Image> trophyImage;
    Ref<Label> bodyText, confirmText;
    Ref<Countdown> timerText;

    FeudModalFacts facts;
};

ScreenInfo MakeFeudRulesSample() {
    MakeSampleFeud(FactionFeudManager::State::Active);
    return {};
}

}  // namespace

SCREEN("frontEnd_factionfeud_modals", FactionFeudModalsScript, MakeFeudRulesSample);

void OpenFeudModal(FeudModal mode, FeudModalFacts facts) {
    UIManager::Instance()->QueuePush("frontEnd_factionfeud_modals",
                                     ScreenInfo().Add("modalMode", mode).Add("facts", std::move(facts)));
}
