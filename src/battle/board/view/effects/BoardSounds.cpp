#include "battle/board/view/effects/BoardSounds.h"

#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/view/BoardView.h"
#include "core/json/FieldReaders.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "resources/audio/SoundEffect.h"

COMPONENT(BoardSounds);

namespace {

constexpr double leastPopGap = 0.03;
constexpr double leastLandingGap = 0.07;
constexpr double leastLineGap = 0.12;
constexpr size_t octaveCount = 2;

void PlayNamed(const JsonObject* keys, std::string_view key) {
    if (keys && keys->contains(key)) PlaySoundEffect(AudioClip::Load(QZUtils::LoadString(*keys, key)));
}

/// True at most once in `gap` seconds.
bool TakeTurn(double& lastTime, double gap) {
    const double now = World::GetClock().GetTime();
    if (now < lastTime + gap) return false;
    lastTime = now;
    return true;
}

}  // namespace

void BoardSounds::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, popSounds, landSound, refusalSound, swapSound, swapBackSound, shuffleSound);
    FIELDS(f, birthSound, lineSound, areaSound, colorSound, rollSound, slamSound);
}

void BoardSounds::OnCreate() {
    view = GetComponent<BoardView>();
    view->shown.Connect(this, &BoardSounds::OnShown);
    view->piecesLanded.Connect(this, &BoardSounds::OnPiecesLanded);
}

void BoardSounds::OnShown(const BoardChange& change) {
    using enum BoardChange::Kind;
    switch (change.kind) {
    case Matched:
        nextNote = static_cast<size_t>(view->GetGame().GetCascadeCount());
        PlayPop();
        break;
    case Appeared:
        if (IsPowerGem(change.look.gemType)) PlaySoundEffect(birthSound);
        break;
    case Destroyed:
    case TileDestroyed:
        PlayPop();
        PlayHit(change);
        break;
    case Damaged:
    case TileDamaged: PlayHit(change); break;
    case Moved: PlayGlide(change); break;
    case Shaken: PlayVariedSoundEffect(refusalSound); break;
    case PowerCharging:
        if (change.effect >= PowerEffectType::ClearColor) PlaySoundEffect(colorSound);
        if (change.effect == PowerEffectType::ClearBoard) PlaySoundEffect(rollSound);
        break;
    case PowerFired: PlayPower(change); break;
    case Effect: PlayNamed(change.look.boardTemplate->FindEffect(change.look.pose), "sound"); break;
    default: break;
    }
}

void BoardSounds::OnPiecesLanded() {
    if (!TakeTurn(lastLandingTime, leastLandingGap)) return;
    PlayVariedSoundEffect(landSound);
}

void BoardSounds::PlayPop() {
    if (!TakeTurn(lastPopTime, leastPopGap)) return;
    const size_t count = popSounds.size();
    // At the top of the scale, the last octave is climbed again.
    const size_t octave = std::min(nextNote / count, octaveCount - 1);
    PlaySoundEffect(popSounds[nextNote++ % count], static_cast<float>(1 << octave));
}

void BoardSounds::PlayHit(const BoardChange& change) {
    if (change.cause != DestroyType::None) PlayNamed(&change.look.boardTemplate->keys, "hitSound");
}

void BoardSounds::PlayGlide(const BoardChange& change) {
    if (change.endTime == change.time) return;
    if (change.motion == BoardChange::Motion::Shuffle) return PlaySoundEffect(shuffleSound);
    PlaySoundEffect(view->GetGame().GetPuzzleState() == PZGame::PuzzleState::InvalidMove_UndoSwap ? swapBackSound
                                                                                                  : swapSound);
}

void BoardSounds::PlayPower(const BoardChange& change) {
    using enum PowerEffectType;
    switch (change.effect) {
    case ClearArea3x3: return PlaySoundEffect(areaSound);
    case ClearArea7x7:
    case ClearBoard: PlaySoundEffect(slamSound); return PlaySoundEffect(areaSound, 0.5f);
    case ClearColor:
    case ColorIntoLineClear:
    case ColorIntoAreaClear: return PlaySoundEffect(birthSound);
    default:
        if (TakeTurn(lastLineTime, leastLineGap)) PlaySoundEffect(lineSound);
    }
}
