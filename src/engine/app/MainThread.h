#pragma once

#include <functional>

#include "engine/base/Ref.h"
#include "engine/routines/Routine.h"

class Component;

/// The way back from other threads, which never touch the game: what they post here runs at the next frame,
/// in the order of posting. An action that throws is logged and stops no other.
class MainThread {
public:
    static void Call(std::function<void()> action);
    /// The routine runs on `owner` if that is alive and active, else on the world.
    static void CallRoutine(Ref<Component> owner, std::function<Routine()> createRoutine);
    /// Returns when the action has run. On the main thread that is at once.
    static void CallAndBlock(const std::function<void()>& action);

    /// The frame's step. What is posted meanwhile waits for the next one.
    static void RunPosted();
};
