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
        std::vector<const FactionFeudScoringData*> rules =
            FactionFeudScoringDataManager::Instance().getDataForScoringId(feud ? feud->scoringID : "");
        // The table may list them in any order, but a rule for more stars must follow the one for fewer.
        std::ranges::stable_sort(rules, {}, &FactionFeudScoringData::InValue);
        for (const FactionFeudScoringData* rule : rules) {
            const int value = rule->InValue;
            if (rule->Parameter == FactionFeudScoringData::damage) {
                ScoreDesc1Text->SetText(FillText("!!FF_BRAWL_INFO_SCORE_HEADER1", {value}));
                ShowPoints(*rule, 0);
            } else if (rule->Parameter == FactionFeudScoringData::gemMatch) {
                if (value == 4 || value == 5) ShowPoints(*rule, value + 2);
            } else if (rule->Parameter == FactionFeudScoringData::defeat) {
                // Whoever has more stars than the rules name counts like the best whom they name.
                for (int stars = std::max(value, 1); stars <= mostStars; ++stars) ShowPoints(*rule, stars);
            }
        }
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    static constexpr int mostStars = 5;

    void ShowPoints(const FactionFeudScoringData& rule, int line) {
        ScoreAmtText[line]->SetText(FillText("+ {0}", {rule.OutValue}));
    }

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
