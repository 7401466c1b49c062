/*
 * Reads mission rows, filling the embedded point method directly from the mission's own columns.
 */
#include "modes/events/tables/MissionData.h"

TABLE(MissionDataDataManager);

void MissionData::Populate(const JsonObject& row) {
    const auto text = [&](std::string_view key) { return QZUtils::LoadString(row, key, ""); };
    ID = text("ID");
    Title = text("Title");
    Description = text("Description");
    Reward.AddRewardEntry(*this, text("Reward"));
    Category = text("Category");
    Method.CompletionCondition = text("CompletionCondition");
    // A count of 0 or less is raised to 1, so at least one action is needed.
    Method.CompletionCount = std::max(QZUtils::LoadInt(row, "Number", 1), 1);
    Method.CompletionType1 = text("X");
    Method.CompletionType2 = text("Y");
    // A missing bound leaves that side of the level range open.
    MinLevel = QZUtils::LoadInt(row, "MinLevel", std::numeric_limits<int>::min());
    MaxLevel = QZUtils::LoadInt(row, "MaxLevel", std::numeric_limits<int>::max());
}
