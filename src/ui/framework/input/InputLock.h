#pragma once

#include <vector>

#include "engine/base/Ref.h"

class SceneObject;

/// Whether the player's touches are taken at all. Every long operation holds the counted lock; the tutorial also
/// locks single buttons, to leave only its target usable. Widgets never ask: `QelTouchInputModule` does.
class InputLock {
public:
    /// Input is locked while any of these lives.
    class [[nodiscard]] Hold {
    public:
        Hold();
        Hold(const Hold&) = delete;
        Hold& operator=(const Hold&) = delete;
        ~Hold();

    private:
        unsigned epoch;
    };

    /// While one lives, pointers pass the lock: for a modal popup that alone takes input.
    class [[nodiscard]] Bypass {
    public:
        Bypass() { ++bypassCount; }
        Bypass(const Bypass&) = delete;
        Bypass& operator=(const Bypass&) = delete;
        ~Bypass() { --bypassCount; }
    };

    static bool IsLocked() { return lockCount > 0; }
    static bool IsBypassed() { return bypassCount > 0; }
    static int GetLockInputCount() { return lockCount; }
    /// Makes all present holds void and tells how many there were.
    static int ForceUnlock();

    /// Locks every widget and collider of the scene but those on the given objects. It searches the whole scene.
    static void LockButtonInput(const std::vector<Ref<SceneObject>>& exceptions);
    static void UnlockButtonInput(const std::vector<Ref<SceneObject>>& objects);
    static void StopButtonLock();

private:
    static inline int lockCount = 0;
    static inline int bypassCount = 0;
    static inline unsigned currentEpoch = 0;
};
