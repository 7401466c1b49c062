#include "core/text/FillText.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "resources/bundles/ODLMiscData.h"
#include "resources/loading/ShowPicture.h"
#include "social/feud/SampleFeud.h"
#include "social/feud/tables/FactionFeudLeaderboardData.h"
#include "social/feud/tables/FactionFeudScoring.h"
#include "social/feud/tables/FactionFeudTrophyData.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// The rules of the running feud: how a brawl goes, what scores, and the trophy for which all this is done.
class FactionFeudModalsScript : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, trophyImage, scoringText);
    }

    Routine PushRoutine(ScreenInfo info) override {
        const std::shared_ptr<const FactionFeudData> feud = FactionFeudManager::Instance()->GetFeud();
        ShowPicture(FindBestTrophyArt(feud.get()), trophyImage);
        std::string lines;
        for (const FactionFeudScoringData* rule :
             FactionFeudScoringDataManager::Instance().getDataForScoringId(feud ? feud->scoringID : "")) {
            if (!lines.empty()) lines += "\n";
            lines += FillText(rule->ParameterDescription, {{"points", rule->OutValue}, {"value", rule->InValue}});
        }
        scoringText->SetText(lines);
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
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

    Ref<Image> trophyImage;
    Ref<Label> scoringText;
};

ScreenInfo MakeFeudRulesSample() {
    MakeSampleFeud(FactionFeudManager::State::Active);
    return {};
}

}  // namespace

SCREEN("frontEnd_factionfeud_modals", FactionFeudModalsScript, MakeFeudRulesSample);
