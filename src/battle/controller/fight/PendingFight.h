#pragma once

class QuestData;
struct FightSetup;

/// Reads the fight that the screens have put into `PlayerInfoScript::StateData`.
namespace PendingFight {

/// At the player's difficulty. It is null for a fight without a quest.
const QuestData* FindQuest();
/// The first wave is the one that the player was shown; the quest makes the others.
FightSetup MakeSetup();

}  // namespace PendingFight
