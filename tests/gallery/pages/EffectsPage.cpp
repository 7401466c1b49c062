/*
 * Keeps two standing effects moving each frame and spawns one-off effects on demand. A routine
 * started on the first frame walks through a list of effect names, and a press or Choose stops it
 * so that it can't replace the visitor's choice. All three ways end in Show, which spawns the
 * chosen effect twice in one colour, under the canvas object and under the world object. Show also
 * notes the time, from which OnFrame works out the swing of the punch ball.
 */
#include "engine/canvas/Canvas.h"
#include "engine/effects/Effect.h"
#include "engine/input/PointerEvent.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/templates/Theme.h"

namespace {

constexpr std::array parade{"splash", "hit", "coins", "pop", "confetti", "dust"};
constexpr float secondsPerShow = 1.2f;
constexpr Vec3 moonOrbit{230, -50, 190};
constexpr Vec2 cometSwing{230, 110};
constexpr float swayDegrees = 16;

/// Plays one effect after another, in 3-D and on the canvas at once, until the visitor takes over.
class EffectsPage : public Component, public IPressHandler {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, colors, punchBall, moon, comet, worldEffects, canvasEffects);
        ACTIONS(f, Choose);
    }

    void OnFirstFrame() override {
        moon->SetColor(Theme::GetColor("gold"));
        comet->SetColor(colors.front());
        parading = StartRoutine(Parade());
    }

    void OnFrame() override {
        const float time = World::GetClock().GetTime();
        const float turn = 3 * time;
        // The vectors multiply part by part: cosine on x and sine on z make an ellipse of 230 by
        // 190, and the sine on y runs one radian ahead, which tilts it.
        const Vec3 aroundBall = moonOrbit * Vec3(std::cos(turn), std::sin(turn + 1), std::sin(turn));
        moon->GetTransform().SetPosition(worldEffects->GetTransform().GetPosition() + aroundBall);
        // The y part swings twice as fast as the x part, so the path is a lying figure of eight.
        comet->GetTransform().SetLocalPosition({cometSwing * Vec2(std::sin(2 * time), std::sin(4 * time)), 0});

        const float sinceShow = time - lastShowTime;
        // The swing starts at zero and dies away: after 1.2 seconds, when the parade shows the
        // next effect, exp(-3.6) leaves less than half a degree of the 16.
        punchBall->SetLocalEulerAngles({0, 0, swayDegrees * std::sin(14 * sinceShow) * std::exp(-3 * sinceShow)});
    }

    void OnPointerDown(PointerEvent& event) override {
        parading.Stop();
        // A press leaves `chosen` alone, so it repeats the latest effect at the pressed point.
        Show(Canvas::Of(GetObject())->ScreenToWorld(event.position));
    }

    void Choose(std::string name) {
        parading.Stop();
        chosen = std::move(name);
        Show(canvasEffects->GetTransform().GetPosition());
    }

private:
    Routine Parade() {
        for (size_t i = 0;; ++i) {
            chosen = parade[i % parade.size()];
            Show(canvasEffects->GetTransform().GetPosition());
            co_await Seconds(secondsPerShow);
        }
    }

    void Show(Vec3 onCanvas) {
        // The colours go round in turn. The list must not be empty, here and for `front()` in
        // OnFirstFrame.
        const Color color = colors[showCount++ % colors.size()];
        Effect::Spawn(chosen, canvasEffects, onCanvas)->SetColor(color);
        Effect::Spawn(chosen, worldEffects, worldEffects->GetTransform().GetPosition())->SetColor(color);
        lastShowTime = World::GetClock().GetTime();
    }

    std::vector<Color> colors;
    Ref<Transform> punchBall;
    Ref<Effect> moon;
    Ref<Effect> comet;
    Ref<SceneObject> worldEffects;
    Ref<SceneObject> canvasEffects;

    RoutineHandle parading;
    std::string chosen;
    size_t showCount = 0;
    float lastShowTime = 0;
};

}  // namespace

COMPONENT(EffectsPage);
