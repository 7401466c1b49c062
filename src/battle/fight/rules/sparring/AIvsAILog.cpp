/*
 * Gathers counters for each combatant while a fight runs, and turns them into comma-separated
 * text. The constructor makes the entries, the `On...` calls add to them, and `SetAIvsAIWin`
 * closes the log with the winner and the durations. Entries are found by position, wrestlers by
 * `allPlayersIndex` and moves by slot, so neither list may be reordered. Headings and rows both
 * come from `GetColumns`, the headings by running it on default stats.
 */
#include "battle/fight/rules/sparring/AIvsAILog.h"

#include <fmt/ranges.h>

#include "battle/fight/rules/FightRules.h"
#include "battle/fight/rules/combat/BattleTeams.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

// The number of slots is fixed so that rows have equally many fields however many moves a wrestler
// has. Slots beyond it are still counted, but not written.
constexpr size_t loggedMoves = 5;

struct Column {
    std::string heading;
    std::string value;
};

/// Headings and values come from this one list, so they cannot drift apart.
std::vector<Column> GetColumns(const AIvsAIWrestlerStats& stats) {
    // The number and order of columns must not depend on `stats`, because the headings are built
    // from a default object and have to fit the rows of real wrestlers.
    std::vector<Column> columns;
    const auto add = [&](std::string heading, const auto& value) {
        columns.push_back({std::move(heading), fmt::format("{}", value)});
    };
    add("ID", stats.ID);
    add("Level", stats.level);
    add("Badges", "\"\"");
    for (size_t slot = 0; slot < loggedMoves; ++slot) {
        const bool exists = slot < stats.abilityStats.size() && stats.abilityStats[slot];
        // The default object only gives the calls below something to read for an empty slot. Its
        // values are dropped, and the fields stay blank instead of showing 0.
        const AIvsAIAbilityStats move = exists ? *stats.abilityStats[slot] : AIvsAIAbilityStats();
        const auto addOfMove = [&](std::string_view heading, const auto& value) {
            add(fmt::format("_Ability{}{}", slot + 1, heading), exists ? fmt::format("{}", value) : "");
        };
        addOfMove("ID", move.ID);
        addOfMove("UseCount", move.useCount);
        addOfMove("FullChargeTurnCount", move.fullChargeTurnCount);
        addOfMove("GemMatchCount", move.gemMatchCount);
    }
    add("TurnCount", stats.turnCount);
    add("Win", stats.win ? "True" : "False");
    add("PinnedCount", stats.pinnedCount);
    add("PinnedKickoutCount", stats.pinnedKickoutCount);
    add("SubmissionCount", stats.submissionCount);
    add("SubmissionBreakCount", stats.submissionBreakCount);
    add("CascadeCount", stats.cascadeCount);
    add("ExtraTurnsAwarded", stats.extraTurnsAwarded);
    add("ExtraTurnsTaken", stats.extraTurnsTaken);
    add("FourMatchCount", stats.fourMatchCount);
    add("TotalDamageDealt", stats.totalDamageDealt);
    // A wrestler without a turn gets 0.00 rather than a division by zero. The factor `1.` keeps
    // the fraction: 250 damage in 4 turns gives 62.50.
    add("DamagePerTurn",
        fmt::format("{:.2f}", stats.turnCount < 1 ? 0. : 1. * stats.totalDamageDealt / stats.turnCount));
    add("DestroyedGemCount", stats.destroyedGemCount);
    for (const GemType type : GetEnumNames(GemType()).values) {
        // Types without a colour keep a column that holds 0, since only coloured gems have a slot
        // to look up.
        add(fmt::format("DestroyedGemCount_{}", GetEnumName(type)),
            IsColoredGem(type) ? stats.destroyedGemCountPerColor[GetGemSlot(type)] : 0);
    }
    add("MaxHP", stats.maxHP);
    add("StartingHP", stats.startingHP);
    for (size_t pin = 0; pin < stats.pinHP.size(); ++pin) add(fmt::format("Pin{}HP", pin + 1), stats.pinHP[pin]);
    return columns;
}

std::string JoinColumns(const AIvsAIWrestlerStats& stats, auto getField) {
    std::vector<std::string> fields;
    for (const Column& column : GetColumns(stats)) fields.push_back(getField(column));
    return fmt::format("{}", fmt::join(fields, ","));
}

}  // namespace

AIvsAILog::AIvsAILog(const BattleTeams& teams, XvYMatchType matchType, double gameTime)
    : matchType(std::move(matchType)), gameStartTime(gameTime) {
    // `GetStats` looks entries up by `allPlayersIndex`, so they must be added in the order of
    // `AllPlayers`.
    for (const PlayerState* player : teams.AllPlayers) {
        AIvsAIWrestlerStats& stats = wrestlerStats.emplace_back();
        stats.ID = player->Wrestler->Form->ID;
        stats.side = player->Type;
        stats.level = player->Wrestler->Level();
        stats.maxHP = player->MaxHP;
        stats.startingHP = player->HP;
        // An empty slot gets an empty entry, so that `Index` still finds the right move behind it.
        for (const std::optional<AbilityState>& move : player->AbilitySet)
            stats.abilityStats.push_back(move ? std::optional(AIvsAIAbilityStats{move->Item.Form->ID}) : std::nullopt);
    }
}

