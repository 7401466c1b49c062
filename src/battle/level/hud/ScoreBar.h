#pragma once

#include <optional>

#include "battle/board/view/pieces/Gesture.h"
#include "engine/canvas/Sprite.h"
#include "engine/scene/Component.h"
#include "engine/sound/AudioClip.h"

class Image;
class Label;

/// Counts a score up, and fills a bar on which three stars light up as it passes them. The stars stand evenly,
/// whatever their scores.
class ScoreBar : public Component {
public:
    using StarScores = std::array<int, 3>;

    void Describe(Fields& f) override;
    void OnFrame() override;

    /// Goes back to no points. Without thresholds only the number shows. A tournament has trophies for stars.
    void Begin(std::optional<StarScores> thresholds, bool isTournament);
    void SetScore(int value) { score = value; }

private:
    float GetFill() const;
    void ShowStar(size_t index, bool isEarned);
    void Refresh();

    Ref<Image> bar;
    Ref<Label> scoreLabel;
    std::array<Ref<Image>, 3> stars;
    SpritePtr earnedStar;
    SpritePtr trophy;
    AudioClip starSound;

    bool showsTrophies = false;
    StarScores starScores{};
    int score = 0;
    int shownScore = 0;
    size_t litStars = 0;
    std::array<Gesture, 3> starGestures;
};
