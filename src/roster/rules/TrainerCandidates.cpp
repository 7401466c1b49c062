/*
 * Lists who could fill one trainer slot: the player's own trainers, and wrestlers whom he could
 * win from loot. List passes each of them to DescribeOwned or DescribeObtainable, which return a
 * tile with its state and buffs, or nothing if he is no candidate. The tiles then go through the
 * buff filter and are sorted by state and talent. The trainee must be set, because his owner
 * supplies the wrestlers and the buffs are weighed against him.
 */
#include "roster/rules/TrainerCandidates.h"

#include <algorithm>
#include <optional>

#include "core/params/MiscParams.h"
#include "roster/rules/TrainerChoices.h"
#include "superstars/rules/TrainerBuffs.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/PosterData.h"

namespace {

template <class Value>
bool IsAmong(Value value, std::initializer_list<Value> values) {
    return std::ranges::count(values, value) > 0;
}

std::vector<BuffData> GetBuffs(const WrestlerPtr& trainer) {
    return TrainerChoices::GetBuffsForTrainers({&trainer, 1});
}

/// Somebody who is free and gives no buff at his talent is no candidate.
std::optional<TrainerTileData> DescribeOwned(const WrestlerPtr& wrestler, const TrainerCandidates& slot) {
    TrainerTileData entry{.wrestler = wrestler, .trainee = wrestler->GetTrainee(), .buffs = GetBuffs(wrestler)};
    // The order of these tests matters. The present choice and busy trainers are listed even
    // without a buff, and the test for empty buffs reaches just the free ones. Whoever passes
    // every test keeps the default state, Available.
    if (wrestler == slot.current) {
        entry.state = TrainerState::Current;
        // The present choice may not be working for the trainee yet, so the tile names the slot's
        // trainee in any case.
        entry.trainee = slot.trainee;
    } else if (entry.trainee) {
        entry.state = entry.trainee == slot.trainee ? TrainerState::SetInAnotherSlot : TrainerState::InTrain;
    } else if (entry.buffs.empty()) {
        return {};
    } else if (!TrainerBuffs::GetBuffEffectiveness(*wrestler, *slot.trainee)) {
        entry.state = TrainerState::NoEffect;
    }
    return entry;
}

/// A wrestler who can be won is shown at his best, and only if he would be of use.
std::optional<TrainerTileData> DescribeObtainable(const SSGroupData& group, const TrainerCandidates& slot) {
    const auto loot = slot.lootByGroup.find(group.ID);
    // Owning any form of the group rules it out, not just the form that the poster recruits.
    if (loot == slot.lootByGroup.end() || slot.trainee->Owner().FindWrestlerOfGroup(group.ID)) return {};
    if (!group.CanBeTrainer || group.InventoryPortraitState == SSGroupData::PortraitState::Excluded) return {};
    const std::vector<BuffData> best =
        TrainerBuffs::GetActiveBuffsAsTrainer(group.ID, MiscParams::PlayerSideTrainerTalentMax(), false);
    if (TrainerBuffs::GetFilteredBuff(best, TrainerType::User).empty()) return {};
    const PosterData* poster = PosterDataManager::Instance().GetPosterBySSGroupId(group.ID);
    if (!poster || !poster->WrestlerToRecruit) return {};

    const auto preview = std::make_shared<WrestlerItem>(*poster->WrestlerToRecruit);
    // He must be maxed out before his effect and his buffs are read, as both should show what he
    // gives at his best.
    preview->MaxOutWrestler();
    if (!TrainerBuffs::GetBuffEffectiveness(*preview, *slot.trainee)) return {};
    return TrainerTileData{
        .wrestler = preview, .state = TrainerState::Loot, .lootId = loot->second, .buffs = GetBuffs(preview)};
}

}  // namespace

// Effect, direction and gem colour decide together. A coloured MoveEffectImprove passes
// Move_Damage if it raises and Gem_Defense if it does not. A raising GemDamageAndMoveEffectImprove
// with a colour passes both Move_Damage and Gem_Damage.
bool TrainerCandidates::Passes(const BuffData& buff, TrainerFilter filter) {
    using enum BuffEffectType;
    const bool raises = buff.Type == BuffType::Buff;
    const bool hasColor = buff.Gem != GemType::None;
    switch (filter) {
    case TrainerFilter::All: return true;
    case TrainerFilter::Move_Generate: return raises && buff.Effect == Generate;
    case TrainerFilter::Move_Destroy: return raises && buff.Effect == GemDestroy;
    case TrainerFilter::Move_Damage:
        if (buff.Effect == MoveEffectImprove) return raises && hasColor;
        return raises &&
               IsAmong(buff.Effect, {MoveHealImprove, MoveStealImprove, MoveBleedImprove, MoveSubmissionDamage,
                                     MoveSubmissionTurn, GemDamageAndMoveEffectImprove});
    case TrainerFilter::Move_Charge: return raises && buff.Effect == StartCharge;
    case TrainerFilter::Gem_Modifier:
        // MoveStealGemImprove passes whatever its modifier is, while GemEffectImprove needs one of
        // the four below.
        if (buff.Effect != GemEffectImprove) return buff.Effect == MoveStealGemImprove;
        return IsAmong(buff.ModGemType,
                       {GemModifier::Multiplier, GemModifier::Strike, GemModifier::Block, GemModifier::Heal});
    case TrainerFilter::Gem_Defense:
        return !raises && hasColor &&
               IsAmong(buff.Effect, {GemDamage, MoveEffectImprove, GemDamageAndMoveEffectImprove});
    case TrainerFilter::Gem_Damage:
        return raises && (hasColor || buff.ModGemType != GemModifier::None) &&
               IsAmong(buff.Effect, {GemDamage, GemDamageAndMoveEffectImprove});
    }
    return false;
}

std::vector<TrainerTileData> TrainerCandidates::List() const {
    std::vector<TrainerTileData> entries;
    const auto add = [&](std::optional<TrainerTileData> entry) {
        if (!entry) return;
        const auto passes = [this](const BuffData& buff) { return Passes(buff, filter); };
        // One fitting buff is enough to pass.
        if (filter == TrainerFilter::All || entry->wrestler == current || std::ranges::any_of(entry->buffs, passes))
            entries.push_back(std::move(*entry));
    };
    for (const WrestlerPtr& wrestler : trainee->Owner().GetWrestlers()) {
        if (wrestler != trainee && wrestler->isTrainer()) add(DescribeOwned(wrestler, *this));
    }
    for (const SSGroupData* group : SSGroupDataManager::Instance().GetDatabase())
        add(DescribeObtainable(*group, *this));

    std::ranges::stable_sort(entries, {}, [this](const TrainerTileData& entry) {
        // Smaller keys come first, so talents are negated: 300 and 200 become -300 and -200, and
        // 300 leads. Reversing flips the talents but leaves the order of the states. Equal keys
        // stay in the order in which they were added.
        return std::pair(entry.state, entry.wrestler->Talent() * (isReversed ? 1 : -1));
    });
    return entries;
}
