#include "battle/board/view/demo/DemoGame.h"

#include <fmt/ranges.h>

#include "battle/board/view/BoardView.h"
#include "battle/board/view/demo/DemoPopups.h"
#include "battle/board/view/demo/DemoResultScreen.h"
#include "battle/board/view/demo/RingShow.h"
#include "battle/board/view/hud/Announcer.h"
#include "battle/board/view/hud/GoalCard.h"
#include "battle/board/view/hud/LevelHud.h"
#include "core/text/QelLocalization.h"
#include "core/util/QelRandom.h"
#include "core/util/Strings.h"
#include "engine/app/Application.h"
#include "engine/input/Input.h"
#include "engine/scene/LiveComponents.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "frontend/loading/LoadingScreenController.h"
#include "frontend/loading/SlideShowController.h"
#include "resources/audio/QelMusicController.h"
#include "resources/audio/QelSoundPlayer.h"
#include "resources/loading/IAlertService.h"
#include "ui/framework/screens/UIManager.h"

COMPONENT(DemoGame);

namespace {

constexpr int battlePlayList = 1;
constexpr float announcementSeconds = 1.4f;
constexpr float cashInSeconds = 0.06f;
/// A tap skips the finish in the ring, but not one that was still meant for the board.
constexpr float unskippableSeconds = 0.7f;

const std::vector<DemoBoards::Board>& GetBoards() {
    return WorldService<DemoBoards>().GetAll();
}

std::string GetTextWithNumber(std::string_view key, size_t number) {
    return ReplaceAll(QelLocalization::Get(key), "<number>", std::to_string(number));
}

DemoResultScreen::Result MakeFinale() {
    int stars = 0;
    for (const DemoBoards::Board& board : GetBoards()) stars += board.GetBestStars();
    return {.title = QelLocalization::Get("!!BOARD_FINALE"),
            .picture = "logo",
            .stars = DemoBoards::mostStars,
            .caption = GetTextWithNumber("!!BOARD_ALL_STARS", DemoBoards::mostStars * GetBoards().size()),
            .number = stars,
            .buttonCaption = "!!BOARD_ONCE_MORE"};
}

void ShowAlert(std::string text, Completion closed) {
    Neighbour<IAlertService>().ShowAlert(QelLocalization::Get("!!BOARD_TROUBLE"), std::move(text),
                                         QelLocalization::Get("!!BUTTON_OK"), std::move(closed));
}

void TellOfUnreadableBoards() {
    const std::vector<std::string>& names = WorldService<DemoBoards>().GetUnreadableNames();
    if (names.empty()) return;
    ShowAlert(fmt::format("{}\n{}", QelLocalization::Get("!!BOARD_UNREADABLE"), fmt::join(names, ", ")), {});
}

const char* GetAnnouncement(PZGame::Ending ending) {
    if (ending == PZGame::Ending::Won) return "!!BOARD_GOAL_REACHED";
    return ending == PZGame::Ending::Stuck ? "!!BOARD_STUCK" : "!!BOARD_OUT_OF_MOVES";
}

}  // namespace

void DemoGame::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, stage, view, hud, ringShow, announcer, title, hint, cashSound);
    ACTIONS(f, Start, OnClickPause);
}

void DemoGame::OnFirstFrame() {
    // A loading screen ends its own tips, but a new player comes without one.
    if (!LoadingScreenController::Instance()) SlideShowController::Stop();
    WorldService<DemoBoards>().Refresh();
    Start(firstBoard);
}

void DemoGame::Start(std::string boardName) {
    if (GetBoards().empty()) {
        stage->SetActive(false);
        return ShowAlert(QelLocalization::Get("!!BOARD_NONE"), Completion(this, [](Outcome) { Application::Quit(); }));
    }
    OpenBoard(boardName.empty() ? 0 : WorldService<DemoBoards>().FindIndex(boardName));
    TellOfUnreadableBoards();
}

const DemoBoards::Board& DemoGame::GetBoard() const {
    return GetBoards().at(boardIndex);
}

void DemoGame::OpenBoard(size_t index) {
    playing.Stop();
    finish.Stop();
    cashingIn.Stop();
    boardIndex = index;
    view->Show(GetBoard().MakeGame(QelRandom::GetBits()));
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
    const bool isOver = !view->HasGame() || view->GetGame().GetEnding() != PZGame::Ending::Open;
    if (!isOver) UIManager::Instance()->QueuePush("board_pause", MakeChoiceInfo());
}

bool DemoGame::HasPlayedOut() const {
    if (view->isPaused || view->GetGame().GetEnding() == PZGame::Ending::Open) return false;
    return view->IsSettled() && !hud->IsCollecting();
}

Routine DemoGame::PlayBoard() {
    // Not `Until`: a board takes minutes, and the log need not hear of that.
    while (!HasPlayedOut()) co_await NextFrame();
    const PZGame::Ending ending = view->GetGame().GetEnding();
    const bool isWon = ending == PZGame::Ending::Won;
    announcer->Announce(GetAnnouncement(ending), announcementSeconds);
    finish = StartRoutine(ringShow->Finish(isWon));
    if (isWon) cashingIn = StartRoutine(CashInMoves());
    co_await Seconds(unskippableSeconds);
    co_await Until(
        [this] { return (!finish.IsActive() && !cashingIn.IsActive()) || !GetInput().GetTouches().empty(); });
    isWon ? ShowWin() : ShowLoss();
}

Routine DemoGame::CashInMoves() {
    while (GetBoard().CashInMove(view->GetGame())) {
        if (const auto player = QelSoundPlayer::Instance()) player->PlayOneShot(cashSound);
        co_await Seconds(cashInSeconds);
    }
}

void DemoGame::ShowWin() {
    // Skipping the show costs no points.
    while (GetBoard().CashInMove(view->GetGame())) {
    }
    const DWGameBoard& board = view->GetGame().GetBoard();
    const int stars = std::max(board.GetStarCount(), 1);
    GetBoard().SaveStars(stars);
    const size_t nextIndex = (boardIndex + 1) % GetBoards().size();
    std::deque<DemoResultScreen::Result> results{
        {.title = GetTextWithNumber("!!BOARD_WON", boardIndex + 1),
         .picture = "wrestlers/" + ringShow->GetHero(),
         .stars = stars,
         .caption = "!!BOARD_SCORE",
         .number = board.GetScore(),
         .buttonCaption = nextIndex == 0 ? "!!BOARD_TO_FINALE" : "!!BOARD_NEXT"}};
    if (nextIndex == 0) results.push_back(MakeFinale());
    const Callback<> goOn(this, [this, nextIndex] { OpenBoard(nextIndex); });
    UIManager::Instance()->QueuePush("board_result", ScreenInfo().Add("Results", results).Add("GoOn", goOn));
}

void DemoGame::ShowLoss() {
    QelMusicController::Instance()->PlayVictoryMusic(false);
    const PZGame& game = view->GetGame();
    std::vector<DemoLostPopup::Goal> goals;
    for (int index = 0; index < std::ssize(game.GetBoard().GetGoals()); ++index) {
        goals.push_back({GoalCard::GetPicture(game, index), game.GetBoard().GetRemainingCount(index)});
    }
    const ScreenInfo info = MakeChoiceInfo().Add("Title", GetAnnouncement(game.GetEnding())).Add("Goals", goals);
    UIManager::Instance()->QueuePush("board_lost", info);
}

ScreenInfo DemoGame::MakeChoiceInfo() {
    return ScreenInfo().Add("Board", boardIndex).Add("OpenBoard", Callback<size_t>(this, &DemoGame::OpenBoard));
}
