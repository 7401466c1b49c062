/*
 * Reads the milestone and leaderboard rewards of events and finds the entry that fits a number of
 * points or a rank. Both kinds parse their reward lists through RBEBoardEntry, and their AddRow
 * methods append in file order, on which the searches rely. Leaderboard limits may depend on the
 * size of the board, so they are worked out at each query by GetMinMax and GetMax instead of being
 * stored.
 */
#include "modes/events/tables/RBEBoardData.h"

#include <cmath>
#include <ranges>

#include "core/text/FillText.h"
#include "engine/base/Log.h"

TABLE(RBEMilestoneDataManager);
TABLE(RBELeaderboardDataManager);

namespace {

template <class Match>
const RBEMilestoneEntry* FindFirstMilestone(auto&& milestones, Match match) {
    // The pointer leads into the table's own vector, also when the search runs over a reversed
    // view, so it holds until rows are added.
    const auto found = std::ranges::find_if(milestones, match, &RBEMilestoneEntry::MilestonePoint);
    return found == std::ranges::end(milestones) ? nullptr : &*found;
}

// A value halfway goes to the even neighbour, as the client and the server must agree on who is in.
int RoundShareOfBoard(float percentile, int whole) {
    // With a percentile of 0.75, a board of 50 gives 12.5 and so 12, while a board of 54 gives
    // 13.5 and so 14.
    return static_cast<int>(std::nearbyint((1 - percentile) * static_cast<float>(whole)));
}

}  // namespace

void RBEBoardEntry::AddRewardEntry(const LoadableData& parentRow, std::string_view text) {
    for (const std::string& item : SplitTrimmed(text, ',')) {
        const std::vector<std::string> pieces = SplitTrimmed(item, ':');
        // An item without an amount, or with one that is not a number, counts as 1.
        const int amount = pieces.size() > 1 ? QZUtils::TryParseInvariant<int>(pieces[1]).value_or(1) : 1;
        if (auto reward = CreateRewardEntry(parentRow, pieces[0], amount, 0)) RewardEntries.push_back(*reward);
    }
}

void RBEMilestoneData::AddRow(const JsonObject& row) {
    const std::optional<int> number = QZUtils::TryParseInvariant<int>(QZUtils::LoadString(row, "ID"));
    if (!number) Throw("\"ID\" must be a whole number");
    RBEMilestoneEntry entry;
    // The size is read before the entry is appended, so the third row gets index 3.
    entry.MilestoneIndex = static_cast<int>(MilestoneEntries.size()) + 1;
    entry.MilestonePoint = QZUtils::LoadInt(row, "MilestonePoints", 0);
    entry.MilestoneNumID = *number;
    entry.AddRewardEntry(*this, QZUtils::LoadString(row, "MilestoneRewards", ""));
    MilestoneEntries.push_back(std::move(entry));
}

// The three lookups differ in how they treat an exact hit. With milestones at 100, 200 and 300, a
// player at 200 points gets 100 as previous, 200 as current and 300 as next. Previous and current
// search from the end, which gives the last match because the points ascend.
const RBEMilestoneEntry* RBEMilestoneData::GetPreviousMilestoneEntry(int currentPoint) const {
    return FindFirstMilestone(std::views::reverse(MilestoneEntries), [=](int points) { return points < currentPoint; });
}

const RBEMilestoneEntry* RBEMilestoneData::GetCurrentMilestoneEntry(int currentPoint) const {
    return FindFirstMilestone(std::views::reverse(MilestoneEntries),
                              [=](int points) { return points <= currentPoint; });
}

const RBEMilestoneEntry* RBEMilestoneData::GetNextMilestoneEntry(int currentPoint) const {
    return FindFirstMilestone(MilestoneEntries, [=](int points) { return points > currentPoint; });
}

RBEMilestoneDataManager::RBEMilestoneDataManager() : GroupedDataManager("db_RBEMilestones.json") {
    AddRewardTables(*this);
}

