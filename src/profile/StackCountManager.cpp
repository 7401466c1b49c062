#include "profile/StackCountManager.h"

#include "engine/scene/ComponentClass.h"
#include "profile/PlayerInfoScript.h"

COMPONENT(StackCountManager);

namespace {

/// Where the count behind a badge comes from, unless it is pushed in.
struct Source {
    int (*count)() = nullptr;
    bool isSaved = false;
};

Source& GetSource(StackCountType type) {
    static std::map<StackCountType, Source> sources;
    return sources[type];
}

int GetStoredCount(StackCountType type) {
    const auto& stored = GRPlayerData::Current().StoredBadgeCounts;
    const auto found = stored.find(GetEnumName(type));
    return found == stored.end() ? 0 : found->second;
}

void StoreCount(StackCountType type, int count) {
    if (GetStoredCount(type) == count) return;
    GRPlayerData::Current().StoredBadgeCounts[std::string(GetEnumName(type))] = count;
    PlayerInfoScript::SaveGR();
}

}  // namespace

StackCountType StackCountManager::RegisterCount(std::string_view name, int (*count)()) {
    const auto type = GetOrAddMember<StackCountType>(name);
    GetSource(type).count = count;
    return type;
}

StackCountType StackCountManager::RegisterSaved(std::string_view name) {
    const auto type = GetOrAddMember<StackCountType>(name);
    GetSource(type).isSaved = true;
    return type;
}

int StackCountManager::Get(StackCountType type) {
    UpdateStackBubble(type);
    return badges[type].visibleStackCount;
}

void StackCountManager::UpdateStackBubble(StackCountType type) {
    const Source& source = GetSource(type);
    if (source.isSaved) UpdateCountData(type, DeltaType::Set, CountStackType::Persistent, GetStoredCount(type));
    if (source.count) UpdateCountData(type, DeltaType::Set, CountStackType::Session, source.count());
}

int StackCountManager::UpdateCountData(StackCountType type, DeltaType deltaType, CountStackType countStackType,
                                       int delta) {
    StackCountData& badge = badges[type];
    const bool isPersistent = countStackType == CountStackType::Persistent;
    // A message that is counted before the badge was ever shown adds to the saved count; it must not replace it.
    if (isPersistent && deltaType != DeltaType::Set && badge.persistentStackCount != GetStoredCount(type)) {
        UpdateStackBubble(type);
    }

    int& count = badge.GetCount(countStackType);
    const bool isNews = deltaType == DeltaType::Increment || (deltaType == DeltaType::Set && count != delta);
    const bool isLess = countStackType == CountStackType::Session && deltaType == DeltaType::Set && delta < count;
    count = deltaType == DeltaType::Set ? delta : count + (deltaType == DeltaType::Increment ? delta : -delta);
    if (isLess) {
        badge.visibleStackCount = std::min(badge.visibleStackCount, delta);
    } else if (isNews && countStackType != CountStackType::Visible) {
        const bool addsUp = delta != 0 && (isPersistent || deltaType == DeltaType::Increment);
        badge.visibleStackCount = addsUp ? badge.visibleStackCount + delta : delta;
    }

    if (isPersistent) StoreCount(type, count);
    DispatchChangedEvent(type);
    return badge.visibleStackCount;
}

int& StackCountManager::StackCountData::GetCount(CountStackType kind) {
    if (kind == CountStackType::Visible) return visibleStackCount;
    return kind == CountStackType::Persistent ? persistentStackCount : sessionStackCount;
}

void StackCountManager::MarkAsSeenThisSession(StackCountType type) {
    UpdateCountData(type, DeltaType::Set, CountStackType::Visible, 0);
    UpdateCountData(type, DeltaType::Set, CountStackType::Persistent, 0);
}

void StackCountManager::SubscribeToChanged(StackCountType type, Callback<int> listener) {
    const int count = Get(type);
    badges[type].OnStackCountChangedEvent.Connect(listener);
    listener(count);
}

void StackCountManager::UnsubscribeFromChanged(StackCountType type, const Callback<int>& listener) {
    badges[type].OnStackCountChangedEvent.Disconnect(listener);
}

void StackCountManager::DispatchChangedEvent(StackCountType type) {
    StackCountData& badge = badges[type];
    badge.OnStackCountChangedEvent.Raise(badge.visibleStackCount);
}
