#pragma once

#include <string>
#include <vector>

#include "battle/rules/MatchMode.h"
#include "engine/base/Ref.h"
#include "superstars/rules/IWrestlerOwner.h"

class CharacterBladeScript;

/// The kind of line-up that a slot belongs to.
enum class WrestlerSlotMode { PrepScreen, DefensiveSS, OffensiveSS };

/// A screen on which a line-up is put together, as tiles, cards and the roster's picker see it. The screens before a
/// quest, a PvP match, a fight card and a feud derive from it beside `UIScreen`. Slots count from 0.
class LineupHost {
public:
    /// Several of them may be open, so this gives the uppermost on the screen stack, or null. The result is good for
    /// the current call.
    static LineupHost* Find();

    virtual MatchMode GetMatchMode() const = 0;
    /// The number of slots on the player's side.
    virtual int GetSlotCount() const = 0;
    /// The slot for which a wrestler is being picked.
    virtual int GetSelectedSlot() const = 0;
    /// What a slot asks of its wrestler, as `CanHeFightThisMatch` reads it. An empty text admits everybody.
    virtual std::string GetSlotRequirement(int /*slot*/) const { return {}; }
    /// The other side as far as it is known. Places may be empty.
    virtual std::vector<WrestlerPtr> GetOpponents() const { return {}; }

    /// The player wants another wrestler in that slot, so the host opens its picker.
    virtual void OnBookButtonPressed(int /*slot*/) {}
    /// A slot of the line-up was tapped, which makes it the selected one.
    virtual void SelectSlot(int /*slot*/) {}
    /// A pick has changed the line-up. The host keeps it from now on, and redraws cards, talent and advantages.
    virtual void OnLineupChanged() {}
    /// Asked before a card opens another screen. It is false while the host is already on its way to one.
    virtual bool BeginTransition() { return true; }

    // The hub of a fight card or a feud and the screen before a PvP match keep their line-ups outside the pending
    // battle.

    /// There is an entry for each slot. Those of a feud's teams count as one run.
    virtual std::vector<WrestlerPtr> GetLineup() const { return {}; }
    virtual void SetLineup(std::vector<WrestlerPtr>) {}
    /// Puts the wrestler into that slot and into no other. It is false for a slot that does not exist.
    bool Place(const WrestlerPtr& wrestler, int slot);

    virtual bool IsFightCardHub() const { return false; }
    /// Once the player has joined, the empty slots stay empty.
    virtual bool IsJoined() const { return false; }
    /// Offers the loot in which a wrestler with these memberships can be found.
    virtual void ShowLootConfirm(std::string /*requirementNames*/) {}
    /// Offers to heal the wrestler, and then puts him on that card.
    virtual void OpenHealthModal(WrestlerPtr, Ref<CharacterBladeScript>) {}
};
