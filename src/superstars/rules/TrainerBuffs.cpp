/*
 * Collects the buffs that trainers give at their talent and judges whether they help a trainee.
 * The GetActiveBuffs functions all come down to the table lookup by group and talent, and
 * filtering by side is a separate step. The effectiveness checks go through the buffs one at a
 * time, but compare move descriptions under the trainer's whole list.
 */
#include "superstars/rules/TrainerBuffs.h"

#include <limits>
#include <set>

#include "battle/rules/tables/TriggerScriptData.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/rules/moves/AbilityItem.h"
#include "superstars/tables/upgrades/TrainerData.h"

namespace {

void SortByTalent(std::vector<BuffData>& buffs) {
    // The sort is stable, so buffs of equal talent keep the order of the trainers and the table.
    std::ranges::stable_sort(buffs, std::greater(), &BuffData::MinTalent);
}

template <std::predicate<const AbilityItem&> Test>
bool HasUnlockedMove(const WrestlerItem& wrestler, Test test) {
    return std::ranges::any_of(wrestler.moves.InnateCards, [&](const AbilityPtr& move) {
        return move && wrestler.IsInnateCardUnlocked(*move) && test(*move);
    });
}

/// Whether one buff of a trainer is of use. Moves are measured under `allBuffs`, the trainer's whole list.
bool IsOfUse(const BuffData& buff, BuffSpan allBuffs, const WrestlerItem& trainee) {
    const auto improvesMoves = [&](bool checkLose) {
        return TrainerBuffs::GetMoveBuffEffectiveness(trainee, allBuffs, checkLose);
    };
    using enum BuffEffectType;
    switch (buff.Effect) {
    case GemDamage:
    // A buff for a certain gem counts at once. One without a gem must improve an unlocked move in
    // either of the two comparisons.
    case GemDamageAndMoveEffectImprove: return buff.Gem != GemType::None || improvesMoves(false) || improvesMoves(true);
    case Health:
    case Droprate:
    case StartDroprate:
    case PinBarModifier:
    case TagCounterReduce:
    case ChanceToRegainHealth:
    // These count as useful whatever moves the trainee has.
    case DangerPinBarModifier: return true;
    case StartCharge:
        // A starting charge helps only if an unlocked move is paid for with the buff's gem.
        return HasUnlockedMove(trainee, [&](const AbilityItem& move) { return move.Form->CostType == buff.Gem; });
    default: return improvesMoves(false);
    }
}

}  // namespace

std::vector<BuffData> TrainerBuffs::GetActiveBuffsAsTrainer(std::string_view groupID, int talent, bool sort) {
    std::vector<BuffData> buffs;
    for (const TrainerData* row : TrainerDataManager::Instance().GetRowsOfGroup(groupID)) {
        // Both ends are inclusive: a row from 100 to 199 applies at 199 but not at 200.
        if (row->minTalentScore <= talent && talent <= row->maxTalentScore) buffs.emplace_back(*row);
    }
    if (sort) SortByTalent(buffs);
    return buffs;
}

std::vector<BuffData> TrainerBuffs::GetActiveBuffsAsTrainer(const WrestlerItem& trainer, bool sort) {
    return GetActiveBuffsAsTrainer(trainer.Form->SSGroupID, trainer.Talent(), sort);
}

std::vector<BuffData> TrainerBuffs::GetActiveBuffsAsTrainer(const Trainer& trainer, bool sort) {
    const WrestlerData* form = trainer.form();
    if (!form) return {};
    std::vector<BuffData> buffs = GetActiveBuffsAsTrainer(form->SSGroupID, trainer.talent(), sort);
    // Only this overload fills in the trainer's rarity, so buffs fetched by group or from a
    // WrestlerItem do not get it here.
    for (BuffData& buff : buffs) buff.TrainerRarity = form->Rarity;
    return buffs;
}

std::vector<BuffData> TrainerBuffs::GetActiveBuffForTrainers(std::span<const std::optional<Trainer>> trainers,
                                                             bool sort) {
    std::vector<BuffData> buffs;
    for (const std::optional<Trainer>& trainer : trainers) {
        // The parts are fetched unsorted, because only one sort over the joined list can order
        // buffs across trainers.
        if (trainer) std::ranges::move(GetActiveBuffsAsTrainer(*trainer, false), std::back_inserter(buffs));
    }
    if (sort) SortByTalent(buffs);
    return buffs;
}

std::vector<BuffData> TrainerBuffs::GetActiveBuff(const WrestlerItem& trainee, bool sort) {
    return GetActiveBuffForTrainers(trainee.Trainers, sort);
}

std::vector<BuffData> TrainerBuffs::GetFilteredBuff(std::vector<BuffData> buffs, TrainerType type) {
    std::erase_if(buffs, [&](const BuffData& buff) { return !SharesFlag(buff.trainerType, type); });
    return buffs;
}

std::vector<TrainerBuffs::Band> TrainerBuffs::GetTrainerBuffList(const WrestlerItem& trainer, TrainerType filter) {
    const std::string& groupID = trainer.Form->SSGroupID;
    std::set<int> bandStarts;
    for (const TrainerData* row : TrainerDataManager::Instance().GetRowsOfGroup(groupID)) {
        // Rows for the computer alone start no band. They can still be among the buffs fetched
        // below, where the filter decides about them.
        if (row->trainerType == TrainerType::AI) continue;
        bandStarts.insert(row->minTalentScore);
        // The set of buffs also changes just after a row ends. Rows from 0 to 99 and from 50 to
        // 149 give the starts 0, 50, 100 and 150, and the last gives no band as nothing applies
        // there. The test keeps the addition from overflowing for a row without a real upper end.
        if (row->maxTalentScore < std::numeric_limits<int>::max() - 1) bandStarts.insert(row->maxTalentScore + 1);
    }

    std::vector<Band> bands;
    for (const int talent : bandStarts) {
        std::vector<BuffData> buffs = GetFilteredBuff(GetActiveBuffsAsTrainer(groupID, talent, true), filter);
        if (!buffs.empty()) bands.push_back({talent, std::move(buffs)});
    }
    return bands;
}

bool TrainerBuffs::GetBuffEffectiveness(const WrestlerItem& trainer, const WrestlerItem& trainee) {
    // Only buffs that count for a player's side are judged, and that filtered list is also the one
    // that moves are measured under.
    const std::vector<BuffData> buffs = GetFilteredBuff(GetActiveBuffsAsTrainer(trainer, true), TrainerType::User);
    return std::ranges::any_of(buffs, [&](const BuffData& buff) { return IsOfUse(buff, buffs, trainee); });
}

bool TrainerBuffs::GetMoveBuffEffectiveness(const WrestlerItem& wrestler, BuffSpan buffs, bool checkLose) {
    // One debuff anywhere in the list is enough, without a look at the moves.
    if (std::ranges::count(buffs, BuffType::Debuff, &BuffData::Type) > 0) return true;
    // The comparison sets no buffs at all against the given ones, so buffs that the wrestler
    // already has play no part.
    const AbilityItem::BuffComparison comparison{.buffsNow = {}, .buffsNew = buffs, .checkLose = checkLose};
    return HasUnlockedMove(wrestler, [&](const AbilityItem& move) {
        const TriggerScriptData* script = move.Form->triggerScriptData;
        // The description is filled in only for the state that comes with it: UP means that the
        // buffs raise a value in it. A move without a script cannot count.
        return script && move.ReplaceTokens(script->Description, comparison).state == AbilityPreviewState::UP;
    });
}
