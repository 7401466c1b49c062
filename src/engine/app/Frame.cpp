/*
 * Runs the stages of one frame in a fixed order. The clock moves first, so that all later stages
 * see the new time, and work left by other threads comes in before input and the frame hooks.
 * Layout follows the animations and late hooks, whose changes it has to take in, and precedes
 * drawing. The scheduler resumes twice, the second time after the picture.
 */
#include "engine/app/Frame.h"

#include "engine/animation/AnimationDriver.h"
#include "engine/app/MainThread.h"
#include "engine/base/Guard.h"
#include "engine/input/InputModule.h"
#include "engine/layout/Layout.h"
#include "engine/routines/FrameBudget.h"
#include "engine/scene/Lifecycle.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/World.h"
#include "engine/sound/AudioMixer.h"
#include "engine/text/ShownKeys.h"

void RunFrame(double realSeconds, const std::function<void()>& draw) {
    Lifecycle& lifecycle = Lifecycle::Get();
    Scheduler& scheduler = World::GetScheduler();

    FrameBudget::BeginFrame();
    World::GetClock().Advance(realSeconds);
    AudioMixer::Get().Advance(static_cast<float>(realSeconds));
    Scenes::LoadRequested();
    Completion::DeliverDropped();
    MainThread::RunPosted();

    Guarded(nullptr, "Input", [] { GetInputModule().Process(); });

    lifecycle.RunFirstFrameHooks();
    World::RunPhysicsSteps();
    lifecycle.RunFrameHooks();
    scheduler.Resume();

    AnimationDriver::RunAll();

    lifecycle.RunLateFrameHooks();

    Layout::Update();
    WorldService<ShownKeys>().Report();

    lifecycle.RemoveDestroyed();
    if (draw) draw();
    scheduler.Resume(Scheduler::Moment::EndOfFrame);
}
