#pragma once

#include <memory>
#include <string>

#include "engine/base/Completion.h"

class WrestlerItem;

enum class EvoSequenceMode { LevelUp, Activate, Promote, None };

/// Remembers on the device which superstars the player has activated or promoted, until their hub shows them next, and
/// then starts their presentation. Everything is keyed by the superstar's group.
class EvoSequenceController {
public:
    static void QueueActivatePresentation(const std::string& groupId);
    static void RemoveActivate(const std::string& groupId);
    /// It takes the superstar as he was before the promotion, and replaces an older entry.
    static void QueuePromotePresentation(const WrestlerItem& previous);
    static void RemovePromote(const std::string& groupId);

    /// Returns `Activate`, else `Promote`, else `None` if no presentation waits.
    static EvoSequenceMode ShouldShowPresentation(const std::string& groupId);
    /// Returns a copy of the superstar as he was before his promotion, or null. It is kept until `RemovePromote`, also
    /// after the presentation.
    static std::shared_ptr<WrestlerItem> TryGetPrevWrestler(const std::string& groupId);

    /// Opens the presentation, which no longer waits from now on. Without a superstar it presents the current one.
    /// `closed` is done when the player has left it.
    static void StartEvoEnhanceSequence(std::shared_ptr<WrestlerItem> wrestler, EvoSequenceMode mode,
                                        Completion closed = {});
    static bool IsEvoActive();
};
