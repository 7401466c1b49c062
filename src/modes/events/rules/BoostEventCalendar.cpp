#include "modes/events/rules/BoostEventCalendar.h"

#include "inventory/rules/BoostItem.h"

namespace BoostEventCalendar {
namespace {

const BoostData* FindBoost(const EventCalendar::Event& event) {
    return event.type == EVENT_TYPE_BOOST ? BoostDataManager::Instance().GetData(event.eventID, AllowNull) : nullptr;
}

std::vector<BuffData> FindBuffs(const EventCalendar::Events& events, BuffEffectType effect, BuffParamType paramType,
                                std::string_view key) {
    std::vector<BuffData> buffs;
    for (const EventCalendar::Event* event : events) {
        const BoostData* boost = FindBoost(*event);
        if (!boost) continue;
        const BuffData buff{BoostItem(*boost)};
        const auto isKey = [key](const std::string& each) { return EqualsIgnoringCase(each, key); };
        const bool isFor = key.empty() || std::ranges::any_of(buff.GetValue2List(), isKey);
        if (buff.Effect == effect && buff.ParamType == paramType && isFor) buffs.push_back(buff);
    }
    return buffs;
}

template <class Value>
ByKey<Value> SumByKey(const std::vector<BuffData>& buffs, bool allowEmptyKey) {
    ByKey<Value> sums;
    for (const BuffData& buff : buffs) {
        for (const std::string& key : buff.GetValue2List()) {
            if (allowEmptyKey || !key.empty()) sums[key] += static_cast<Value>(buff.Value);
        }
    }
    return sums;
}

float Sum(const std::vector<BuffData>& buffs) {
    float sum = 0;
    for (const BuffData& buff : buffs) sum += buff.Value;
    return sum;
}

float GetSeconds(DateTime from, DateTime to) {
    return std::chrono::duration<float>(to - from).count();
}

}  // namespace

bool IsBoostActive(const EventCalendar& calendar, std::string_view boostID, DateTime now) {
    const EventCalendar::Events active = calendar.GetActiveEvents(now, EVENT_TYPE_BOOST);
    return std::ranges::any_of(active, [boostID](const auto* event) { return event->eventID == boostID; });
}

std::vector<const BoostData*> GetActiveBoosts(const EventCalendar& calendar, DateTime now) {
    std::vector<const BoostData*> boosts;
    for (const EventCalendar::Event* event : calendar.GetActiveEvents(now)) {
        if (const BoostData* boost = FindBoost(*event)) boosts.push_back(boost);
    }
    return boosts;
}

std::vector<BuffData> GetActiveBuffs(const EventCalendar& calendar, BuffEffectType effect, BuffParamType paramType,
                                     DateTime now, std::string_view key) {
    return FindBuffs(calendar.GetActiveEvents(now), effect, paramType, key);
}

int GetActiveBoostAbsolute(const EventCalendar& calendar, BuffEffectType effect, DateTime now, std::string_view key) {
    int sum = 0;
    for (const BuffData& buff : GetActiveBuffs(calendar, effect, BuffParamType::Absolute, now, key))
        sum += static_cast<int>(buff.Value);
    return sum;
}

ByKey<int> GetActiveBoostAbsolutes(const EventCalendar& calendar, BuffEffectType effect, DateTime now,
                                   bool allowEmptyKey) {
    return SumByKey<int>(GetActiveBuffs(calendar, effect, BuffParamType::Absolute, now), allowEmptyKey);
}

float GetActiveBoostMultiplier(const EventCalendar& calendar, BuffEffectType effect, DateTime now,
                               std::string_view key) {
    return 1 + Sum(GetActiveBuffs(calendar, effect, BuffParamType::Percent, now, key));
}

ByKey<float> GetActiveBoostMultipliers(const EventCalendar& calendar, BuffEffectType effect, DateTime now,
                                       bool allowEmptyKey) {
    auto multipliers = SumByKey<float>(GetActiveBuffs(calendar, effect, BuffParamType::Percent, now), allowEmptyKey);
    for (auto& [key, multiplier] : multipliers) ++multiplier;
    return multipliers;
}

std::vector<BuffSlice> GetBuffSlices(const EventCalendar& calendar, BuffEffectType effect, BuffParamType paramType,
                                     DateTime start, DateTime end, std::string_view key) {
    std::vector<BuffSlice> slices;
    for (const EventCalendar::EventsTimeSlice& slice : calendar.GetTimeSlices(start, end, EVENT_TYPE_BOOST))
        slices.push_back({slice.start, FindBuffs(slice.events, effect, paramType, key)});
    return slices;
}

float GetBoostMultiplier(const EventCalendar& calendar, BuffEffectType effect, DateTime start, DateTime end,
                         std::string_view key) {
    if (end <= start) return 1;
    return GetBoostedAmount(calendar, effect, start, end, 1 / GetSeconds(start, end), 0, key);
}

ByKey<float> GetBoostMultipliers(const EventCalendar& calendar, BuffEffectType effect, DateTime start, DateTime end,
                                 bool allowEmptyKey) {
    ByKey<float> multipliers;
    if (end <= start) return multipliers;
    const std::vector<BuffSlice> slices = GetBuffSlices(calendar, effect, BuffParamType::Percent, start, end);
    for (size_t i = 1; i < slices.size(); ++i) {
        const float part = GetSeconds(slices[i - 1].start, slices[i].start) / GetSeconds(start, end);
        for (const auto& [key, sum] : SumByKey<float>(slices[i - 1].buffs, allowEmptyKey))
            multipliers.try_emplace(key, 1.f).first->second += sum * part;
    }
    return multipliers;
}

DateTime GetBoostedEndDT(const EventCalendar& calendar, BuffEffectType effect, DateTime start, DateTime end,
                         std::string_view key) {
    const std::vector<BuffSlice> slices = GetBuffSlices(calendar, effect, BuffParamType::Percent, start, end, key);
    for (size_t i = 1; i < slices.size() && end > slices[i - 1].start; ++i) {
        const DateTime from = slices[i - 1].start;
        const float speed = 1 + Sum(slices[i - 1].buffs);
        // A boost that would stop the timer is none.
        if (speed <= 0) continue;
        const float done = std::min(speed * GetSeconds(from, slices[i].start), GetSeconds(from, end));
        end -= std::chrono::round<TimeSpan>(std::chrono::duration<float>(done - done / speed));
    }
    return std::chrono::round<std::chrono::seconds>(end);
}

float GetBoostedAmount(const EventCalendar& calendar, BuffEffectType effect, DateTime start, DateTime end,
                       float earnedRate, float maxAmount, std::string_view key) {
    const std::vector<BuffSlice> slices = GetBuffSlices(calendar, effect, BuffParamType::Percent, start, end, key);
    float amount = 0;
    for (size_t i = 1; i < slices.size(); ++i)
        amount += (1 + Sum(slices[i - 1].buffs)) * earnedRate * GetSeconds(slices[i - 1].start, slices[i].start);
    return maxAmount > 0 ? std::min(amount, maxAmount) : amount;
}

}  // namespace BoostEventCalendar
