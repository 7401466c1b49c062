#pragma once

#include <string>

class QuestData;
class TutorialRunner;
struct TutorialBlock;

/// The first-time experience: the fixed sequence of lessons that a new player must go through, if the table has any. It
/// leads the player from one to the next.
class FTUEManager {
public:
    /// The quests of the lessons around one; null where there is none.
    struct Quests {
        const QuestData* previous = nullptr;
        const QuestData* current = nullptr;
        const QuestData* next = nullptr;
    };

    explicit FTUEManager(TutorialRunner& runner) : runner(runner) {}

    /// Null when all are complete.
    const TutorialBlock* GetFirstIncompleteBlock() const;
    /// `block` may be null.
    static Quests GetQuests(const TutorialBlock* block);

    /// Starts the next lesson, or else brings the player closer to its place. Tells whether it has started.
    bool TryStart();
    /// Prepares the campaign for the first battle.
    void LoadScene();

private:
    bool LeadToLesson(const TutorialBlock& block);

    TutorialRunner& runner;
};
