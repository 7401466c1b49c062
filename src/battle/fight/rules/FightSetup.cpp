#include "battle/fight/rules/FightSetup.h"

#include "battle/board/rules/level/LevelBoardDef.h"
#include "engine/files/Assets.h"

std::shared_ptr<const LevelBoardDef> FightSetup::LoadBoard(const BoardContent& content) {
    return LevelBoardDef::Deserialize(Assets::ReadText("board/fight.json"), content);
}

BuffSetup FightSetup::MakeBuffSetup(int wave) const {
    BuffSetup made = buffs;
    made.user.lineUp = users;
    made.opponent.lineUp = waves.at(wave);
    std::erase(made.user.lineUp, nullptr);
    std::erase(made.opponent.lineUp, nullptr);
    return made;
}