const RBEMilestoneEntry* RBEMilestoneDataManager::GetMilestoneEntryOfNumberID(int id) const {
    for (const RBEMilestoneData* table : GetDatabase()) {
        const auto found = std::ranges::find(table->MilestoneEntries, id, &RBEMilestoneEntry::MilestoneNumID);
        if (found != table->MilestoneEntries.end()) return &*found;
    }
    return nullptr;
}

// A fixed rank goes before a percentile, and a plain entry uses its own maximum. A share is at
// least one place: 0.9 on a board of 4 rounds to 0 and is raised to 1.
int RBELeaderboardEntry::GetMax(int lbSize) const {
    if (LeaderboardThresholdRank > 0) return LeaderboardThresholdRank;
    if (!HasThresholdEntry()) return LeaderboardMax;
    return std::max(RoundShareOfBoard(LeaderboardThresholdPercentile, lbSize), 1);
}

std::string RBELeaderboardEntry::GetLeaderboardRankRangeString() const {
    if (LeaderboardThresholdRank > 0) return std::to_string(LeaderboardThresholdRank);
    if (!HasThresholdEntry()) return std::to_string(LeaderboardMax);
    // Taking the share of a board of 100 turns the fraction into a percentage.
    return FillText("!!PERCENT", {RoundShareOfBoard(LeaderboardThresholdPercentile, 100)});
}

void RBELeaderboardData::AddRow(const JsonObject& row) {
    RBELeaderboardEntry entry;
    entry.LeaderboardMin = QZUtils::LoadInt(row, "LeaderboardMin", 0);
    entry.LeaderboardMax = QZUtils::LoadInt(row, "LeaderboardMax", 0);
    const std::string threshold = QZUtils::LoadString(row, "LeaderboardThreshold", "");
    // An empty optional compares as less than 0, so text that is no whole number goes on to be
    // read as a fraction. So does "0", which then stands for the whole board; unreadable text
    // gives -1, no threshold.
    if (const auto rank = QZUtils::TryParseInvariant<int>(threshold); rank > 0) {
        entry.LeaderboardThresholdRank = *rank;
    } else {
        entry.LeaderboardThresholdPercentile = QZUtils::TryParseInvariant<float>(threshold).value_or(-1.0f);
    }
    entry.AddRewardEntry(*this, QZUtils::LoadString(row, "LeaderboardRewards", ""));
    LeaderboardEntries.push_back(std::move(entry));
}

// The entry must be an element of LeaderboardEntries, not a copy, because its address is used to
// find the one before it. With fixed ranks 10 and 25, the ranges are 1 to 10 and 10 to 25.
std::pair<int, int> RBELeaderboardData::GetMinMax(const RBELeaderboardEntry& entry, int lbSize) const {
    if (!entry.HasThresholdEntry()) return {entry.LeaderboardMin, entry.LeaderboardMax};
    const bool isFirst = &entry == &LeaderboardEntries.front();
    return {isFirst ? 1 : (&entry - 1)->GetMax(lbSize), entry.GetMax(lbSize)};
}

const RBELeaderboardEntry* RBELeaderboardData::GetCurrentLeaderboardEntry(int rank, int lbSize) const {
    const auto holdsRank = [&](const RBELeaderboardEntry& entry) {
        const auto [min, max] = GetMinMax(entry, lbSize);
        return min <= rank && rank <= max;
    };
    // Neighbouring ranges may share a rank, and the search from the front gives it to the better
    // entry.
    const auto found = std::ranges::find_if(LeaderboardEntries, holdsRank);
    return found == LeaderboardEntries.end() ? nullptr : &*found;
}

const RBELeaderboardEntry* RBELeaderboardData::GetNextLeaderboardEntry(int rank, int lbSize) const {
    const RBELeaderboardEntry* current = GetCurrentLeaderboardEntry(rank, lbSize);
    // A rank outside the rewarded places aims for the last entry. The table must have at least
    // one, as back() needs it.
    if (!current) return &LeaderboardEntries.back();
    return current == &LeaderboardEntries.front() ? nullptr : current - 1;
}

RBELeaderboardDataManager::RBELeaderboardDataManager() : GroupedDataManager("db_RBELeaderboards.json") {
    AddRewardTables(*this);
}
