#include "battle/board/view/demo/RingShow.h"

#include "battle/board/view/BoardView.h"
#include "battle/rules/PowerGems.h"
#include "battle/scene/Ring.h"
#include "battle/scene/RingWrestler.h"
#include "engine/templates/Fields.h"
#include "resources/audio/QelSoundPlayer.h"

COMPONENT(RingShow);

namespace {

constexpr int smallestPunchedGroup = 4;

void Play(const AudioClip& clip) {
    if (const auto player = QelSoundPlayer::Instance()) player->PlayOneShot(clip);
}

bool IsCombination(PowerEffectType effect) {
    return effect > PowerEffectType::ClearArea3x3 && effect != PowerEffectType::ClearColor;
}

}  // namespace

void RingShow::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, view, ring, cast, bellSound, gaspSound, cheerSound);
}

void RingShow::OnCreate() {
    view->shown.Connect(this, &RingShow::OnShown);
}

void RingShow::BeginBout(size_t bout) {
    nextBlow = nullptr;
    // The second time through the cast, they change sides.
    const size_t first = 2 * bout + 2 * bout / cast.size();
    hero = cast[first % cast.size()];
    ring->SetWrestler(RingSide::Left, hero);
    ring->SetWrestler(RingSide::Right, cast[(first + 1) % cast.size()]);
    for (const RingSide side : {RingSide::Left, RingSide::Right}) ring->GetWrestler(side).Perform("Guard");
    Play(bellSound);
}

void RingShow::OnShown(const BoardChange& change) {
    if (change.kind == BoardChange::Kind::Matched && change.value >= smallestPunchedGroup) {
        nextBlow = PowerGems::GetBornGemType(change.look.gemType, change.value) == GemType::None ? "Punch" : "Hook";
    } else if (change.kind == BoardChange::Kind::PowerFired && IsCombination(change.effect)) {
        nextBlow = "Throw";
        Play(gaspSound);
    } else if (change.kind == BoardChange::Kind::PowerFired && !ring->IsBusy() && !nextBlow) {
        nextBlow = "Kick";
    }
}

void RingShow::OnFrame() {
    if (nextBlow && !ring->IsBusy()) ring->GetWrestler(RingSide::Left).Perform(std::exchange(nextBlow, nullptr));
}

Routine RingShow::Finish(bool heroWins) {
    nextBlow = nullptr;
    const Ref<RingWrestler> winner = ring->GetWrestler(heroWins ? RingSide::Left : RingSide::Right);
    const Ref<RingWrestler> loser = ring->GetWrestler(heroWins ? RingSide::Right : RingSide::Left);
    co_await Until([this] { return !ring->IsBusy(); });
    winner->Perform("Kick");
    co_await Until([winner] { return !winner->IsBusy(); });
    winner->Perform("Victory");
    loser->Perform("Defeat");
    Play(heroWins ? cheerSound : gaspSound);
}
