#pragma once

#include <map>

#include "battle/fight/rules/buffs/BuffData.h"
#include "core/util/Strings.h"
#include "modes/events/rules/EventCalendar.h"

class BoostData;

// What the boosts in a calendar give, now or over a span of time. A boost's buff says what it changes; its keys say
// what it is for, such as a currency. Keys are compared without regard to case, and an empty one stands for all buffs.
namespace BoostEventCalendar {

/// The type of the events that switch a boost on. Their `eventID` is the boost's.
inline constexpr std::string_view EVENT_TYPE_BOOST = "boost";

struct LessIgnoringCase {
    bool operator()(std::string_view a, std::string_view b) const { return ToLower(a) < ToLower(b); }
};
template <class Value>
using ByKey = std::map<std::string, Value, LessIgnoringCase>;

/// What a slice of time gives, until the next one begins.
struct BuffSlice {
    DateTime start;
    std::vector<BuffData> buffs;
};

/// The id is compared with its case.
bool IsBoostActive(const EventCalendar& calendar, std::string_view boostID, DateTime now);
std::vector<const BoostData*> GetActiveBoosts(const EventCalendar& calendar, DateTime now);
std::vector<BuffData> GetActiveBuffs(const EventCalendar& calendar, BuffEffectType effect, BuffParamType paramType,
                                     DateTime now, std::string_view key = {});

/// The sum of the amounts, each cut to a whole number.
int GetActiveBoostAbsolute(const EventCalendar& calendar, BuffEffectType effect, DateTime now,
                           std::string_view key = {});
ByKey<int> GetActiveBoostAbsolutes(const EventCalendar& calendar, BuffEffectType effect, DateTime now,
                                   bool allowEmptyKey = false);
/// 1 without a boost.
float GetActiveBoostMultiplier(const EventCalendar& calendar, BuffEffectType effect, DateTime now,
                               std::string_view key = {});
ByKey<float> GetActiveBoostMultipliers(const EventCalendar& calendar, BuffEffectType effect, DateTime now,
                                       bool allowEmptyKey = false);

std::vector<BuffSlice> GetBuffSlices(const EventCalendar& calendar, BuffEffectType effect, BuffParamType paramType,
                                     DateTime start, DateTime end, std::string_view key = {});
/// The average over the span; 1 for an empty one.
float GetBoostMultiplier(const EventCalendar& calendar, BuffEffectType effect, DateTime start, DateTime end,
                         std::string_view key = {});
ByKey<float> GetBoostMultipliers(const EventCalendar& calendar, BuffEffectType effect, DateTime start, DateTime end,
                                 bool allowEmptyKey = false);
/// When a timer from `start` to `end` really ends, if boosts make it run faster. In whole seconds.
DateTime GetBoostedEndDT(const EventCalendar& calendar, BuffEffectType effect, DateTime start, DateTime end,
                         std::string_view key = {});
/// What is earned over the span at that rate a second. A `maxAmount` of 0 is no limit.
float GetBoostedAmount(const EventCalendar& calendar, BuffEffectType effect, DateTime start, DateTime end,
                       float earnedRate, float maxAmount, std::string_view key = {});

}  // namespace BoostEventCalendar
