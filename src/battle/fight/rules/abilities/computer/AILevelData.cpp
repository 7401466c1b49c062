/*
 * Reads the computer's settings for each AI level and chooses whom a wrestler aims at. Populate
 * turns a row's targeting columns into entries sorted by priority. GetAITargetingPlayerState
 * filters the characters by taunt and stealth, narrows them by the first entry and takes the first
 * one left. GetTUICharacterList and GetTUICharacter are a separate path, which lists the
 * characters that can be hit and picks one by chance.
 */
#include "battle/fight/rules/abilities/computer/AILevelData.h"

#include <algorithm>

#include "battle/board/rules/core/BoardRandom.h"
#include "battle/fight/rules/combat/BattleTeams.h"
#include "core/json/FieldReaders.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/RPSData.h"

TABLE(AILevelDataManager);

namespace {

using enum TargetingBehaviourType;
using Characters = std::vector<PlayerState*>;

std::map<GemModifier, int> LoadModifierPriorities(const JsonObject& row, std::string_view suffix) {
    std::map<GemModifier, int> priorities;
    // Value 0 is skipped, and Submission is taken as the last one. A modifier numbered after it
    // would not be read.
    for (int number = 1; number <= static_cast<int>(GemModifier::Submission); ++number) {
        const auto modifier = static_cast<GemModifier>(number);
        const std::string key = std::string(GetEnumName(modifier)) + std::string(suffix);
        // A column that the row lacks leaves no entry, which differs from an entry of 0.
        if (row.contains(key)) priorities[modifier] = QZUtils::LoadInt(row, key, 0);
    }
    return priorities;
}

bool Has(PlayerState& player, TargetingEffectInfo::Types effect) {
    return player.statusEffects.FindTargetingEffect(effect) != nullptr;
}

/// Those who taunt, or else all who stand and do not hide.
Characters FindAllowedTargets(AILevelData::Team characters) {
    Characters allowed;
    Characters forced;
    for (const std::unique_ptr<PlayerState>& character : characters) {
        if (character->Eliminated()) continue;
        // Taunt is tested apart from stealth, so one who taunts is a forced target even while he
        // hides.
        if (Has(*character, TargetingEffectInfo::Types::Taunt)) forced.push_back(character.get());
        if (!Has(*character, TargetingEffectInfo::Types::Stealth)) allowed.push_back(character.get());
    }
    // With A taunting, B plain and C hidden, the result is A alone. Without the taunt it is A and
    // B.
    return forced.empty() ? allowed : forced;
}

bool Fits(TargetingBehaviourType behaviour, const PlayerState& me, const PlayerState& other, const Characters& among) {
    switch (behaviour) {
    // Everyone who shares the highest health fits, not just one, and the same goes for the lowest.
    // The list must not be empty, which holds because Narrow asks about its members.
    case Targeting_HighestHealth: return other.HP == std::ranges::max(among, {}, &PlayerState::HP)->HP;
    case Targeting_LowestHealth: return other.HP == std::ranges::min(among, {}, &PlayerState::HP)->HP;
    case Targeting_RPSAdvantage: return RPS::IsStrongAgainst(*other.Wrestler->Form, *me.Wrestler->Form);
    case Targeting_RPSWeakness: return RPS::IsStrongAgainst(*me.Wrestler->Form, *other.Wrestler->Form);
    }
    return false;
}

Characters Narrow(const AILevelData::TargetingPriority& entry, const PlayerState& me, const Characters& among) {
    Characters found;
    // The behaviours of one entry add up: a character is found if one of them fits, and is listed
    // once. The order counts, since the caller takes the front. For highest and then lowest
    // health, A 50, B 90 and C 50 give B, A, C.
    for (const TargetingBehaviourType behaviour : entry.typeList) {
        for (PlayerState* other : among) {
            if (Fits(behaviour, me, *other, among) && std::ranges::count(found, other) == 0) found.push_back(other);
        }
    }
    return found;
}

}  // namespace

