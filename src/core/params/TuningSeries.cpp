/*
 * Builds the lists that are spread over numbered or named keys, once, in the constructor. The
 * readers differ in how they treat a gap in the numbering: some fill it with a fallback, some stop
 * there and some close it up. Position in a list therefore means the key's number only for the
 * first kind. The power ranges come last, since they are cut to the shortest of four lists.
 */
#include "core/params/TuningSeries.h"

#include <limits>

#include "core/json/TextValues.h"
#include "core/params/TuningRows.h"
#include "core/time/ServerClock.h"
#include "core/util/Strings.h"
#include "engine/base/Log.h"

namespace {

// It equals MiscParams::NotAvailable, so a rarity whose price key is missing answers like one
// outside the table.
constexpr int notAvailable = std::numeric_limits<int>::max();
constexpr int mostCoinBuckets = 9;
constexpr int mostBuyMoveTiers = 10;
constexpr int mostPowerRarities = 19;

/// The values of the keys that `keyFormat` makes of the numbers 1 to `count`.
template <class T, class Fallback>
std::vector<T> ReadNumbered(const TuningRows& rows, fmt::format_string<int&> keyFormat, int count, Fallback fallback) {
    // Number n lands at position n - 1, and a missing key leaves its fallback there, so later
    // entries keep their positions. A count of 0 or less gives an empty list.
    std::vector<T> values;
    for (int number = 1; number <= count; ++number)
        values.push_back(rows.Read(fmt::format(keyFormat, number), fallback));
    return values;
}

std::vector<CoinBucket> ReadCoinBuckets(const TuningRows& rows) {
    std::vector<CoinBucket> buckets;
    for (int number = 1; number <= mostCoinBuckets; ++number) {
        const std::string sizeKey = fmt::format("CoinBucketSize{}", number);
        const std::string valueKey = fmt::format("CoinBucketValue{}", number);
        // The first number that lacks either key ends the list: with 1, 2 and 4 given, only two
        // buckets are read.
        if (!rows.Has(sizeKey) || !rows.Has(valueKey)) break;
        // A number that cannot be read becomes -1, which the lookups skip as unusable. The bucket
        // still holds its position, from which the coin scale is worked out.
        buckets.push_back({rows.Read(sizeKey, -1), rows.Read(valueKey, -1)});
    }
    return buckets;
}

std::vector<int> ReadBuyMoveCounts(const TuningRows& rows) {
    std::vector<int> counts;
    for (const std::string& text : ReadNumbered<std::string>(rows, "BuyMoveCount{}", mostBuyMoveTiers, "")) {
        // A gap is closed up here: tiers 1, 2 and 4 give three entries.
        if (!text.empty()) counts.push_back(QZUtils::ParseInvariantDefault<int>(text));
    }
    return counts;
}

std::vector<bool> ReadDifficulties(const TuningRows& rows, fmt::format_string<int&> keyFormat, int count) {
    // The first difficulty has no key. For a count of 3, keys 1 and 2 fill positions 1 and 2
    // behind the fixed `true`.
    std::vector<bool> available = ReadNumbered<bool>(rows, keyFormat, count - 1, false);
    available.insert(available.begin(), true);
    return available;
}

TuningSeries::TextPerGemType ReadPerColour(const TuningRows& rows, const std::string& prefix, const char* fallback) {
    constexpr std::array colours = {"Black", "Red", "Blue", "Green", "Yellow", "Purple"};
    TuningSeries::TextPerGemType texts;
    // Only the first six positions are filled, in the order of `colours`; the others keep their
    // empty text.
    for (size_t i = 0; i < colours.size(); ++i) texts[i] = rows.Read(prefix + colours[i], fallback);
    return texts;
}

std::vector<std::string> ReadFirstPlayableCharacters(const TuningRows& rows) {
    std::vector<std::string> ids;
    int number = 0;
    for (const char* fallback : {"CH_comet", "CH_yeti", "CH_diva", "CH_lobster", "CH_robot"}) {
        // The number advances even when an id is dropped, so each key stays paired with its own
        // default. The list itself can become shorter than five.
        std::string id = rows.Read(fmt::format("FirstPlayableCharacter_{}", ++number), fallback);
        if (!id.empty()) ids.push_back(std::move(id));
    }
    return ids;
}

std::vector<int> ReadPowerBounds(const TuningRows& rows, fmt::format_string<int&> keyFormat) {
    std::vector<int> bounds = ReadNumbered<int>(rows, keyFormat, mostPowerRarities, 0);
    // An absent key reads as 0 and is dropped as well. Positions match the rarities only while the
    // keys run from 1 without a gap.
    std::erase_if(bounds, [](int bound) { return bound < 1; });
    return bounds;
}

// Both lists must hold at least `count` entries, as nothing is checked here.
std::vector<MinMaxVal> PairUp(const std::vector<int>& minima, const std::vector<int>& maxima, size_t count) {
    std::vector<MinMaxVal> ranges;
    for (size_t i = 0; i < count; ++i) ranges.push_back({minima[i], maxima[i]});
    return ranges;
}

std::vector<float> ReadComboMultipliers(const TuningRows& rows) {
    std::vector<float> sums;
    float sum = 0;
    for (int combo = 2;; ++combo) {
        const std::string key = fmt::format("MatchCombo{}Multiplier", combo);
        if (!rows.Has(key)) break;
        // Each entry is the sum of the bonuses so far: keys of 0.1, 0.2 and 0.3 give 0.1, 0.3 and
        // 0.6, so a combo of 4 multiplies by 1.6. The defaults below are such sums already.
        sums.push_back(sum += rows.Read(key, 0.0f));
    }
    return sums.empty() ? std::vector{0.25f, 0.5f, 0.75f, 1.0f} : sums;
}

std::optional<std::chrono::weekday> ParseWeekday(std::string_view text) {
    // The order is that of std::chrono::weekday, where Sunday is 0, so "5" means the same as
    // "Friday". The match is exact, including capitals.
    constexpr std::array names = {"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"};
    for (unsigned day = 0; day < names.size(); ++day) {
        if (text == names[day] || text == std::to_string(day)) return std::chrono::weekday(day);
    }
    return std::nullopt;
}

/// A date, or a weekday and a time such as "Friday, 17:30".
DateTime ParseTicketDate(const std::string& text) {
    if (const std::optional<DateTime> date = QZUtils::TryParseDateTime(text)) return *date;

    const std::vector<std::string> parts = SplitTrimmed(text, ',');
    const auto day = ParseWeekday(parts[0]);
    const auto time = parts.size() > 1 ? QZUtils::TryParseTimeSpan(parts[1]) : std::nullopt;
    // If either the weekday or the time cannot be read, the refill falls on a Sunday at midnight.
    if (!day || !time) return QZUtils::ServerTimeNextDate(std::chrono::Sunday, 0, 0);
    // The time is added to that day's midnight and cut to whole minutes, so 17:30:45 counts as
    // 17:30.
    return QZUtils::ServerTimeNextDate(*day, 0, 0) + std::chrono::floor<std::chrono::minutes>(*time);
}

}  // namespace

