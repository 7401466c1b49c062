/*
 * Creates computer-played wrestlers and fits them to a loadout or a talent. Build copies a
 * complete setup into a new wrestler, while BuildBaseSuperStar only picks a form, and
 * EquipOpponentAbilities and SetBotWrestler change a wrestler that the caller holds.
 * SetBotWrestler raises whichever moves are equipped at that moment. Throughout, an id counts as
 * an active move if the ability table has it, and as a passive otherwise.
 */
#include "superstars/rules/Opponents.h"

#include <regex>

#include "superstars/rules/WeaponItem.h"
#include "superstars/rules/WrestlerGear.h"
#include "superstars/rules/moves/AbilityItem.h"
#include "superstars/tables/LevelCurve.h"
#include "superstars/tables/Saturate.h"
#include "superstars/tables/lineups/BotConstructionData.h"
#include "superstars/tables/upgrades/VornGearData.h"

namespace {

/// This is null for an id without a row.
AbilityPtr MakeMove(std::string_view id, int level, int priority, bool isPassive) {
    auto move = std::make_shared<AbilityItem>(id, isPassive);
    move->storedLevel = level;
    move->AbilityPriority = priority;
    return move->Form ? move : nullptr;
}

bool IsActiveMove(std::string_view id) {
    return AbilityDataManager::Instance().ContainsKey(id);
}

void AddMove(WrestlerItem& opponent, const OpponentSetup::Move& entry) {
    const bool isPassive = !IsActiveMove(entry.id);
    AbilityPtr move = MakeMove(entry.id, entry.level, entry.priority, isPassive);
    if (move && isPassive) {
        opponent.moves.PassiveAbilitySet.push_back(std::move(move));
    } else {
        // An id without a row gives a null move, which comes here as well, so EquipNext must
        // accept null.
        opponent.moves.EquipNext(*opponent.Form, std::move(move));
    }
}

/// The passive of the entry's kind at that rarity, or else the one that it names.
AbilityPtr MakePassiveForRarity(const OpponentSetup::Move& entry, int rarity) {
    // The pattern is compiled once and reused. For rarity 5, an id with _3Star_ in it gets _5Star_
    // instead, and an id without such a part stays as it is.
    static const std::regex stars("_[0-9]+Star_");
    const std::string id = std::regex_replace(std::string(Trim(entry.id)), stars, fmt::format("_{}Star_", rarity));
    const AbilityPtr passive = MakeMove(id, entry.level, entry.priority, true);
    return passive ? passive : MakeMove(entry.id, entry.level, entry.priority, true);
}

/// The length of an id without the digits at its end.
size_t GetStemLength(std::string_view id) {
    // For an id of digits only, the search returns npos, and adding 1 wraps it to 0, which makes
    // the stem empty.
    return id.find_last_not_of("0123456789") + 1;
}

/// Goes up the tiers as far as the talent pays for them, and fills slots until it is within one slot of it.
void SpendOnGear(WrestlerItem& bot, int talent) {
    const VornGroupGearData* track = WrestlerGear::GetTrack(bot);
    if (!track || track->Tiers.empty()) return;
    while (bot.GearLevel < track->TierCount() && track->GetPower(bot.GearLevel + 1, {}) <= talent) ++bot.GearLevel;
    const int slotPower = track->GetTier(bot.GearLevel)->PowerSlot;
    // The gear power is read again after each slot. With 100 to spend, slots worth 10 and a power
    // of 75, two slots are filled: the gaps of 25 and 15 exceed 10, but the last one of 5 does
    // not.
    for (int slot = 0; slot < GetGearSlotCount() && talent - bot.Stats().gearPower > slotPower; ++slot)
        bot.GearSlotState.set(slot);
}

/// Raises the equipped moves in turn until their talent has passed `talent`.
void SpendOnMoves(WrestlerItem& bot, int talent) {
    const auto canRise = [](const AbilityPtr& move) { return move && move->storedLevel < move->Form->MaxLevel; };
    // Each pass raises every move that can rise by one level, which keeps them even. An exact hit
    // starts another pass: with a goal of 100 and levels worth 10, a talent of 90 goes to 100 and
    // then ends at 110. The test for a move that can rise ends the loop once all are at their
    // maximum.
    while (bot.TalentScoreCards() <= talent && std::ranges::any_of(bot.moves.AbilitySet, canRise)) {
        for (const AbilityPtr& move : bot.moves.AbilitySet) {
            if (!canRise(move)) continue;
            ++move->storedLevel;
            if (bot.TalentScoreCards() >= talent) break;
        }
    }
}

void SpendOnLevels(WrestlerItem& bot, int talent) {
    // The power is tested before each step, so the last level may overshoot the talent. A bot that
    // already has enough keeps its level.
    for (int level = 2; level <= bot.MaxLevel() && bot.Stats().levelPower < talent; ++level) bot.SetLevel(level);
}

}  // namespace

