#pragma once

#include "loot/rules/RewardEntry.h"
#include "net/protocol/StoryRecords.h"
#include "net/transport/QZServerOp.h"

class QuestData;
class QuestProgression;

// How far the player is in the story. The server takes the price of a task and gives the reward of a quest; the client
// records either only when the server has accepted it.
namespace StoryProgress {

QuestProgression& Get();

/// Publishes the posts, gives the photos and starts the quests among these ids, which stand between commas. The scenes
/// among them are for `NarrativeQueue`.
void ApplyEvents(std::string_view eventIds);

/// Makes the quest active, with its events, and tells whether it is new to the player.
bool Begin(const QuestData& quest);
/// Hands it in. When the server has accepted that, it is recorded as finished.
OpOf<FinishStoryActionRequest> MakeFinishOp(const QuestData& taskOrQuest);
/// Records a task or a quest as finished, with its events. Nothing happens if it is recorded already.
void Finish(const QuestData& taskOrQuest);
/// What the finished quest has given, from the server's reply. Where that does not say it, the tables do.
std::vector<RewardEntry> ReadPrizes(const QuestData& quest, std::span<const JsonValue> rewards);

}  // namespace StoryProgress