void AILevelData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "AILevel", "");
    LookaheadLevel = QZUtils::LoadInt(row, "LookaheadLevel", 0);
    TagHPThresholdPercent_Self = QZUtils::LoadFloat(row, "TagHPThresholdPercent_Self", 0);
    TagHPThresholdPercent_Partner = QZUtils::LoadFloat(row, "TagHPThresholdPercent_Partner", 0);
    FiveMatchPriority = QZUtils::LoadInt(row, "FiveMatchPriority", 0);
    HighestDamageChancePercent = QZUtils::LoadFloat(row, "HighestDamageChancePercent", 0);
    GemModifierPriority_AffectsSelf = LoadModifierPriorities(row, "_AIPriority_AffectsSelf");
    GemModifierPriority_AffectsOpponent = LoadModifierPriorities(row, "_AIPriority_AffectsOpponent");

    // The highest priority comes first, and behaviours with the same number share an entry. Lowest
    // and highest health at 10 with RPS advantage at 5 give two entries, the first holding both
    // health behaviours.
    std::map<int, std::vector<TargetingBehaviourType>, std::greater<>> byPriority;
    for (const auto behaviour :
         {Targeting_HighestHealth, Targeting_LowestHealth, Targeting_RPSAdvantage, Targeting_RPSWeakness}) {
        const std::string_view key = GetEnumName(behaviour);
        // A column that is present counts even when its value is 0, and then makes the last entry
        // unless others are negative.
        if (row.contains(key)) byPriority[QZUtils::LoadInt(row, key, 0)].push_back(behaviour);
    }
    for (auto& [priority, behaviours] : byPriority) TargetingPriorityList.push_back({std::move(behaviours), priority});
}

const AILevelData* AILevelData::Of(const PlayerState& player) {
    const int level = player.Wrestler->AILevel;
    // A negative level has no row. A level without a row gives null as well, so callers must
    // handle null.
    return level < 0 ? nullptr : AILevelDataManager::Instance().GetData(std::to_string(level), AllowNull);
}

int AILevelData::GetAILookaheadLevel(const PlayerState& player) {
    const AILevelData* row = Of(player);
    // Without a row, a negative level encodes the depth itself: -1 gives 0 and -3 gives 2. A level
    // of 0 or more that has no row gives 0.
    return row ? row->LookaheadLevel : std::max(-player.Wrestler->AILevel - 1, 0);
}

// Only the first entry can narrow the choice: whoever it has found stays in, whatever the later ones say.
PlayerState* AILevelData::GetAITargetingPlayerState(const PlayerState& me, Team characters) {
    static const std::vector<TargetingPriority> defaultList = {{{Targeting_LowestHealth}, 1000}};
    const AILevelData* row = Of(me);
    // A row that names no targeting behaviour is treated like a missing one and aims at the lowest
    // health.
    const bool hasOwnList = row && !row->TargetingPriorityList.empty();
    // Both lists are const lvalues, so the choice between them makes no copy, and the reference
    // stays valid.
    const TargetingPriority& first = (hasOwnList ? row->TargetingPriorityList : defaultList).front();
    const Characters candidates = Narrow(first, me, FindAllowedTargets(characters));
    // Ties go to whoever comes first in the team. Null means that nobody fits, which can happen
    // with living opponents when the entry holds just RPS behaviours.
    return candidates.empty() ? nullptr : candidates.front();
}

Characters AILevelData::GetTUICharacterList(const BattleTeams& teams, const PlayerState& attacker, bool confusion,
                                            bool ignoreStealth) {
    Characters characters;
    const auto add = [&](PlayerType side) {
        for (const std::unique_ptr<PlayerState>& player : teams.Get(side).players) {
            const bool isHidden = !ignoreStealth && Has(*player, TargetingEffectInfo::Types::Stealth);
            if (!player->Eliminated() && !isHidden) characters.push_back(player.get());
        }
    };
    add(!attacker.Type);
    // A confused attacker may hit his own side, himself included, so that side is added after the
    // opponents.
    if (confusion) add(attacker.Type);
    // If everyone who stands is hidden, the list is made again with stealth ignored. The second
    // call cannot repeat this, so an empty result means that nobody there is left standing.
    return characters.empty() && !ignoreStealth ? GetTUICharacterList(teams, attacker, confusion, true) : characters;
}

PlayerState* AILevelData::GetTUICharacter(std::span<PlayerState* const> characters, BoardRandom& random) {
    // An empty list is answered here, so the random pick is asked only when there is something to
    // choose.
    return characters.empty() ? nullptr : random.Pick(characters);
}
