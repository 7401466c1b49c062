#include "modes/pve/rules/QuestBonus.h"

#include "engine/base/Log.h"

QuestBonus::Status QuestBonus::GetBonusStatus(std::span<const QuestBonus> bonuses, DateTime now) {
    using namespace std::chrono;
    const sys_days today = floor<days>(now);
    for (const QuestBonus& bonus : bonuses) {
        const sys_days startDay = today - (weekday(today) - bonus.StartDay);
        const DateTime end = startDay + (bonus.EndDay - bonus.StartDay) + bonus.EndTime;
        if (now < startDay + bonus.StartTime || now > end) continue;
        const std::string timeLeft = FormatTimeString(static_cast<int>(floor<minutes>(end - now).count()));
        return {bonus.BonusType, fmt::format("{} for {}", BonusDisplayString(bonus.BonusType), timeLeft)};
    }
    return {};
}

std::string QuestBonus::BonusDisplayString(QuestBonusType type) {
    switch (type) {
    case QuestBonusType::ReducedStamina: return "1/2 Stamina";
    case QuestBonusType::BonusXp: return "1.5x Rank XP";
    case QuestBonusType::BonusSoftCurrencyQuantity: return "2x Coins";
    case QuestBonusType::BonusCreatureDrop: return "1.5x Creature Drops";
    case QuestBonusType::BonusEvoMaterialDrop: return "1.5x Rune Drops";
    case QuestBonusType::BonusCardDrop: return "1.5x Card Drops";
    case QuestBonusType::BonusSocialCurrencyDrop: return "2x Dragon Fang Drops";
    default: return {};
    }
}

std::string QuestBonus::FormatTimeString(int minutes) {
    return fmt::format("{}:{:02}", (minutes + 1) / 60, (minutes + 1) % 60);
}
