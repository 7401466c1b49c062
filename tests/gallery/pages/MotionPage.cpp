/*
 * Demonstrates three kinds of motion: an object that follows a spring, a marker that rides along a
 * drawn curve, and an entrance built from commands. Spring rider and curve plot are small
 * components that update themselves each frame. The page kicks all riders below it and owns the
 * entrance, which it builds anew for each play. The entrance runs as a chain: clear the stage, let
 * both wrestlers leap in, count down, ring the bell, shake the arena.
 */
#include "core/commands/GroupCommands.h"
#include "core/commands/StepCommands.h"
#include "core/motion/Numerics.h"
#include "core/motion/QelSpring.h"
#include "core/motion/Shake.h"
#include "core/scene/SceneUtils.h"
#include "engine/animation/Curve.h"
#include "engine/effects/Effect.h"
#include "engine/effects/Line.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"

/// Hangs its object on the spring beside it, and kicks that when asked.
class SpringRider : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, spring);
        ACTIONS(f, Kick);
    }
    void OnCreate() override { Kick(); }
    void OnFrame() override { EngineUtils::SetLocalPositionY(GetTransform(), spring->GetPosition()); }

    void Kick() {
        // A push of reach times the root of the spring constant gives an undamped spring of unit
        // mass a swing of about `reach`, whatever its stiffness. A constant of 100, for example,
        // asks for a push of 460. The Reset before it keeps quick kicks from adding up.
        constexpr float reach = 46;
        spring->Reset();
        spring->AddForce(reach * std::sqrt(spring->springConstant));
    }

private:
    Ref<QelSpring> spring;
};
COMPONENT(SpringRider);

/// Draws a curve into its rectangle and lets a marker ride along it. Without a curve of its own it shows the bell.
class CurvePlot : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, curve, line, marker);
    }

    void OnCreate() override {
        // Must come before the sampling below, which would otherwise draw the empty curve.
        if (curve.IsEmpty()) curve = EngineUtils::CreateAnimationBellCurve(1);
        constexpr int steps = 48;
        std::vector<Vec2> points;
        // Both ends are included, which makes 49 points for 48 steps. The cast keeps the division
        // from being done in whole numbers, where each share but the last would be 0.
        for (int step = 0; step <= steps; ++step) points.push_back(GetPoint(static_cast<float>(step) / steps));
        line->SetPoints(points);
    }

    void OnFrame() override {
        constexpr float lapSeconds = 2;
        // Keeps the fraction of the laps done: at 5 seconds that is 0.5, the middle of the third
        // lap. At the end of a lap the marker jumps back to the start.
        const float time = glm::fract(static_cast<float>(World::GetClock().GetTime()) / lapSeconds);
        marker->SetLocalPosition(Vec3(GetPoint(time), 0));
    }

private:
    // Maps time and value from the range 0 to 1 onto the rectangle; a value above 1 lands outside
    // it. Line and marker both use this, so the marker stays on the drawn curve.
    Vec2 GetPoint(float time) const {
        const Rect& rect = GetRect().GetLocalRect();
        return rect.min + rect.size * Vec2(time, curve.Evaluate(time));
    }

    Curve curve;
    Ref<Line> line;
    Ref<Transform> marker;
};
COMPONENT(CurvePlot);

/// Springs, curves, and a wrestlers' entrance made of commands that can be played, skipped and stopped.
class MotionPage : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, arena, wrestlers, call, state);
        ACTIONS(f, OnClickKick, OnClickPlay, OnClickSkip, OnClickStop);
    }
    void OnFirstFrame() override { OnClickPlay(); }

