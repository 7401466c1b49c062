/*
 * Turns the flat rows of the tutorial table into lessons and answers questions about them.
 * `PostLoad` walks the rows in order: `BeginBlock` opens a lesson for a row that names one, and
 * the rows after it join the lesson at the end of `blocks`. The lookups scan `blocks` and hand out
 * pointers into it, which hold until `OnUnload` clears it.
 */
#include "tutorial/tables/TutorialDataManager.h"

#include "core/gates/FeatureSwitches.h"
#include "engine/base/Log.h"

TABLE(TutorialDataManager);

namespace {

// A row that leaves the column empty takes the value of the rows before it.
template <class Value>
void Carry(Value& column, Value& carried) {
    if (column.empty())
        column = carried;
    else
        carried = column;
}

}  // namespace

bool TutorialDataManager::IsWanted() const {
    return FeatureSwitches::UseQelCoreTutorial();
}

// A lesson's first row speaks for the lesson as a whole, so the rows after it do not take over what it says.
void TutorialDataManager::PostLoad() {
    // Emptied whenever a lesson begins, so nothing leaks from one into the next. If the quests of
    // a lesson's four rows are A, empty, B and empty, the second row stays empty and the fourth
    // gets B.
    TutorialState carried;
    for (int index = 0; index < GetDataCount(); ++index) {
        TutorialState& state = Edit(GetData(index));
        state.Index = index;
        if (!state.BlockId.empty()) {
            if (BeginBlock(state))
                carried = {};
            else
                state.BlockId.clear();
        } else if (!blocks.empty()) {
            Carry(state.PrerequisiteBlocks, carried.PrerequisiteBlocks);
            Carry(state.QuestID, carried.QuestID);
            Carry(state.PlayerLocation, carried.PlayerLocation);
            state.BlockId = blocks.back().ID;
            blocks.back().states.push_back(&state);
        } else {
            Log::Error("The step {} of {} stands before the first lesson", state.ID, GetFileName());
        }
        // This comes after the lesson is settled, so a later row's condition also makes a module,
        // while a row without a lesson makes none.
        if (!state.Condition.empty() && !state.BlockId.empty()) modules.emplace_back(state);
    }
}

bool TutorialDataManager::BeginBlock(const TutorialState& start) {
    const std::vector<const TutorialBlock*> variants = GetBlocks(start.BlockId);
    // An empty location counts as one too: a second variant without a location is refused.
    const auto isThere = [&](const TutorialBlock* other) { return other->PlayerLocation() == start.PlayerLocation; };
    if (std::ranges::any_of(variants, isThere)) {
        Log::Error("{} has the lesson {} twice at one location", GetFileName(), start.BlockId);
        return false;
    }
    // `variants` dates from before the new lesson is added, so it is empty only for an id's first
    // variant. That one alone decides whether the id is listed as FTUE.
    if (variants.empty()) blockIds.push_back(start.BlockId);
    if (variants.empty() && start.IsFTUE) ftueBlockIds.push_back(start.BlockId);
    // Adding at the end of a deque leaves pointers to the earlier lessons valid.
    blocks.push_back({.ID = start.BlockId, .states = {&start}});
    return true;
}

void TutorialDataManager::OnUnload() {
    modules.clear();
    blockIds.clear();
    ftueBlockIds.clear();
    blocks.clear();
}

std::vector<const TutorialBlock*> TutorialDataManager::GetBlocks(std::string_view blockId) const {
    std::vector<const TutorialBlock*> variants;
    for (const TutorialBlock& block : blocks) {
        if (block.ID == blockId) variants.push_back(&block);
    }
    return variants;
}

const TutorialBlock* TutorialDataManager::GetDefaultBlock(std::string_view blockId) const {
    const std::vector<const TutorialBlock*> variants = GetBlocks(blockId);
    for (const TutorialBlock* block : variants) {
        if (block->PlayerLocation().empty()) return block;
    }
    // Two variants for different places give null, since neither is the obvious choice.
    return variants.size() == 1 ? variants.front() : nullptr;
}

const TutorialBlock* TutorialDataManager::GetBlock(const TutorialState& state) const {
    // Steps are compared by address, so a copy of a row is found in no lesson.
    const auto found = std::ranges::find_if(
        blocks, [&](const TutorialBlock& block) { return std::ranges::count(block.states, &state) > 0; });
    return found == blocks.end() ? nullptr : &*found;
}

bool TutorialDataManager::IsEndState(const TutorialState& state) const {
    const TutorialBlock* block = GetBlock(state);
    return block && &block->EndState() == &state;
}
