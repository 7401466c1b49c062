#include "battle/board/view/demo/DemoGame.h"

#include "battle/board/view/BoardView.h"
#include "battle/board/view/demo/DemoResultScreen.h"
#include "battle/board/view/demo/RingShow.h"
#include "battle/board/view/hud/Announcer.h"
#include "battle/board/view/hud/LevelHud.h"
#include "core/text/QelLocalization.h"
#include "core/util/Strings.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "resources/audio/QelMusicController.h"
#include "ui/framework/screens/UIManager.h"

COMPONENT(DemoGame);

namespace {

constexpr int battlePlayList = 1;
constexpr float announcementSeconds = 1.4f;
/// From the last blow until the result is shown.
constexpr float cheerSeconds = 0.9f;

const std::vector<DemoBoards::Board>& GetBoards() {
    return WorldService<DemoBoards>().GetAll();
}

std::string GetTextWithNumber(std::string_view key, size_t number) {
    return ReplaceAll(QelLocalization::Get(key), "<number>", std::to_string(number));
}

const char* GetAnnouncement(PZGame::Ending ending) {
    if (ending == PZGame::Ending::Won) return "!!BOARD_GOAL_REACHED";
    return ending == PZGame::Ending::Stuck ? "!!BOARD_STUCK" : "!!BOARD_OUT_OF_MOVES";
}

}  // namespace

void DemoGame::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, view, hud, ringShow, announcer, title, hint);
    ACTIONS(f, OnClickPause);
}

void DemoGame::Start(std::string_view boardName, uint64_t firstSeed) {
    nextSeed = firstSeed;
    const auto found = std::ranges::find(GetBoards(), boardName, &DemoBoards::Board::name);
    OpenBoard(found == GetBoards().end() ? 0 : static_cast<size_t>(found - GetBoards().begin()));
}

const DemoBoards::Board& DemoGame::GetBoard() const {
    return GetBoards().at(boardIndex);
}

void DemoGame::OpenBoard(size_t index) {
    playing.Stop();
    boardIndex = index;
    view->Show(GetBoard().MakeGame(nextSeed++));
    title->SetText(fmt::format("<color=gold>{}</color>  {}", index + 1, QelLocalization::Get(GetBoard().GetTitle())));
    hint->SetTemplateText(GetBoard().GetHint());
    ringShow->BeginBout(index);
    QelMusicController::Instance()->StartPlayListMusic(battlePlayList, false);
    playing = StartRoutine(PlayBoard());
}

void DemoGame::OnFrame() {
    view->isPaused = UIManager::Instance()->GetScreenCount() > 0;
}

void DemoGame::OnClickPause() {
    const bool isOver = view->GetGame().GetEnding() != PZGame::Ending::Open;
    if (!isOver) UIManager::Instance()->QueuePush("board_pause", MakeChoiceInfo());
}

Routine DemoGame::PlayBoard() {
    while (view->GetGame().GetEnding() == PZGame::Ending::Open || !view->IsSettled() || hud->IsCollecting()) {
        co_await NextFrame();
    }
    const PZGame::Ending ending = view->GetGame().GetEnding();
    const bool isWon = ending == PZGame::Ending::Won;
    announcer->Announce(GetAnnouncement(ending), announcementSeconds);
    co_await ringShow->Finish(isWon);
    co_await Seconds(cheerSeconds);
    QelMusicController::Instance()->PlayVictoryMusic(isWon);
    isWon ? ShowWin() : ShowLoss();
}

void DemoGame::ShowWin() {
    const DWGameBoard& board = view->GetGame().GetBoard();
    const int stars = std::max(board.GetStarCount(), 1);
    GetBoard().SaveStars(stars);
    const bool isLast = boardIndex + 1 == GetBoards().size();
    const DemoResultScreen::Result result{
        .title = GetTextWithNumber("!!BOARD_WON", boardIndex + 1),
        .picture = "wrestlers/" + ringShow->GetHero(),
        .stars = stars,
        .caption = "!!BOARD_SCORE",
        .number = board.GetScore(),
        .buttonCaption = isLast ? "!!BOARD_TO_FINALE" : "!!BOARD_NEXT",
        .goOn = {this, [this, isLast] { isLast ? ShowFinale() : OpenBoard(boardIndex + 1); }}};
    UIManager::Instance()->QueuePush("board_result", ScreenInfo().Add("Result", result));
}

void DemoGame::ShowFinale() {
    int stars = 0;
    for (const DemoBoards::Board& board : GetBoards()) stars += board.GetBestStars();
    const DemoResultScreen::Result result{
        .title = QelLocalization::Get("!!BOARD_FINALE"),
        .picture = "logo",
        .stars = DemoBoards::mostStars,
        .caption = GetTextWithNumber("!!BOARD_ALL_STARS", DemoBoards::mostStars * GetBoards().size()),
        .number = stars,
        .buttonCaption = "!!BOARD_ONCE_MORE",
        .goOn = {this, [this] { OpenBoard(0); }}};
    QelMusicController::Instance()->PlayVictoryMusic(true);
    UIManager::Instance()->QueuePush("board_result", ScreenInfo().Add("Result", result));
}

void DemoGame::ShowLoss() {
    ScreenInfo info = MakeChoiceInfo();
    info.Add("Title", GetAnnouncement(view->GetGame().GetEnding())).Add("View", view);
    UIManager::Instance()->QueuePush("board_lost", info);
}

ScreenInfo DemoGame::MakeChoiceInfo() {
    return ScreenInfo().Add("Board", boardIndex).Add("OpenBoard", Callback<size_t>(this, &DemoGame::OpenBoard));
}
