#pragma once

#include <map>
#include <span>

#include "battle/IBattle.h"
#include "battle/fight/rules/combat/GameState.h"
#include "core/Singleton.h"
#include "engine/base/Event.h"

class BoardView;
class CurrencyData;
class LevelData;
class LevelRun;
class PZGame;
class StartHandshake;
class WrestlerItem;
struct BoardChange;
struct BuyMoveBonusEntry;
struct EndLevelRequest;
struct LevelEndedMessage;
struct LevelRewards;
struct PreGameBoosts;

/// Leads one battle from its loading to its result, and is gone with the battle scene. The rules of a level are its
/// `LevelRun`; this connects them to the profile, the server and the screens. See docs/levels.md.
class GRGame : public Singleton<GRGame>, public IBattle {
public:
    GameEndType gameEndType = GameEndType::none;
    /// How often the player has bought moves in this battle.
    int Continues = 0;
    /// A trial lends the superstar, so the level costs no heart.
    bool HeartUseDisabled = false;
    /// The start took a heart, which only a win brings back.
    bool hasTakenHeart = false;
    /// The wins in a row with which the player came into this level.
    int WinStreakAtStartOfLevel = 0;
    /// What was bought during this battle, by the id of the booster's trigger script.
    std::map<std::string, int> powerupBuyTally;

    void Describe(Fields& f) override;
    void OnFirstFrame() override;
    void OnFrame() override;

    // Until the level has loaded, pointers are null, lists empty and counts 0.
    bool HasLevel() const { return run != nullptr; }
    /// Both need a level.
    LevelRun& GetRun() const { return *run; }
    PZGame& GetGame() const;
    const LevelData* GetLevelData() const { return levelData; }
    /// The superstar who plays the level.
    const WrestlerItem* GetWrestler() const { return wrestler.get(); }
    /// It is -1 without a limit.
    int GetMovesLeft() const;
    int GetStarsToReward() const;
    /// Returns places in the level's spawn items, in the order of their collection.
    std::span<const int> CollectedSpawnItemIndices() const;

    // These tell where the battle stands.
    GameState GetCurrentGameState() const;
    /// It is true from the moment when the board is filled.
    bool IsInBattle() const;
    bool Won() const { return gameEndType == GameEndType::win; }
    bool InBonusStage() const;
    /// The player may move, or unless `ignoreAbility`, is asked to choose a cell for a booster.
    bool CanAcceptUserInput(bool ignoreAbility = false) const;

    // The player does these during a level.
    /// Fires the superstar's power, and tells whether it could be fired.
    bool CheckForPowerUsage();
    /// `boosterId` is that of a consumable, or while those are switched off, of a power-up.
    void UsePowerup(std::string boosterId);
    /// The store has sold this during the battle.
    void BoughtPowerup(const CurrencyData& currency, int amount);
    /// Skips the rest of the bonus stage.
    void BackgroundClicked();
    /// Blocks input until the server has answered. `continued` is done when the level goes on, and fails otherwise.
    /// `usedIAP` tells the analytics that the player had to buy the currency first.
    void BuyLevelMoves(bool usedIAP, Completion continued);
    /// Goes on after the last move with these many more.
    void ContinueGame(int moves, const BuyMoveBonusEntry& bonus);
    /// Ends the level as lost; only the first call counts. The defeat screen follows, or after a restart the
    /// pre-battle popup. `none` keeps the ending that the level has, which is `quit` while it is still open.
    void UpdateServerWithEndLevelLoss(GameEndType endingType);

    /// Developers and plays use these two. They work only in the player's turn.
    void CheatWinGame();
    void CheatLoseGame();

    // These lead on after a level.
    /// Opens the pre-battle popup of the level that is next, or the screen that says that there is none.
    void ProceedToNextLevelPreMatch(bool isTryingAgain);
    /// Fades to black and leaves a victory for the front end.
    void OnExitCallback();
    static void GameOver_NoMoreLevels();

    // These change the scene.
    /// Loads the battle scene anew for the pending battle, and shows the old scene for at least `minLoadSecs`.
    static void LoadBattleScene(float minLoadSecs = 0);
    static void ContinueToNextLevel() { LoadBattleScene(); }
    static void LoadFrontEndScene();
    static void ExitToFrontEndScene(bool fromVictory);
    /// Fades to black first.
    static void GoBackToFrontEnd();

    int GetLevelIndex() const override;
    std::string GetCurrentWrestlerName() const override;
    float GetScoreMultiplier() const override;
    float GetPowerBoostAmount() const override;

private:
    // GRGame.cpp
    void TrackBoardAction(const BoardChange& change);

    // GRGame.Start.cpp
    Routine Start();
    bool SetUpLevel();
    Routine AskServer();
    void OnStartRefused(int errorCode);
    Routine LoadPictures();
    Routine Introduce();
    PreGameBoosts TakePreGameBoosts();

    // GRGame.Result.cpp
    void FollowRun();
    Routine WaitUntilBoardRests();
    Routine Win();
    Routine Lose();
    Routine ShowDefeat();
    Routine RevealKeptShards();
    Routine PayForMoves(bool usedIAP, Completion continued);
    void AdvanceLevel();
    EndLevelRequest MakeReport() const;
    Routine ReportEnd();
    void OnReportAnswered(const LevelEndedMessage& answer);
    void OnReportRefused(int errorCode);

    Ref<BoardView> view;

    /// It stays `Turn` for as long as the run is played; the run's phase then tells more.
    GameState gameState = GameState::None;
    const LevelData* levelData = nullptr;
    std::shared_ptr<const WrestlerItem> wrestler;
    std::shared_ptr<LevelRun> run;
    /// A practice board has none, and the server never hears of it.
    std::shared_ptr<StartHandshake> handshake;
    /// Whatever leads the battle on: its start, or its win or loss.
    RoutineHandle leading;
    RoutineHandle buyingMoves;
    /// The gem that was tapped last without a match. Whoever taps it again has not missed again.
    int missedPiece = 0;
    bool isEndReported = false;
    /// What the server has granted at the end; null until it has answered.
    std::shared_ptr<const LevelRewards> rewards;
};
