#pragma once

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

    /// Back to no points.
    void Begin(StarScores newStarScores);
    void SetScore(int value) { score = value; }

private:
    float GetFill() const;
    void Refresh();

    Ref<Image> bar;
    Ref<Label> scoreLabel;
    std::array<Ref<Image>, 3> stars;
    SpritePtr earnedStar;
    AudioClip starSound;

    StarScores starScores{};
    int score = 0;
    int shownScore = 0;
    size_t litStars = 0;
    std::array<Gesture, 3> starGestures;
};
