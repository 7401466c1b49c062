#include "battle/level/hud/ScoreBar.h"

#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "resources/audio/SoundEffect.h"

COMPONENT(ScoreBar);

namespace {

/// The count closes in on the score at this multiple of the remaining points per second.
constexpr float countingRate = 9;

}  // namespace

void ScoreBar::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, bar, scoreLabel, stars, earnedStar, trophy, starSound);
}

void ScoreBar::Begin(std::optional<StarScores> thresholds, bool isTournament) {
    starScores = thresholds.value_or(StarScores{});
    showsTrophies = isTournament;
    score = shownScore = 0;
    litStars = thresholds ? 0 : stars.size();
    bar->GetObject().SetActive(thresholds.has_value());
    for (size_t index = 0; index < stars.size(); ++index) {
        stars[index]->GetObject().SetActive(thresholds.has_value());
        ShowStar(index, false);
    }
    Refresh();
}

void ScoreBar::ShowStar(size_t index, bool isEarned) {
    const SpritePtr star = isEarned ? earnedStar : nullptr;
    stars[index]->SetOverrideSprite(showsTrophies ? trophy : star);
    stars[index]->SetEffect(showsTrophies && !isEarned ? PictureEffect::Grey : PictureEffect::None);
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
        ShowStar(litStars, true);
        starGestures[litStars] = Gesture::Start(Gesture::Kind::Appear, clock.GetTime());
        PlaySoundEffect(starSound);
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
