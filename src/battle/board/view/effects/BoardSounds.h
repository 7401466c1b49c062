#pragma once

#include "engine/scene/Component.h"
#include "engine/sound/AudioClip.h"

class BoardView;
struct BoardChange;

/// The sound of a board, as the `BoardView` beside it tells. Within a move the pops climb the scale.
class BoardSounds : public Component {
public:
    void Describe(Fields& f) override;
    void OnCreate() override;

private:
    void OnShown(const BoardChange& change);
    void OnPiecesLanded();
    void PlayPop();
    void PlayHit(const BoardChange& change);
    void PlayGlide(const BoardChange& change);
    void PlayPower(const BoardChange& change);

    /// The notes of one octave, from the lowest.
    std::vector<AudioClip> popSounds;
    AudioClip landSound;
    AudioClip refusalSound;
    AudioClip swapSound;
    AudioClip swapBackSound;
    AudioClip shuffleSound;
    AudioClip birthSound;
    AudioClip lineSound;
    AudioClip areaSound;
    AudioClip colorSound;
    AudioClip rollSound;
    AudioClip slamSound;

    Ref<BoardView> view;
    size_t nextNote = 0;
    double lastPopTime = 0;
    double lastLandingTime = 0;
    double lastLineTime = 0;
};
