#pragma once

#include <span>

#include "core/time/DateTime.h"

enum class QuestBonusType {
    None,
    ReducedStamina,
    BonusXp,
    BonusSoftCurrencyQuantity,
    BonusCreatureDrop,
    BonusEvoMaterialDrop,
    BonusCardDrop,
    BonusSocialCurrencyDrop,
};

/// A bonus that a league gives for part of each week.
struct QuestBonus {
    /// The bonus that runs, and a text such as "2x Coins for 1:30".
    struct Status {
        QuestBonusType type = QuestBonusType::None;
        std::string timeText = {};
    };

    QuestBonusType BonusType = QuestBonusType::None;
    std::chrono::weekday StartDay = std::chrono::Sunday;
    TimeSpan StartTime = {};
    std::chrono::weekday EndDay = std::chrono::Sunday;
    TimeSpan EndTime = {};

    /// The first of the bonuses that runs at that time.
    static Status GetBonusStatus(std::span<const QuestBonus> bonuses, DateTime now);
    static std::string BonusDisplayString(QuestBonusType type);
    /// The minute that has begun counts as a whole one, so 59 gives "1:00".
    static std::string FormatTimeString(int minutes);
};
