/*
 * Runs the sequences of a fight one at a time and keeps the ring up to date around them. `Begin`
 * stores a record and starts its routine, `OnFrame` watches for its end, its failure or its
 * deadline, and `Finish` tells what is left and then calls the completion; `Skip` settles the cast
 * before it does so. The wrestlers' state lives in `cast`, which is updated once a frame and shown
 * by the set in the late frame. Teams load in routines of their own, outside the sequences.
 */
#include "battle/fight/scene/WrestlerFightController.h"

#include "battle/fight/scene/RingImpacts.h"
#include "battle/fight/scene/acts/ActLibrary.h"
#include "battle/fight/scene/set/Crowd.h"
#include "battle/fight/scene/set/OSPBattleBGModel.h"
#include "battle/fight/scene/set/RingMat.h"
#include "engine/figures/FigureAsset.h"
#include "engine/rendering/Camera.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "resources/bundles/ODBManager.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/stage/CharacterModelScript.h"
#include "ui/framework/scenes/SceneFlowManager.h"

COMPONENT(WrestlerFightController);

namespace {

/// Guests wait so many seconds for a combination to go on.
constexpr float guestPatience = 0.8f;
constexpr float tensionOfHold = 0.55f;
constexpr float tensionOfVictory = 1;
/// A touch counts within so many screen units of a head, a chest or a hip.
constexpr float touchRadius = 62;
// Points given to others keep this far from the edges of the camera's picture.
constexpr float screenInset = 40;

/// An opponent who looks like one of the user's team wears his other outfit, or the two could not be told apart.
void DressApart(Entrant& opponent, const RingCast::Team& users) {
    // The whole name counts, outfit included, so the same wrestler in two different outfits is no
    // double.
    const auto isDouble = [&](const Ref<WrestlerModel>& user) {
        return user && user->GetEntrant().figure == opponent.figure;
    };
    if (std::ranges::none_of(users.models, isDouble)) return;
    // What follows '#' is the outfit: "A" becomes "A#Gala", and "A#Gala" becomes "A". If the
    // figure file lacks the other one, the opponent stays as he is.
    const size_t outfit = opponent.figure.find('#');
    const std::string other =
        outfit == std::string::npos ? opponent.figure + "#Gala" : opponent.figure.substr(0, outfit);
    if (FigureAsset::LoadFile(std::string(CharacterModelScript::figureFile))->HasFigure(other)) opponent.figure = other;
}

}  // namespace

void WrestlerFightController::Describe(Fields& f) {
    Singleton::Describe(f);
    FIELDS(f, modelTemplate, introTemplate, blows, holds);
}

void WrestlerFightController::OnCreate() {
    Singleton::OnCreate();
    ring = GetComponent<Ring>();
    impacts = GetComponent<RingImpacts>();
    // In a rematch, the same wrestlers stand here again.
    SceneFlowManager::Instance()->leaving.Connect(this, [this](SceneFlowManager::Scene next) {
        if (next == SceneFlowManager::Scene::FrontEnd) UnloadWrestlers();
    });
}

void WrestlerFightController::LoadBattleBG(std::string_view arena, std::string_view screenPicture) {
    ring->LoadArena(arena);
    if (ring->GetArena()) ring->GetArena()->ShowScreens(screenPicture);
}

void WrestlerFightController::LoadTeam(PlayerType side, std::vector<Entrant> team, Completion loaded) {
    const auto index = static_cast<size_t>(side);
    // The old load works on the list that is emptied next, so it has to stop first.
    loading[index].Stop();
    for (const Ref<WrestlerModel>& model : std::exchange(cast.GetTeam(side), {}).models) {
        if (model) Destroy(model->GetObject());
    }
    // A hold and a victory concern both sides, so they end even if only one side is replaced.
    cast.hold.reset();
    cast.winner.reset();
    // The world runs it, because a screen is filled before it is switched on.
    loading[index] = World::StartRoutine(LoadWrestlers(side, std::move(team), std::move(loaded)));
}

