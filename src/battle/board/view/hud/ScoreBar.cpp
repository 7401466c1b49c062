#include "battle/board/view/hud/ScoreBar.h"

#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "resources/audio/QelSoundPlayer.h"

COMPONENT(ScoreBar);

namespace {

/// The share of the points yet to be counted that a second would count.
constexpr float countingRate = 9;

}  // namespace

void ScoreBar::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, bar, scoreLabel, stars, earnedStar, starSound);
}

void ScoreBar::Begin(StarScores newStarScores) {
    starScores = newStarScores;
    score = shownScore = 0;
    litStars = 0;
    for (const Ref<Image> star : stars) star->SetOverrideSprite({});
    Refresh();
}

void ScoreBar::OnFrame() {
    const Clock& clock = World::GetClock();
    for (size_t i = 0; i < stars.size(); ++i) {
        stars[i]->GetTransform().SetLocalScale(Vec3(starGestures[i].GetPose(clock.GetTime()).scale, 1));
    }
    if (shownScore == score) return;
    const double share = std::min(countingRate * clock.GetFrameTime(), 1.f);
    shownScore += static_cast<int>(std::ceil((score - shownScore) * share));
    Refresh();

    for (; litStars < stars.size() && shownScore >= starScores[litStars]; ++litStars) {
        stars[litStars]->SetOverrideSprite(earnedStar);
        starGestures[litStars] = Gesture::Start(Gesture::Kind::Appear, clock.GetTime());
        if (const auto player = QelSoundPlayer::Instance()) player->PlayOneShot(starSound);
    }
}

void ScoreBar::Refresh() {
    scoreLabel->SetText(QelLocalization::GetFormattedNumber(shownScore));
    bar->SetFillAmount(GetFill());
}

float ScoreBar::GetFill() const {
    float filledParts = 0;
    int start = 0;
    for (const int end : starScores) {
        filledParts +=
            std::clamp(static_cast<float>(shownScore - start) / static_cast<float>(std::max(end - start, 1)), 0.f, 1.f);
        start = end;
    }
    return filledParts / static_cast<float>(starScores.size());
}
