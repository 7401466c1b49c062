#pragma once

#include "engine/scene/Component.h"
#include "engine/sound/AudioClip.h"

class BoardView;
class Ring;
struct BoardChange;

/// The fight above a board: the player's wrestler lands a blow for every big move, and the level's end decides who
/// cheers.
class RingShow : public Component {
public:
    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnFrame() override;

    /// Each bout has its own pair of wrestlers.
    void BeginBout(size_t bout);
    const std::string& GetHero() const { return hero; }
    /// The last blow; it is over when the winner cheers.
    Routine Finish(bool heroWins);

private:
    void OnShown(const BoardChange& change);

    Ref<BoardView> view;
    Ref<Ring> ring;
    std::vector<std::string> cast;
    AudioClip bellSound;
    AudioClip gaspSound;
    AudioClip cheerSound;

    std::string hero;
    /// The blow that is struck as soon as the ring is free.
    const char* nextBlow = nullptr;
};
