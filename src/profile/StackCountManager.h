#pragma once

#include <map>

#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "profile/StackCountType.h"

/// Keeps the numbers in the badges of the menus. Features register where each comes from, or push it in. A badge that
/// the player has seen comes back only when the count behind it rises.
class StackCountManager : public Singleton<StackCountManager> {
public:
    /// A badge shows its visible count. Behind it stands a count that is saved (the chats) or one that is not.
    enum class CountStackType { Visible, Persistent, Session };
    enum class DeltaType { Set, Increment, Decrement };

    static StackCountType RegisterCount(std::string_view name, int (*count)());
    static StackCountType RegisterSaved(std::string_view name);

    /// Computes the count again and returns the visible one.
    int Get(StackCountType type);
    void UpdateStackBubble(StackCountType type);
    /// Returns the visible count, which a decrement never lowers.
    int UpdateCountData(StackCountType type, DeltaType deltaType, CountStackType countStackType, int delta);
    void MarkAsSeenThisSession(StackCountType type);

    /// The listener hears the visible count now and after every update, for as long as its owner lives.
    void SubscribeToChanged(StackCountType type, Callback<int> listener);
    void UnsubscribeFromChanged(StackCountType type, const Callback<int>& listener);
    void DispatchChangedEvent(StackCountType type);

private:
    struct StackCountData {
        int visibleStackCount = 0;
        int persistentStackCount = 0;
        int sessionStackCount = 0;
        Event<int> OnStackCountChangedEvent;

        int& GetCount(CountStackType kind);
    };

    std::map<StackCountType, StackCountData> badges;
};

/// `int function()` computes the count behind this badge. Below, its bare name is its `StackCountType`, also if no
/// other source knows it.
#define BADGE(name, function) \
    [[maybe_unused]] static const StackCountType name = StackCountManager::RegisterCount(#name, function)

/// What is pushed into this badge is saved, and comes back with the next start. Its name serves as with `BADGE`.
#define SAVED_BADGE(name) [[maybe_unused]] static const StackCountType name = StackCountManager::RegisterSaved(#name)
