#pragma once

#include <array>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "battle/rules/MatchMode.h"
#include "superstars/rules/IWrestlerOwner.h"

class QuestData;

/// Who may stand in which slot of a match. The screens before a fight build their team with these rules, and the server
/// checks the team that it is sent with them.
struct LineupRules {
    /// A slot may be empty. The first one leads.
    using Team = std::array<WrestlerPtr, 5>;

    enum class Fault { None, Empty, TooMany, Twice, Unavailable, Injured, RequirementUnmet };

    MatchMode mode = MatchMode::PVE;
    int teamSize = 1;
    /// The quest whose requirements hold, or null.
    const QuestData* quest = nullptr;
    /// A fight card or a feud admits only the wrestlers that were entered for it.
    std::optional<std::vector<WrestlerPtr>> entrants = {};

    static LineupRules Of(const QuestData& quest);

    /// An empty text admits everybody.
    std::string GetRequirement(int slot) const;
    /// Whether the wrestler may take part in this kind of match, in whichever slot.
    bool IsAvailable(const WrestlerItem& wrestler) const;
    bool Admits(const WrestlerItem& wrestler, int slot) const;

    /// Replaces each member by the owner's wrestler of that group, and empties the slots that may not keep theirs.
    /// Where no slot asks for anything, `favourite` fills an empty lead.
    Team Evaluate(Team team, const IWrestlerOwner& owner, const WrestlerPtr& favourite) const;
    /// Meets the requirements first and then fills the other slots, with the best against these opponents.
    Team AutoFill(std::span<const WrestlerPtr> roster, std::span<const WrestlerPtr> opponents) const;
    /// The team as it enters the ring: without gaps, and led by `favourite` if it had nobody.
    static Team CloseRanks(Team team, const WrestlerPtr& favourite);
    /// Tells why these wrestlers cannot start. Their order does not matter, and null entries are passed over.
    Fault Check(std::span<const WrestlerPtr> team) const;

private:
    bool HasRequirements() const;
};