// The counts must have been checked by the caller, since they set the lengths of the lists. A
// missing injury time gives 10000 minutes, not the "not available" of the prices.
TuningSeries::TuningSeries(const TuningRows& rows, int rarityCount, int difficultyCount, int trainerSlotCount)
    : coinBuckets(ReadCoinBuckets(rows)),
      buyMoveCounts(ReadBuyMoveCounts(rows)),
      resurrectCost(ReadNumbered<int>(rows, "ResurrectCost_{}Star", rarityCount, notAvailable)),
      resurrectCostIncrease(ReadNumbered<int>(rows, "ResurrectCostIncrease_{}Star", rarityCount, notAvailable)),
      injuryRecoveryCost(ReadNumbered<int>(rows, "InjuryCost_{}Star", rarityCount, notAvailable)),
      injuryMinute(ReadNumbered<int>(rows, "InjuryTimeInMin_{}Star", rarityCount, 10000)),
      pvpFameDropReq{rows.Read("OnePVPDropReq", 0), rows.Read("TwoPVPDropReq", 0), rows.Read("ThreePVPDropReq", 0)},
      pvpFameDropBonuses{rows.Read("OnePVPFameDropBonus", 0), rows.Read("TwoPVPFameDropBonus", 0),
                         rows.Read("ThreePVPFameDropBonus", 0)},
      lootBoxHealBonus{rows.Read("FW_LootBoxHealBonus_1", 2), rows.Read("FW_LootBoxHealBonus_2", 3),
                       rows.Read("FW_LootBoxHealBonus_3", 5)},
      difficultiesMain(ReadDifficulties(rows, "Difficulty_{}_PVE_Regular", difficultyCount)),
      difficultiesMission(ReadDifficulties(rows, "Difficulty_{}_PVE_Mission", difficultyCount)),
      difficultiesDaily(ReadDifficulties(rows, "Difficulty_{}_PVE_Daily", difficultyCount)),
      trainingPointUpsells(ReadPerColour(rows, "GrabBagUpSell_TP_", "TPBag_Mid")),
      firstPlayableCharacters(ReadFirstPlayableCharacters(rows)),
      comboMultipliers(ReadComboMultipliers(rows)),
      ticketRestoreDate(ParseTicketDate(rows.Read("TicketRestoreDate", ""))) {
    // The new entries are 0, which leaves every slot open from rank level 0.
    trainerSlotLevels.resize(trainerSlotCount);

    const std::vector<int> levelMinima = ReadPowerBounds(rows, "PowerMin_FromLevel_{}Star");
    const std::vector<int> levelMaxima = ReadPowerBounds(rows, "PowerMax_FromLevel_{}Star");
    const std::vector<int> moveMinima = ReadPowerBounds(rows, "PowerMin_FromMove_{}Star");
    const std::vector<int> moveMaxima = ReadPowerBounds(rows, "PowerMax_FromMove_{}Star");
    // With lists of 5, 5, 4 and 5 entries, four ranges of each kind are made and the message says
    // 4 of 5.
    const size_t count = std::min({levelMinima.size(), levelMaxima.size(), moveMinima.size(), moveMaxima.size()});
    if (count < levelMaxima.size())
        Log::Error("db_MiscParams.json: only {} of {} rarities have all four power keys", count, levelMaxima.size());
    powerFromLevel = PairUp(levelMinima, levelMaxima, count);
    powerFromMove = PairUp(moveMinima, moveMaxima, count);
}
