#pragma once

#include "engine/scene/Component.h"
#include "engine/sound/AudioClip.h"

class BoardView;
class FigureAsset;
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
    /// The last blow, and the winner's cheer.
    Routine Finish(bool heroWins);

private:
    std::array<std::string, 2> GetPair(size_t bout) const;
    void OnShown(const BoardChange& change);

    Ref<BoardView> view;
    Ref<Ring> ring;
    std::string castFile;
    std::vector<std::string> cast;
    AudioClip bellSound;
    AudioClip gaspSound;
    AudioClip cheerSound;

    std::string hero;
    /// Meshed while this bout lasts.
    std::array<std::shared_ptr<FigureAsset>, 2> nextPair;
    /// The blow that is struck as soon as the ring is free.
    const char* nextBlow = nullptr;
};