Routine WrestlerFightController::LoadWrestlers(PlayerType side, std::vector<Entrant> team, Completion loaded) {
    const Ref<SceneObject> parent = ring->GetSet().wrestlers;
    std::vector<Ref<WrestlerModel>>& models = cast.GetTeam(side).models;
    // All models are made before the first wait. `PlayWave` goes through them as soon as
    // `LoadTeam` returns, so no `co_await` may come before or inside this loop.
    for (Entrant& entrant : team) {
        // With nowhere to put the models or nothing to make them from, the team stays empty and
        // `loaded` is still told.
        if (!parent || !modelTemplate.FindPrototype()) break;
        // This sees only users who are there already, so the user's team has to be loaded first
        // for the outfits to differ.
        if (side == PlayerType::Opponent) DressApart(entrant, cast.GetTeam(PlayerType::User));
        const Ref<WrestlerModel> model = models.emplace_back(modelTemplate.Instantiate(parent));
        model->Init({side, static_cast<int>(models.size()) - 1}, entrant);
        model->GetPerformer().momentReached.Connect(
            this, [this, model](const ActMoment& moment) { OnMoment(model, moment); });
        cast.Settle(*model);
    }
    std::vector<RoutineHandle> packages;
    for (const Ref<WrestlerModel>& model : models) {
        const Entrant& entrant = model->GetEntrant();
        if (!entrant.wrestler) continue;
        // Each wrestler is listed once, however many teams and rematches he appears in, so his
        // packages are let go once.
        if (std::ranges::find(packageUsers, entrant.wrestler, &Entrant::wrestler) == packageUsers.end())
            packageUsers.push_back(entrant);
        packages.push_back(World::StartRoutine(model->LoadPackages()));
    }
    co_await ODBManager::AwaitBriefly(packages);
    ActLibrary::Get().Refresh();
    // A destroyed model counts as ready, and the wait also ends when the controller is switched
    // off; otherwise `loaded` might never be told.
    const auto isReady = [](const Ref<WrestlerModel>& model) { return !model || model->IsReady(); };
    while (IsActiveAndEnabled() && !std::ranges::all_of(models, isReady)) co_await NextFrame();
    loaded.Done();
}

void WrestlerFightController::UnloadWrestlers() {
    // The list is emptied before the loop, so a second call lets go of nothing twice.
    for (const Entrant& entrant : std::exchange(packageUsers, {})) entrant.UnloadPackages();
}

void WrestlerFightController::OnFrame() {
    if (sequence) {
        sequence->secondsLeft -= World::GetClock().GetFrameTime();
        // This is asked before the deadline, so a routine that finishes in the very frame its time
        // runs out still ends normally.
        if (sequence->routine.GetState() == RoutineState::Finished) {
            Finish();
        } else if (!sequence->routine.IsActive() || sequence->secondsLeft <= 0) {
            Log::Warning("{} cuts a sequence short that has failed or is overdue", GetLogName());
            Skip();
        }
    } else if (secondsToNextBlow > 0) {
        // Time runs only between sequences. `Finish` sets 0.8 seconds after a blow whose guests
        // stay, and if no sequence follows by then, they leave.
        secondsToNextBlow -= World::GetClock().GetFrameTime();
        if (secondsToNextBlow <= 0) cast.EndInterlude();
    }
    cast.Update();
}

void WrestlerFightController::OnLateFrame() {
    cast.ForEach([this](WrestlerModel& model) { model.GetPerformer().speed = impacts->GetSpeed(); });
    const Ring::Set& set = ring->GetSet();
    if (!set.root) return;
    cast.Report(set);
    // The user's victory outranks a hold. When the opponent has won and no hold is on, the crowd
    // is calm.
    set.crowd->SetTension(cast.winner == PlayerType::User ? tensionOfVictory : cast.hold ? tensionOfHold : 0);
    if (const Ref<WrestlerModel> marked = reticle ? cast.Find(*reticle) : nullptr)
        set.mat->MarkTarget(marked->GetTransform().GetPosition());
}

void WrestlerFightController::OnDisable() {
    // Its completion is dropped, which lets the waiter go on at a safe point.
    if (sequence) sequence->routine.Stop();
    sequence.reset();
    Destroy(intro);
}

void WrestlerFightController::EndPredecessor(bool isNextBlow) {
    // An answer may begin yet another sequence.
    while (sequence) sequence->isWindingDown ? Finish() : Skip();
    // The guests stay only for another blow. The countdown is cleared after the loop, since
    // `Finish` may just have started it.
    if (!isNextBlow) cast.EndInterlude();
    cast.charging.reset();
    secondsToNextBlow = 0;
    CalmDown();
}

void WrestlerFightController::Begin(Sequence next, Routine routine) {
    // The record comes first because `Skip` needs it: a controller that is switched off runs no
    // routine, yet the hits and the completion still have to be told.
    sequence = std::move(next);
    if (!IsActiveAndEnabled()) return Skip();
    sequence->routine = StartRoutine(AfterThisCall(std::move(routine)));
}

// A listener of the first hit may end the sequence, so its record has to be complete before its routine runs.
Routine WrestlerFightController::AfterThisCall(Routine routine) {
    co_await NextFrame();
    co_await std::move(routine);
}

bool WrestlerFightController::IsPlaying() const {
    return sequence.has_value();
}

void WrestlerFightController::Skip() {
    if (!sequence) return;
    sequence->routine.Stop();
    impacts->Reset();
    cast.EndInterlude();
    isSettling = true;
    // A failure while settling must not keep `Finish` from telling the hits and the completion.
    Guarded(this, "Settling", [this] { cast.Settle(); });
    isSettling = false;
    Finish();
}

