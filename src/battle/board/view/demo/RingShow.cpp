#include "battle/board/view/demo/RingShow.h"

#include "battle/board/rules/powers/PowerGems.h"
#include "battle/board/view/BoardView.h"
#include "battle/scene/Ring.h"
#include "battle/scene/RingWrestler.h"
#include "engine/figures/FigureAsset.h"
#include "engine/templates/Fields.h"
#include "resources/audio/QelSoundPlayer.h"

COMPONENT(RingShow);

namespace {

constexpr int smallestPunchedGroup = 4;
constexpr float cheerSeconds = 1.1f;

void Play(const AudioClip& clip) {
    if (const auto player = QelSoundPlayer::Instance()) player->PlayOneShot(clip);
}

bool IsCombination(PowerEffectType effect) {
    return effect > PowerEffectType::ClearArea3x3 && effect != PowerEffectType::ClearColor;
}

}  // namespace

void RingShow::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, view, ring, castFile, cast, bellSound, gaspSound, cheerSound);
}

void RingShow::OnCreate() {
    view->shown.Connect(this, &RingShow::OnShown);
}

std::array<std::string, 2> RingShow::GetPair(size_t bout) const {
    // Each time through the cast, the pairs shift by one.
    const size_t first = 2 * bout + 2 * bout / cast.size();
    return {cast[first % cast.size()], cast[(first + 1) % cast.size()]};
}

void RingShow::BeginBout(size_t bout) {
    nextBlow = nullptr;
    hero = GetPair(bout).front();
    for (const RingSide side : {RingSide::Left, RingSide::Right}) {
        const auto index = static_cast<size_t>(side);
        ring->SetWrestler(side, GetPair(bout)[index]);
        ring->GetWrestler(side).Perform("Guard");
        nextPair[index] = FigureAsset::Load(castFile, GetPair(bout + 1)[index]);
    }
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
    co_await Seconds(cheerSeconds);
}
