#include "battle/board/view/demo/DemoResultScreen.h"

#include "battle/board/view/pieces/Gesture.h"
#include "engine/canvas/Image.h"
#include "engine/effects/Effect.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Plate.h"
#include "resources/audio/QelMusicController.h"
#include "resources/audio/QelSoundPlayer.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/parts/CountUp.h"

namespace {

constexpr float starGap = 0.32f;
/// Stars ring a major chord.
constexpr std::array starPitches{1.f, 1.26f, 1.5f};

ScreenInfo MakeSample() {
    const DemoResultScreen::Result result{"Level 12 won!", "wrestlers/comet", 2, "!!BOARD_SCORE",
                                          48250,           "!!BOARD_NEXT"};
    return ScreenInfo().Add("Results", std::deque{result});
}

}  // namespace

SCREEN("board_result", DemoResultScreen, MakeSample);

void DemoResultScreen::Describe(Fields& f) {
    UIScreen::Describe(f);
    FIELDS(f, title, hero, stars, caption, number, next, cannons, starSound);
    ACTIONS(f, OnClickNext);
}

Routine DemoResultScreen::PushRoutine(ScreenInfo info) {
    results = info.TryGet<std::deque<Result>>("Results");
    if (!results.empty()) Show(results.front());
    co_await UIScreen::PushRoutine(info);
}

void DemoResultScreen::OnClickNext() {
    if (IsClosing()) return;
    if (results.size() > 1) {
        results.pop_front();
        return Show(results.front());
    }
    CloseScreen();
    GetInfoParam().TryGet<Callback<>>("GoOn")();
}

void DemoResultScreen::Show(const Result& result) {
    title->SetText(result.title);
    hero->SetSprite(Sprite::Load(result.picture));
    caption->SetTemplateText(result.caption);
    next->GetComponentInChildren<Plate>()->SetCaption(result.buttonCaption);
    for (const Ref<SceneObject> cannon : cannons)
        Effect::Spawn("confetti", cannon, cannon->GetTransform().GetPosition());
    if (const auto music = QelMusicController::Instance()) music->PlayVictoryMusic(true);
    StopAllRoutines();
    StartRoutine(Appear(hero->GetTransform()));
    StartRoutine(ShowStars(result.stars));
    number->Set(0);
    number->CountTo(result.number);
}

Routine DemoResultScreen::ShowStars(int count) {
    for (const Ref<Transform> star : stars) star->GetObject().SetActive(false);
    for (size_t i = 0; i < stars.size() && std::cmp_less(i, count); ++i) {
        co_await Seconds(starGap);
        StartRoutine(Appear(stars[i]));
        Effect::Spawn("power-born", stars[i]->GetObject().GetParent(), stars[i]->GetPosition());
        if (const auto player = QelSoundPlayer::Instance())
            player->PlayOneShotWithPitchControl(starSound, starPitches[i]);
    }
}

Routine DemoResultScreen::Appear(Ref<Transform> thing) {
    const Clock& clock = World::GetClock();
    const Gesture gesture = Gesture::Start(Gesture::Kind::Appear, clock.GetTime());
    thing->GetObject().SetActive(true);
    while (!gesture.IsOver(clock.GetTime())) {
        thing->SetLocalScale(Vec3(gesture.GetPose(clock.GetTime()).scale, 1));
        co_await NextFrame();
    }
    thing->SetLocalScale(Vec3(1));
}