void WrestlerFightController::Finish() {
    // There must be a sequence here. Its record is moved out before anybody is told, because a
    // listener or the completion may begin the next one, which writes to `sequence`.
    Sequence ended = *std::exchange(sequence, {});
    ended.routine.Stop();
    secondsToNextBlow = ended.partnersFollow ? guestPatience : 0;
    if (!ended.partnersFollow) cast.EndInterlude();
    CalmDown();
    // Hits that did not land in time are told as one: of 50 damage with 30 told, it carries the
    // remaining 20 beside the full 50.
    if (const std::optional<Hits>& hits = ended.hits)
        hitLanded.Raise(
            {hits->target, hits->damage - hits->told, hits->damage, true, GetScreenPoint(hits->target, "chest")});
    ended.done.Done();
}

void WrestlerFightController::CalmDown() {
    Destroy(intro);
    ring->ShowSpeedLine(Color::Clear());
    ring->DimBackgroundDefeat(false);
    // A victory outranks a hold, and a hold outranks the resting shot.
    if (cast.winner) return SetShot(RingCamera::Shot::Victory, *cast.winner);
    if (cast.hold) return SetShot(RingCamera::Shot::Hold, cast.hold->holder.side);
    SetShot(RingCamera::Shot::Rest);
}

void WrestlerFightController::SetShot(RingCamera::Shot shot, PlayerType lead) {
    if (ring->GetSet().camera) ring->GetSet().camera->SetShot(shot, lead == PlayerType::Opponent);
}

void WrestlerFightController::Cheer() const {
    if (ring->GetSet().crowd) ring->GetSet().crowd->Cheer();
}

// It has no limit of its own; if somebody never gets there, the sequence's deadline ends the wait.
Routine WrestlerFightController::Arrive(RingSeat first, RingSeat second) {
    while (!cast.IsInPlace(first) || !cast.IsInPlace(second)) co_await NextFrame();
}

// The act is taken by value because the routine outlives the call that names it. If the leader is
// missing, it returns at once and the sequence goes on without him. It may run only inside a
// sequence, whose `leader` it sets.
Routine WrestlerFightController::Act(RingSeat leader, std::string act, std::optional<RingSeat> partner) {
    const Ref<WrestlerModel> model = cast.Find(leader);
    if (!model) co_return;
    sequence->leader = model;
    model->Perform(act, partner ? cast.Find(*partner) : nullptr);
    while (model && model->GetPerformer().IsBusy()) co_await NextFrame();
}

void WrestlerFightController::SetChargeTrigger(PlayerType side) {
    // These three own the camera, so a charge that comes in the meantime is dropped, not kept for
    // later.
    if (sequence || cast.hold || cast.winner) return;
    cast.charging = side;
    SetShot(RingCamera::Shot::Charge, side);
}

void WrestlerFightController::SetCondition(RingSeat seat, RingCondition condition) {
    if (const Ref<WrestlerModel> model = cast.Find(seat)) model->condition = condition;
}

void WrestlerFightController::SetPinAlert(std::optional<PlayerType> side) {
    cast.worried = side;
}

void WrestlerFightController::FlashOutline(bool on, PlayerType side) {
    cast.GetTeam(side).isFlashing = on;
}

void WrestlerFightController::ShowTargetReticle(std::optional<RingSeat> seat) {
    reticle = seat;
}

Vec2 WrestlerFightController::ToScreen(Vec3 place) const {
    if (!ring->GetSet().camera) return Vec2(0);
    const Camera& camera = ring->GetSet().camera->GetCamera();
    const Rect inside = camera.GetScreenRect().Grow(-screenInset);
    // Each axis is clamped by itself: if `inside` runs from 40 to 760, then 900 becomes 760 and 10
    // becomes 40.
    return glm::max(glm::min(Vec2(camera.WorldToScreenPoint(place)), inside.GetMax()), inside.min);
}

Vec2 WrestlerFightController::GetScreenPoint(RingSeat seat, std::string_view place) const {
    const Ref<WrestlerModel> model = cast.Find(seat);
    // A missing wrestler, or a place that cannot be found, gives the point where the world's
    // origin is seen.
    Vec3 found(0);
    // A hit has to be told even if the place is unknown.
    if (model) Guarded(this, "Finding a place", [&] { found = model->GetPerformer().GetPlace(place); });
    return ToScreen(found);
}

std::optional<RingSeat> WrestlerFightController::FindWrestlerAt(Vec2 screenPoint) const {
    std::optional<RingSeat> found;
    // The limit shrinks with every match, so the closest place wins: at distances of 50, 30 and 40
    // the second is kept. Exactly 62 is a miss, and of two equal distances the first stays.
    float nearest = touchRadius;
    cast.ForEach([&](const WrestlerModel& model) {
        if (model.IsInDead) return;
        for (const char* place : {"head", "chest", "hips"}) {
            // The point is not clamped as in `ToScreen`, or somebody outside the picture could be
            // touched at its edge.
            const Vec2 seen =
                ring->GetSet().camera->GetCamera().WorldToScreenPoint(model.GetPerformer().GetPlace(place));
            if (glm::distance(seen, screenPoint) >= nearest) continue;
            nearest = glm::distance(seen, screenPoint);
            found = model.seat;
        }
    });
    return found;
}