AIvsAIWrestlerStats& AIvsAILog::GetStats(const PlayerState& player) {
    return wrestlerStats.at(player.allPlayersIndex);
}

void AIvsAILog::OnTurnCounted(const PlayerState& player) {
    AIvsAIWrestlerStats& stats = GetStats(player);
    ++stats.turnCount;
    for (const std::optional<AbilityState>& move : player.AbilitySet) {
        if (!move) continue;
        AIvsAIAbilityStats& moveStats = *stats.abilityStats[move->Index];
        int& turns = moveStats.fullChargeTurnCount;
        // Waiting turns count downwards, and the first ready turn flips the sign. Two turns of
        // waiting give -1 and -2, and readiness on the third gives 1 - (-2) = 3, which then stays.
        // A use also counts as ready, because a move that was spent before this call may no longer
        // be usable.
        if (turns < 1) turns = move->CanBeUsed() || moveStats.useCount > 0 ? 1 - turns : turns - 1;
    }
}

void AIvsAILog::OnHaul(const PlayerState& player, const GemHaul& haul) {
    AIvsAIWrestlerStats& stats = GetStats(player);
    // The first clearing is no cascade, so a combo of 3 adds 2. The lower bound keeps a haul
    // without combos from subtracting 1.
    stats.cascadeCount += std::max(haul.comboCount - 1, 0);
    // This adds at most 1 for a haul, and nothing when its largest match is bigger than four.
    stats.fourMatchCount += haul.largestMatch == 4;
    stats.destroyedGemCount += haul.gemCount;
    for (size_t slot = 0; slot < gemColors.size(); ++slot)
        stats.destroyedGemCountPerColor[slot] += haul.gemsByColor[slot];
    for (const std::optional<AbilityState>& move : player.AbilitySet) {
        if (move && IsColoredGem(move->Item.Form->CostType))
            stats.abilityStats[move->Index]->gemMatchCount += haul.gemsByColor[GetGemSlot(move->Item.Form->CostType)];
    }
}

void AIvsAILog::OnMoveUsed(const PlayerState& owner, const AbilityState& move) {
    if (!move.Item.isPassive && !move.Item.isConsumable) ++GetStats(owner).abilityStats[move.Index]->useCount;
}

void AIvsAILog::OnPinned(const PlayerState& player) {
    AIvsAIWrestlerStats& stats = GetStats(player);
    // The count before the increment is the index, so the first pin fills `pinHP[0]`. Pins after
    // the fifth raise only the count.
    if (stats.pinnedCount < std::ssize(stats.pinHP)) stats.pinHP[stats.pinnedCount] = player.HP;
    ++stats.pinnedCount;
}

void AIvsAILog::SetAIvsAIWin(const BattleTeams& teams, PlayerType winner, double gameTime) {
    // Partners of the winner who are not in the ring keep `win` false.
    GetStats(teams.Get(winner).GetActive()).win = true;
    gameSeconds = gameTime - gameStartTime;
    realSeconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - realStartTime).count();
}

std::string AIvsAILog::GetWrestlerColumnHeadings(int allPlayerIndex) {
    return JoinColumns(
        {}, [&](const Column& column) { return fmt::format("Wrestler{}{}", allPlayerIndex + 1, column.heading); });
}

std::string AIvsAILog::GetWrestlerColumnValues(int allPlayerIndex) const {
    // The blank fields keep their commas, so that the columns of the next combatant stay in place.
    if (allPlayerIndex < 0 || allPlayerIndex >= std::ssize(wrestlerStats))
        return JoinColumns({}, [](const Column&) { return ""; });
    return JoinColumns(wrestlerStats[allPlayerIndex], [](const Column& column) { return column.value; });
}

std::string AIvsAILog::GetAIvsAIFileName(std::string_view filePrefix, const XvYMatchType& matchType,
                                         std::span<const std::string> wrestlerIds, std::string_view matchId) {
    std::vector<std::string> parts;
    // `rfind` gives `npos` when there is no extension, and `substr` then keeps the whole prefix.
    // "run.csv" and "run" both become "run".
    if (!filePrefix.empty()) parts.emplace_back(filePrefix.substr(0, filePrefix.rfind(".csv")));
    parts.push_back(matchType.ToString());
    for (const std::string& id : wrestlerIds | std::views::take(matchType.playerTeamSize)) parts.push_back(id);
    if (!matchId.empty()) parts.emplace_back(matchId);
    return fmt::format("{}.csv", fmt::join(parts, "-"));
}

std::string AIvsAILog::FormatTime(double seconds) {
    // Fractions of a second are cut off, not rounded. 3725.9 becomes 3725, which is 1 hour, 2
    // minutes and 5 seconds, or "1:02:05".
    const int whole = static_cast<int>(seconds);
    const std::string belowAnHour = fmt::format("{:02}:{:02}", whole / 60 % 60, whole % 60);
    return whole < 3600 ? belowAnHour : fmt::format("{}:{}", whole / 3600, belowAnHour);
}
