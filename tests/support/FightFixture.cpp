#include "support/FightFixture.h"

#include "superstars/rules/WrestlerItem.h"

FightFixture::FightFixture() {
    content.ReadTables();
    board = FightSetup::LoadBoard(content);
}

WrestlerPtr FightFixture::MakeWrestler(std::string_view key, int aiLevel) {
    return std::make_shared<WrestlerItem>("CH_" + std::string(key), aiLevel);
}

FightSetup::LineUp FightFixture::MakeTeam(std::initializer_list<std::string_view> keys, int aiLevel) {
    FightSetup::LineUp team;
    for (const std::string_view key : keys) team.push_back(MakeWrestler(key, aiLevel));
    return team;
}

FightSetup FightFixture::MakeSetup(FightSetup::LineUp users, FightSetup::LineUp opponents, uint64_t seed) const {
    return {.board = board, .seed = seed, .users = std::move(users), .waves = {std::move(opponents)}};
}