WrestlerPtr Opponents::Build(const OpponentSetup& setup) {
    auto opponent = std::make_shared<WrestlerItem>(Trim(setup.wrestlerID), setup.aiLevel);
    opponent->IsBot = true;
    opponent->SetLevel(setup.level);
    opponent->GearLevel = std::max(setup.gearLevel, 1);
    opponent->GearSlotState = setup.gearSlots;
    // Drops any moves that the constructor gave, so that only those of the setup remain.
    opponent->moves = {};
    for (const OpponentSetup::Move& entry : setup.moves) {
        if (entry.id.empty()) break;
        AddMove(*opponent, entry);
    }
    opponent->Trainers = setup.trainers;
    opponent->WeaponSet = setup.weapons;
    opponent->EquipSkin(setup.skinVisualID);
    // Only the length of this list is set up here. A negative count must become 0 first, since
    // resize would take it as a huge size.
    opponent->acquiredSkinIDs.resize(std::max(setup.skinBoostCount, 0));
    // Health is filled last, once level, gear, trainers and skins are in place.
    opponent->RestoreFullHealth();
    return opponent;
}

std::vector<WeaponPtr> Opponents::BuildWeapons(std::string_view weaponID, int level) {
    if (!WeaponDataManager::Instance().ContainsKey(weaponID)) return {};
    return {std::make_shared<WeaponItem>(weaponID, WeaponLevelDataManager::Instance().GetXPToReachLevel(level), -1)};
}

WrestlerPtr Opponents::BuildBaseSuperStar(std::string_view wrestlerID, const BotConstructionData* row) {
    const WrestlerDataManager& forms = WrestlerDataManager::Instance();
    const WrestlerData* named = forms.GetData(wrestlerID);
    // The row decides only the rarity; the group still comes from the named wrestler.
    const WrestlerData* wanted = row ? forms.GetForm(named->SSGroupID, row->Rarity) : nullptr;
    return std::make_shared<WrestlerItem>(wanted ? *wanted : *named);
}

void Opponents::EquipOpponentAbilities(WrestlerItem& bot, std::span<const OpponentSetup::Move> loadout) {
    std::vector<AbilityPtr>& equipped = bot.moves.AbilitySet;
    std::vector<AbilityPtr> passives;
    for (size_t slot = 0; slot < loadout.size(); ++slot) {
        // Passives take up a position too, so the third entry is compared with the third equipped
        // move even when the second is a passive.
        const OpponentSetup::Move& entry = loadout[slot];
        if (!IsActiveMove(entry.id)) {
            if (AbilityPtr passive = MakePassiveForRarity(entry, bot.Form->Rarity))
                passives.push_back(std::move(passive));
        } else if (slot < equipped.size() && equipped[slot] && equipped[slot]->Form->ID != entry.id) {
            const AbilityItem& old = *equipped[slot];
            const std::string variantID = CombineAbilityID(old.Form->ID, entry.id);
            // The variant takes over the old move's level and priority. If the combined id has no
            // row, the old move stays equipped.
            if (AbilityPtr variant = MakeMove(variantID, old.storedLevel, old.AbilityPriority, false))
                equipped[slot] = std::move(variant);
        }
    }
    // A rarity of 3 cuts five moves to the first three. The upper bound keeps a rarity of 5 from
    // padding four moves with a null one.
    equipped.resize(std::clamp<int>(bot.Form->Rarity, 0, equipped.size()));
    if (!passives.empty()) bot.moves.PassiveAbilitySet = std::move(passives);
}

void Opponents::SetBotWrestler(WrestlerItem& bot, int targetTalent, float gearFraction) {
    bot.IsBot = true;
    // The bot is set to its maximum and then its minimum just to measure both ends. The minimum
    // must come second, because the spending below only goes upwards from there.
    bot.SetMaxTalentOnWrestler();
    const int topMovePower = bot.TalentScoreCards();
    const int topPower = bot.Stats().levelPower + topMovePower;
    bot.SetMinTalentOnWrestler();
    const int baseMovePower = bot.TalentScoreCards();
    const int basePower = bot.Stats().levelPower + baseMovePower;

    SpendOnGear(bot, Saturate(static_cast<float>(targetTalent) * gearFraction));
    // The gear's real power is subtracted, not its planned share, so what the gear could not use
    // goes to moves and levels.
    const int remaining = targetTalent - bot.Stats().gearPower;

    // The moves get as far through their range as the remaining talent is through that of moves and levels together.
    const float progress =
        static_cast<float>(remaining - basePower) / static_cast<float>(std::max(topPower - basePower, 1));
    const auto moveRange = static_cast<float>(topMovePower - baseMovePower);
    // If the total runs from 400 to 2000 and 1200 remains, progress is 0.5; moves that run from
    // 100 to 500 then aim for 300. A negative progress puts the goal below the start, and no move
    // rises.
    SpendOnMoves(bot, baseMovePower + static_cast<int>(std::clamp(progress, -1.0f, 1.0f) * moveRange));
    // Levels get what the moves really left over, which evens out an overshoot there.
    SpendOnLevels(bot, remaining - bot.TalentScoreCards());
    bot.RestoreFullHealth();
}

// Slam_02 with Kick_05 gives Slam_05, and with Gold it gives Slam_Gold. A source without a number
// at its end, or an empty loadout id, gives the trimmed source back.
std::string Opponents::CombineAbilityID(std::string_view source, std::string_view loadout) {
    const std::string_view own = Trim(source);
    const std::string_view other = Trim(loadout);
    if (other.empty() || GetStemLength(own) == own.size()) return std::string(own);
    // A loadout id without a number stands in for the number as a whole.
    const std::string_view number = other.substr(GetStemLength(other));
    return fmt::format("{}{}", own.substr(0, GetStemLength(own)), number.empty() ? other : number);
}
