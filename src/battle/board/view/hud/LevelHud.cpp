#include "battle/board/view/hud/LevelHud.h"

#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/view/BoardView.h"
#include "battle/board/view/effects/Flight.h"
#include "battle/board/view/hud/Announcer.h"
#include "battle/board/view/hud/GoalCard.h"
#include "battle/board/view/marks/HudFlights.h"
#include "battle/hud/ScoreBar.h"
#include "core/json/FieldReaders.h"
#include "core/params/MiscParams.h"
#include "core/util/QelRandom.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "resources/audio/QelSoundPlayer.h"

COMPONENT(LevelHud);

namespace {

constexpr float flightSeconds = 0.45f;
/// Pieces of one move arrive one after the other.
constexpr float flightStagger = 0.035f;
constexpr int mostStaggered = 12;
constexpr Vec2 flightBend{-170, -130};
constexpr float flightSize = 56;
constexpr float bendScatter = 50;

}  // namespace

void LevelHud::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, view, medal, moves, lowMovesColor, scoreBar, announcer, cardList, flightLayer);
    FIELDS(f, cardTemplate, flightTemplate, arrivalSound, goalSound);
}

void LevelHud::OnCreate() {
    usualMovesColor = moves->GetColor();
    view->GetComponent<HudFlights>()->moveCounter = medal;
    view->gameChanged.Connect(this, &LevelHud::OnGameChanged);
    view->shown.Connect(this, &LevelHud::OnShown);
}

void LevelHud::OnGameChanged() {
    const PZGame& game = view->GetGame();
    flightLayer->DestroyChildren();
    cardList->DestroyChildren();
    announcer->Hide();
    scoreBar->Begin(game.GetBoard().GetStarScores(), false);
    medal->GetObject().SetActive(game.GetMovesLeft() >= 0);
    shownMoves.reset();
    goals.clear();
    for (int index = 0; game.GetLevel().useGoals && index < std::ssize(game.GetBoard().GetGoals()); ++index) {
        goals.push_back({cardTemplate.Instantiate(cardList)});
        goals.back().card->SetPicture(GoalCard::GetPicture(game, index));
    }
}

void LevelHud::OnLateFrame() {
    if (!view->HasGame()) return;
    scoreBar->SetScore(view->GetGame().GetBoard().GetScore());
    ShowMoves();
    ShowGoals();
}

bool LevelHud::IsCollecting() const {
    return std::ranges::any_of(goals, [](const Goal& goal) { return goal.piecesInFlight > 0; });
}

void LevelHud::OnShown(const BoardChange& change) {
    using enum BoardChange::Kind;
    if (change.kind == Collected && change.value >= 0 && change.value < std::ssize(goals)) Collect(change);
    if (change.kind == ShuffleAnnounced) {
        announcer->Announce("!!BOARD_SHUFFLE", static_cast<float>(change.endTime - change.time));
    }
}

void LevelHud::Collect(const BoardChange& change) {
    Goal& goal = goals[change.value];
    const BoardTemplate& form = *change.look.form;
    const SpritePtr sprite = Sprite::Load(QZUtils::LoadString(form.keys, "goalPicture", form.GetPicture(change.look)));
    const Flight::Course course{
        .from = view->GetWorldPoint(BoardGeometry::GetPlace(change.from), &form),
        .to = goal.card->GetTarget(),
        .bend = flightBend + Vec2(QelRandom::GetValue(-bendScatter, bendScatter), 0),
        .seconds = flightSeconds + flightStagger * static_cast<float>(std::min(goal.piecesInFlight, mostStaggered)),
        .acceleration = 1.3f,
        .size = Vec2(flightSize),
        .endScale = 0.8f};
    ++goal.piecesInFlight;
    flightTemplate.Instantiate(flightLayer)->Launch(sprite, course, {this, [this, index = change.value] {
                                                                         OnPieceArrived(index);
                                                                     }});
}

void LevelHud::OnPieceArrived(int goalIndex) {
    Goal& goal = goals[goalIndex];
    --goal.piecesInFlight;
    const bool completes = goal.card->GetRemaining() == 1;
    goal.card->SetRemaining(goal.card->GetRemaining() - 1);
    goal.card->SetPicture(GoalCard::GetPicture(view->GetGame(), goalIndex));
    goal.card->Bump();
    if (const auto player = QelSoundPlayer::Instance()) player->PlayOneShot(completes ? goalSound : arrivalSound);
}

void LevelHud::ShowMoves() {
    const double now = World::GetClock().GetTime();
    medal->SetLocalScale(Vec3(medalGesture.GetPose(now).scale, 1));
    const int movesLeft = view->GetGame().GetMovesLeft();
    if (std::exchange(shownMoves, movesLeft) == movesLeft) return;
    const bool isLow = movesLeft <= MiscParams::LowMoveValue();
    const bool isWon = view->GetGame().GetEnding() == PZGame::Ending::Won;
    moves->SetText(std::to_string(movesLeft));
    moves->SetColor(isLow && !isWon ? lowMovesColor : usualMovesColor);
    if (isLow || isWon) medalGesture = Gesture::Start(Gesture::Kind::Bump, now);
}

// Not all that moves a goal on flies to it: points do not, nor does what spreads over the board.
void LevelHud::ShowGoals() {
    if (!view->IsUpToDate()) return;
    const DWGameBoard& board = view->GetGame().GetBoard();
    for (int index = 0; index < std::ssize(goals); ++index) {
        if (goals[index].piecesInFlight == 0) goals[index].card->SetRemaining(board.GetRemainingCount(index));
    }
}
