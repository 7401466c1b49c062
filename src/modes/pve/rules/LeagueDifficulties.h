#pragma once

#include "core/util/NamedEnum.h"

NAMED_ENUM(QuestLineEnum, Main, Special, Event, Recurrent, Daily, Tutorial, FightCard, Count);

// Which of the campaign's difficulties the tuning values offer. A difficulty counts from 0.
namespace LeagueDifficulties {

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
