#include "social/feud/tiles/WarScoreMetricTileScript.h"

#include "core/text/FillText.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"

COMPONENT(WarScoreMetricTileScript);

void WarScoreMetricTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, scoringMetric, val_scoringMetricScore);
}

void WarScoreMetricTileScript::Populate(const std::string& metric, int score) {
    scoringMetric->SetText(FillText("!!NAMED_VALUE", {metric, ""}));
    val_scoringMetricScore->SetText(FillText("{0}", {score}));
}
