#pragma once

#include <vector>

#include "ui/framework/screens/ScreenInfo.h"

/// The screens that were pushed, oldest first, with their parameters. It brings back a screen that was taken from
/// under another, and all the menus after a battle.
class ScreenHistory {
public:
    struct Entry {
        std::string screenShortName;
        ScreenInfo info;
    };
    using Entries = std::vector<Entry>;

    const Entries& GetEntries() const { return entries; }
    bool Contains(std::string_view shortName) const;

    /// Replaces the newest entry if that is of the same screen.
    void Record(std::string shortName, ScreenInfo info);
    /// Forgets the screen's newest entry and all that are newer; everything, if it has none.
    void ForgetDownTo(std::string_view shortName);
    void ForgetOnly(std::string_view shortName);
    void Clear() { entries.clear(); }

    /// Keeps the entries back to the last time that the newest screen was visited before.
    void SaveForBattle();
    /// What was kept, up to the first entry named `lastShortName` if there is one. Nothing is kept afterwards.
    Entries TakeSaved(std::string_view lastShortName);

private:
    Entries entries;
    Entries saved;
};
