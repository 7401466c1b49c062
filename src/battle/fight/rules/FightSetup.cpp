/*
 * Finds the board for a fight, falling back to the usual one, and builds the line-ups that each
 * wave's buffs come from.
 */
#include "battle/fight/rules/FightSetup.h"

#include "battle/board/rules/level/LevelBoardDef.h"
#include "engine/base/Log.h"
#include "engine/files/Assets.h"

std::shared_ptr<const LevelBoardDef> FightSetup::LoadBoard(const BoardContent& content, std::string_view name) {
    std::string file = fmt::format("board/{}.json", name.empty() ? "fight" : name);
    if (!Assets::Find(file)) {
        Log::Warning("There is no {}, so the fight takes the usual board", file);
        file = "board/fight.json";
    }
    return LevelBoardDef::Deserialize(Assets::ReadText(file), content);
}

BuffSetup FightSetup::MakeBuffSetup(int wave) const {
    BuffSetup made = buffs;
    made.user.lineUp = users;
    made.opponent.lineUp = waves.at(wave);
    // Empty places are null and leave only the copies, so the places in `users` and `waves` stay.
    std::erase(made.user.lineUp, nullptr);
    std::erase(made.opponent.lineUp, nullptr);
    return made;
}