private:
    static constexpr float offStage = 380;
    static constexpr float inCorner = 190;

    void OnClickKick() {
        for (const Ref<SpringRider>& rider : GetObject().GetComponentsInChildren<SpringRider>()) rider->Kick();
    }

    void OnClickPlay() {
        // Replaces the old entrance, which is destroyed even if it is still playing, so Play also
        // works as a restart.
        entrance = BuildEntrance();
        entrance->onComplete.Connect(this, [this](Command&) { state->SetText("Complete"); });
        // Written before Start, so that it can't cover the "Complete" of a chain that finishes at
        // once.
        state->SetText("Playing");
        entrance->Start(*this);
    }

    void OnClickSkip() {
        // OnFirstFrame has already built an entrance, so the pointer is set by the time a button
        // can be clicked. A finished or stopped one is left alone.
        if (entrance->IsInProgress()) entrance->SkipToEnd();
    }

    void OnClickStop() {
        // Without this check a finished entrance would change its text from "Complete" to
        // "Stopped".
        if (!entrance->IsInProgress()) return;
        entrance->Stop();
        state->SetText("Stopped");
    }

    std::unique_ptr<Command> BuildEntrance() {
        auto chain = std::make_unique<SerialCommand>();
        chain->Add<ActionCommand>([this] { ClearStage(); });

        auto& walks = chain->Add<ParallelCommand>();
        for (size_t side = 0; side < wrestlers.size(); ++side) {
            // The second wrestler sets off 0.4 seconds after the first, so their leaps overlap.
            const float delay = 0.4f * static_cast<float>(side);
            // The command gets the walk and also a function that puts the wrestler straight at the
            // end of it. Both must leave him at the same spot, share 1, or a skipped entrance
            // would end differently from a played one.
            walks.Add<RoutineCommand>(
                delay, [this, side] { return WalkIn(side); }, [this, side] { Place(side, 1); });
        }
        // Three counts of half a second each, so the bell rings 1.5 seconds after "3" appears.
        for (const char* count : {"3", "2", "1"}) {
            chain->Add<ActionCommand>([this, count] { call->SetText(count); });
            chain->Add<WaitCommand>(0.5f);
        }
        chain->Add<ActionCommand>([this] { RingBell(); });
        // The shake leaves nothing behind that would have to be set, so its second function is
        // empty.
        chain->Add<RoutineCommand>([this] { return ShakeArena(); }, [] {});
        return chain;
    }

    void ClearStage() {
        call->SetText("");
        for (size_t side = 0; side < wrestlers.size(); ++side) Place(side, 0);
    }

    Routine WalkIn(size_t side) {
        constexpr float sharePerSecond = 1.4f;
        // ClearStage has already placed him at 0, so the loop waits for a frame first. At 1.4 a
        // second the leap takes about 0.7 seconds, and its last step places him at exactly 1.
        for (float share = 0; share < 1;) {
            co_await NextFrame();
            share = EngineUtils::TickTowards(share, 1, sharePerSecond);
            Place(side, share);
        }
    }

    /// `share` is how much of the leap into the corner lies behind the wrestler.
    void Place(size_t side, float share) {
        // Side 0 comes from the left and the other from the right. For the right one the leap goes
        // from x 380 to 190, with the control point between them at x 285 and 70 high.
        const float sign = side == 0 ? -1 : 1;
        const Vec3 start(sign * offStage, 0, 0);
        const Vec3 end(sign * inCorner, 0, 0);
        const Vec3 above = (start + end) / 2.0f + Vec3(0, 70, 0);
        wrestlers[side]->SetLocalPosition(EngineUtils::QuadraticCurveLerp(start, above, end, share));
    }

    void RingBell() {
        call->SetText("Fight!");
        Effect::Spawn("shine", arena->GetObject(), call->GetTransform().GetPosition());
    }

    Routine ShakeArena() {
        return EngineUtils::ShakeRoutine(arena, EngineUtils::TransformProperty::LocalPosition, 18, 24, 30, true);
    }

    Ref<Transform> arena;
    // Place knows only two sides, so a third wrestler would land on top of the second.
    std::array<Ref<Transform>, 2> wrestlers;
    Ref<Label> call;
    Ref<Label> state;

    // A field and not a local, because the commands go on running after OnClickPlay has returned.
    std::unique_ptr<Command> entrance;
};
COMPONENT(MotionPage);
