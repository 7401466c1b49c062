#pragma once

#include <deque>

#include "core/tables/DataManager.h"
#include "tutorial/rules/TutorialModuleData.h"
#include "tutorial/tables/TutorialState.h"

/// A lesson: the steps that follow each other from one row with a `Block` column to the next. Several lessons may share
/// an id, one for each location.
struct TutorialBlock {
    std::string ID;
    /// In the table's order; never empty.
    std::vector<const TutorialState*> states;

    const TutorialState& StartState() const { return *states.front(); }
    const TutorialState& EndState() const { return *states.back(); }
    /// Empty for the variant that plays wherever no other does.
    const std::string& PlayerLocation() const { return StartState().PlayerLocation; }
};

/// All lessons, and the modules that start them. What the player has had of them is in `TutorialProgress`.
class TutorialDataManager : public DataManager<TutorialDataManager, TutorialState> {
public:
    TutorialDataManager() : DataManager("db_Tutorials.json") {}
    /// Without the tutorial there are no lessons, so none can start.
    bool IsWanted() const override;

    /// Each id once, in the table's order.
    const std::vector<std::string>& GetBlockIds() const { return blockIds; }
    /// Those of the first-time experience.
    const std::vector<std::string>& GetFTUEBlockIds() const { return ftueBlockIds; }
    std::vector<const TutorialBlock*> GetBlocks(std::string_view blockId) const;
    bool HasBlock(std::string_view blockId) const { return !GetBlocks(blockId).empty(); }
    /// The variant without a location, or the only one; null without either.
    const TutorialBlock* GetDefaultBlock(std::string_view blockId) const;
    /// The variant that holds this step; null for a step that belongs to none.
    const TutorialBlock* GetBlock(const TutorialState& state) const;
    bool IsEndState(const TutorialState& state) const;

    /// What starts lessons by itself, in the table's order.
    const std::vector<TutorialModuleData>& GetModules() const { return modules; }

protected:
    void PostLoad() override;
    void OnUnload() override;

private:
    bool BeginBlock(const TutorialState& start);

    std::deque<TutorialBlock> blocks;
    std::vector<std::string> blockIds;
    std::vector<std::string> ftueBlockIds;
    std::vector<TutorialModuleData> modules;
};
