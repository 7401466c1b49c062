#include "battle/fight/rules/sparring/Sparring.h"

#include "battle/board/rules/core/BoardRandom.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

constexpr int wrestlerLevelsPerMoveLevel = 6;

/// All forms with as many stars as a random one.
std::vector<const WrestlerData*> PickCast(BoardRandom& random) {
    const WrestlerDataManager& forms = WrestlerDataManager::Instance();
    const int rarity = forms.GetData(random.GetRandomIndex(forms.GetDataCount()))->Rarity;
    std::vector<const WrestlerData*> cast;
    for (int row = 0; row < forms.GetDataCount(); ++row) {
        if (forms.GetData(row)->Rarity == rarity) cast.push_back(forms.GetData(row));
    }
    return cast;
}

void EquipRandomMoves(WrestlerItem& wrestler, BoardRandom& random) {
    std::vector<std::string> known;
    for (const AbilityPtr& move : wrestler.moves.InnateCards) {
        if (move) known.push_back(move->Form->ID);
    }
    random.Shuffle(known);
    wrestler.moves.Equip(*wrestler.Form, known);
}

}  // namespace

WrestlerPtr Sparring::MakeWrestler(const WrestlerData& form, int level, int aiLevel) {
    const auto wrestler = std::make_shared<WrestlerItem>(form, aiLevel);
    wrestler->IsBot = true;
    wrestler->SetLevel(level);
    const auto raise = [level](const AbilityPtr& move) {
        if (move) move->storedLevel = std::min(1 + level / wrestlerLevelsPerMoveLevel, move->Form->MaxLevel);
    };
    std::ranges::for_each(wrestler->moves.InnateCards, raise);
    std::ranges::for_each(wrestler->moves.PassiveAbilitySet, raise);
    wrestler->RestoreFullHealth();
    return wrestler;
}

FightSetup Sparring::MakeRandomSetup(std::shared_ptr<const LevelBoardDef> board, uint64_t seed, Options options) {
    BoardRandom random(~seed);
    std::vector<const WrestlerData*> cast = PickCast(random);
    const int level = 1 + random.GetRandomIndex(cast.front()->MaxLevel);
    const auto makeTeam = [&](int aiLevel) {
        random.Shuffle(cast);
        FightSetup::LineUp team;
        for (const WrestlerData* form : cast | std::views::take(options.teamSize)) {
            team.push_back(MakeWrestler(*form, level, aiLevel));
            if (options.hasRandomMoves) EquipRandomMoves(*team.back(), random);
        }
        return team;
    };
    return {.board = std::move(board),
            .seed = seed,
            .users = makeTeam(options.aiLevels[0]),
            .waves = {makeTeam(options.aiLevels[1])},
            .controlTypes = {PlayerControlType::CPU, PlayerControlType::CPU}};
}
