#pragma once

#include "core/tables/GroupedDataManager.h"

struct Deed;

/// A scoring rule of live events, missions and achievements: which deed of the player counts, how many of them make
/// one completion, and what a completion is worth.
class RBEPointMethodData : public LoadableData {
public:
    /// The condition that counts the finished missions of a day.
    static constexpr std::string_view missionCondition = "mission";

    /// A text key, with the placeholders that `GetDescription` fills.
    std::string PointTypeDescription;
    /// The name of the deed, such as "win" or "block".
    std::string CompletionCondition;
    int CompletionCount = 0;
    // These narrow the deed, for example to "difficulty:hard". An empty one lets every deed through.
    std::string CompletionType1;
    std::string CompletionType2;
    std::string PointTypeLossIcon;
    int Score = 0;
    /// Analytics then report the method even before its first completion.
    int CompletionProgress = 0;

    void Populate(const JsonObject& row) override;

    /// How much the deed adds to the count of this method.
    int Validate(const Deed& deed) const;
    /// What a count of that many actions is worth.
    int GetScore(int count) const { return count / std::max(CompletionCount, 1) * Score; }

    std::string GetDescription() const;
    /// The text key of the label that says what kind of deed it is; empty for one without a label.
    std::string_view GetKind() const;
    /// Empty for a condition that needs no label of its own.
    std::string CompletionConditionDisplay() const;
    /// One of the two completion types in the player's language.
    static std::string ParseCompletionType(std::string_view type);
};

class RBEPointMethodDataManager : public DataManager<RBEPointMethodDataManager, RBEPointMethodData> {
public:
    RBEPointMethodDataManager() : DataManager("db_RBEPointMethods.json") {}
};

/// The point methods of an event, or those from which the bonus objectives of a segment are taken.
class RBEPointMethodGroupData : public LoadableData {
public:
    static constexpr std::string_view groupColumn = "PointMethodGroup";

    std::vector<const RBEPointMethodData*> MethodEntries;

    void Populate(const JsonObject&) override {}
    void AddRow(const JsonObject& row);
};

class RBEPointMethodGroupDataManager
    : public GroupedDataManager<RBEPointMethodGroupDataManager, RBEPointMethodGroupData> {
public:
    RBEPointMethodGroupDataManager();
};

class RBEPointMethodGroupDataBonusManager
    : public GroupedDataManager<RBEPointMethodGroupDataBonusManager, RBEPointMethodGroupData> {
public:
    RBEPointMethodGroupDataBonusManager();
};
