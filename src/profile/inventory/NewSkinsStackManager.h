#pragma once

#include <map>

#include "core/Singleton.h"
#include "engine/base/Event.h"

enum class SkinStackType { Locked, New, None };

/// Remembers on the device which skins the player has obtained and not yet looked at: for their badges, and so that
/// each one's unlock presentation plays once.
class NewSkinsStackManager : public Singleton<NewSkinsStackManager> {
public:
    Event<int> newSkinCountChanged;

    void Add(const std::string& skinId);
    void Remove(const std::string& skinId);
    /// The skin stays new.
    void SetUnlockPresentationPlayed(std::string_view skinId);

    SkinStackType GetStackType(std::string_view skinId) const;
    int GetNewSkinCount() const;
    /// Those whose presentation is still to play, oldest first; of all groups when `groupId` is empty.
    std::vector<std::string> GetSkinIDsForUnlockPresentation(std::string_view groupId) const;
    /// It is raised when that skin becomes new and when it stops being so.
    Event<SkinStackType>& GetChangedEvent(const std::string& skinId) { return changedEvents[skinId]; }

private:
    void Announce(const std::string& skinId, SkinStackType type);

    std::map<std::string, Event<SkinStackType>> changedEvents;
};
