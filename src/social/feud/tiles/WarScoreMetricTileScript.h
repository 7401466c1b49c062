#pragma once

#include "engine/scene/Component.h"

class Label;

/// One line of what scores: `{"use": "feud/metric"}`.
class WarScoreMetricTileScript : public Component {
public:
    void Describe(Fields& f) override;
    void Populate(const std::string& metric, int score);

private:
    Ref<Label> scoringMetric, val_scoringMetricScore;
};
