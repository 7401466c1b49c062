#include "core/text/FillText.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "social/feud/SampleFeud.h"
#include "social/feud/tables/FactionFeudScoring.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// Says what scores in the brawl.
class FactionFeudBrawlHelpScript : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, ScoreDesc1Text, ScoreAmtText);
    }

    Routine PushRoutine(ScreenInfo info) override {
        const std::shared_ptr<const FactionFeudData> feud = FactionFeudManager::Instance()->GetFeud();
        for (const FactionFeudScoringData* rule :
             FactionFeudScoringDataManager::Instance().getDataForScoringId(feud ? feud->scoringID : "")) {
            const bool isForDamage = rule->Parameter == FactionFeudScoringData::damage;
            if (isForDamage) ScoreDesc1Text->SetText(FillText("!!FF_BRAWL_INFO_SCORE_HEADER1", {rule->InValue}));
            const bool isForGems = rule->Parameter == FactionFeudScoringData::gemMatch;
            const size_t line = isForDamage ? 0 : rule->InValue + 2 * isForGems;
            if (line < ScoreAmtText.size()) ScoreAmtText[line]->SetText(FillText("+ {0}", {rule->OutValue}));
        }
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    Ref<Label> ScoreDesc1Text;
    /// For damage, for wrestlers of one to five stars, and for matches of four and five pieces.
    std::vector<Ref<Label>> ScoreAmtText;
};

ScreenInfo MakeBrawlHelpSample() {
    MakeSampleFeud(FactionFeudManager::State::Brawling);
    return {};
}

}  // namespace

SCREEN("frontEnd_factionfeud_brawl_help", FactionFeudBrawlHelpScript, MakeBrawlHelpSample);
