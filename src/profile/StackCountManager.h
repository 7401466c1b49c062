#pragma once

#include <array>

#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "profile/StackCountType.h"

/// Keeps the numbers in the badges of the menus. It computes most from the game's state and lets features push
/// others in. A badge that the player has seen comes back only when the count behind it changes.
class StackCountManager : public Singleton<StackCountManager> {
public:
    /// A badge shows its visible count. Behind it stands a count that is saved (the chats) or one that is not.
    enum class CountStackType { Visible, Persistent, Session };
    enum class DeltaType { Set, Increment, Decrement };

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

    /// The badge of a store tab, by the tab's name; that of all offers for a tab without its own.
    static StackCountType GetStackCountType(std::string_view storeTab);

private:
    struct StackCountData {
        int visibleStackCount = 0;
        int persistentStackCount = 0;
        int sessionStackCount = 0;
        Event<int> OnStackCountChangedEvent;

        int& GetCount(CountStackType kind);
    };

    StackCountData& GetData(StackCountType type) { return badges.at(static_cast<size_t>(type)); }

    std::array<StackCountData, stackCountTypeCount> badges;
};
