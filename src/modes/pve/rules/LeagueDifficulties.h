#pragma once

#include <string>

#include "core/util/NamedEnum.h"

NAMED_ENUM(QuestLineEnum, Main, Special, Event, Recurrent, Daily, Tutorial, FightCard, Count);

// Which of the campaign's difficulties the tuning values offer. A difficulty counts from 0.
namespace LeagueDifficulties {

/// Normal, hard and hell each have a quest table and a loadout table. The tuning values may offer fewer.
inline constexpr int count = 3;
/// The server's names of the difficulties.
inline constexpr std::string_view names[count] = {"normal", "hard", "hell"};

/// None for any other name.
std::optional<int> FindByName(std::string_view name);
/// "db_Quest.json", "db_Quest_1.json" and "db_Quest_2.json" for "db_Quest".
std::string GetTableFileName(std::string_view table, int difficulty);

/// What the question needs to know of a league.
struct League {
    QuestLineEnum questLine = QuestLineEnum::Main;
    bool isFightCard = false;
    /// Whether it has a map template for the difficulty that is asked about.
    bool hasMap = false;
};

bool IsDifficultyOpen(int difficulty, QuestLineEnum questLine);
bool CanLeagueUnlock(int difficulty, const League& league);

}  // namespace LeagueDifficulties
