#pragma once

#include <array>
#include <memory>
#include <optional>
#include <set>

#include "battle/fight/rules/FightStage.h"
#include "battle/fight/scene/RingShows.h"
#include "core/Singleton.h"
#include "engine/base/Callback.h"
#include "engine/base/Event.h"
#include "engine/sound/AudioClip.h"
#include "engine/templates/TemplateRef.h"

class AbilityData;
class BattleHudAbilityEffectsController;
class BattleHudController;
class BattleHudVFXController;
class BattleMessagesController;
class BoardView;
class DamageIndicator;
class FightDirector;
class MoveTray;
class WrestlerFightController;
struct BoardChange;

/// The stage of a fight, and the root of the template battle/fight-stage. It turns each of the director's records into
/// a short sequence for ring, HUD, move tray and board; docs/fight-hud.md lists them.
///
/// One sequence runs at a time. It is answered however it ends: played out, skipped by a tap, failed, or cut off at its
/// deadline. The bars then show what the record says.
class FightShow : public Singleton<FightShow>, public FightStage {
public:
    struct Options {
        /// A quest's `BattleBG`, and its league's `Arena` picture.
        std::string arena = {};
        std::string screenPicture = {};
        enum class Entrance { None, Brief, Full } entrance = Entrance::Full;
        /// A league's boss defends its belt.
        bool isForTitle = false;
        /// A fight of the tutorial has no pause plate.
        bool canPause = true;
        /// Called once the first wrestlers are loaded, to uncover the scene. The show goes on at its answer.
        Callback<Completion> uncover = {};
    };

    /// The pause plate is there from the entrance's end until the fight is decided.
    Event<> pauseTapped;
    /// The plate below a side's partners was tapped in the player's turn.
    Event<PlayerType> teamTapped;
    /// The director waits for `Revive` or `DeclineRevival`.
    Event<> revivalOffered;
    /// The last record has come, and its show begins. The director's `IsOver` tells when that has ended.
    Event<const EndRecord&> decided;

    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnFrame() override;
    void OnRemove() override;

    /// Shows the board and starts the director on this stage. Its owner calls `Update` every frame.
    void Begin(std::shared_ptr<FightDirector> director, Options newOptions);
    /// Null before `Begin`.
    const std::shared_ptr<FightDirector>& GetFight() const { return fight; }
    /// The move that is being shown; null at any other time.
    const MoveRecord* GetShownMove() const { return shownMove; }
    /// False if a damaged template has cost the fight its board.
    bool HasBoard() const;
    /// False while something is shown, and for a moment after a tap has skipped it.
    bool AcceptsTaps() const;
    /// Takes the running sequence to its end.
    void Skip();
    /// Shows a cover without a count, from which the other side gets up again. It throws unless the player may tap a
    /// group.
    void TriggerLadderSequence(PlayerType attacker);
    /// Has the player's wrestler in the ring perform a blow, a throw or an act of his own. It throws in the same cases.
    void ShowAct(std::string act);

    void ShowWave(const WaveRecord& wave, Completion done) override;
    void ShowWaveCleared(const WaveRecord& wave, Completion done) override;
    void ShowTurn(const TurnRecord& turn, Completion done) override;
    void ShowPrompt(const FightPrompt& prompt, Completion done) override;
    void ShowComputerTap(const ComputerTapRecord& tap, Completion done) override;
    void ShowHaul(const HaulRecord& haul, Completion done) override;
    void ShowBlow(const BlowRecord& blow, Completion done) override;
    void ShowMove(const MoveRecord& move, Completion done) override;
    void ShowHealth(const HealthRecord& health, Completion done) override;
    void ShowMeters(const MeterRecord& meters, Completion done) override;
    void ShowStatus(const StatusRecord& status, Completion done) override;
    void ShowStamps(const MoveStamps& stamps, Completion done) override;
    void ShowMeterFlight(const MeterFlight& flight, Completion done) override;
    void ShowComputerPick(const MoveSelection& selection, Completion done) override;
    void ShowPinMeter(const PinMeterRecord& meter, Completion done) override;
    void ShowPin(const PinRecord& pin, Completion done) override;
    void ShowHold(const HoldRecord& hold, Completion done) override;
    void ShowTag(const TagRecord& tag, Completion done) override;
    void ShowElimination(const EliminationRecord& fall, Completion done) override;
    void ShowRevival(const HealthChange& health, Completion done) override;
    void ShowLineUp(const LineUpRecord& lineUp, Completion done) override;
    void ShowEnd(const EndRecord& end, Completion done) override;

private:
    /// A change of health that waits for the ring's hits.
    struct Landing {
        HealthChange change;
        std::string reason;
        float fontSize = 0;
        Ref<DamageIndicator> number = {};
    };

    static RingSeat GetSeat(const PlayerState& player);
    static std::string GetName(const PlayerState& player);

    // FightShow.cpp runs the sequences.
    void ConnectParts();
    void Play(Routine show, Completion done, float deadline = usualDeadline);
    void Finish();
    /// An arrow points at whose turn it is while the ring rests.
    void PlaceTurnMark();
    void OnClickSkip();
    /// These three end early when the sequence is skipped.
    Routine Pause(float seconds);
    Routine AwaitRing();
    Routine AwaitHeadlines();

    // FightShow.Turns.cpp has waves, turns, tags and the end.
    Routine PlayFirstWave(WaveRecord wave);
    Routine PlayLaterWave(WaveRecord wave);
    Routine PlayWaveCleared(WaveRecord wave);
    Routine PlayTurn(TurnRecord turn);
    Routine PlayComputerTap(CellSet group);
    Routine PlayTag(TagRecord tag);
    Routine PlayElimination(EliminationRecord fall);
    Routine PlayRevival(HealthChange health);
    Routine PlayLineUp();
    Routine LoadTeam(PlayerType side);
    Routine PlayEnd(EndRecord end);
    std::vector<Entrant> GetEntrants(PlayerType side) const;
    void ShowTurnLine();
    std::string_view GetTurnKey() const;
    void OnBoardChange(const BoardChange& change);

    // FightShow.Attacks.cpp has blows, moves and health.
    Routine PlayHaul(HaulRecord haul);
    Routine PlayBlow(BlowRecord blow);
    Routine PlayMove(MoveRecord move);
    /// A passive that the player knows by now gets a notice in place of its card.
    Routine PlayKnownPassive(MoveRecord move);
    Routine PlayStatus(StatusRecord status);
    Routine PlayStamps(MoveStamps stamps);
    Routine PlayComputerPick(MoveSelection selection);
    Routine PlayHealthChange(HealthRecord health);
    /// Damage that a move's script deals is struck by the move's owner, if he is free to.
    void StrikeForScript(const HealthRecord& health);
    void ActOut(const MoveRecord& move);
    void ShowLoot(int lootGemCount);
    void Expect(const HealthChange& change, std::string reason, bool isBoosted = false);
    void OnHitLanded(const RingHit& hit);
    void Land(int amountSoFar);
    Ref<DamageIndicator> SpawnNumber(const Landing& landed) const;
    void ShowCondition(const PlayerState& player);

    // FightShow.Holds.cpp has the pin meter, pins and holds.
    Routine PlayPinMeter(PinMeterRecord meter);
    Routine PlayPin(PinRecord pin);
    void ExpectCalm() const;
    Routine PlayLadderSequence(PlayerType attacker);
    Routine PlayAct(std::string act);
    Routine PlayHold(HoldRecord hold);
    /// The rules begin the pin only once the move has finished its work on the board.
    void CoverAtOnce(PlayerType side);
    /// A blow would interrupt a wrestler who is still on his way to the cover.
    Routine AwaitCover();
    void BeginHold(RingHold kind, const PlayerState& holder, const PlayerState& held, std::string_view act = {});
    void EndHold();

    static constexpr float usualDeadline = 12;

    Ref<WrestlerFightController> ring;
    Ref<BoardView> view;
    Ref<MoveTray> tray;
    Ref<BattleHudVFXController> boardEffects;
    Ref<BattleHudAbilityEffectsController> stampEffects;
    /// These two are made when the stage is, so that a fight can be played to its end without them.
    TemplateRef<BattleHudController> hudTemplate;
    TemplateRef<BattleMessagesController> messagesTemplate;
    TemplateRef<> turnMarkTemplate;
    Ref<SceneObject> skipArea, skipHint;
    /// In the order of the sides.
    std::array<AudioClip, 2> turnSounds;
    AudioClip criticalSound;

    Ref<BattleHudController> hud;
    Ref<BattleMessagesController> messages;
    /// It moves all the time, and stands outside the stage so that this need not be drawn anew with it.
    Ref<SceneObject> turnMark;
    std::shared_ptr<FightDirector> fight;
    Options options;

    RoutineHandle sequence;
    Completion answer;
    double startTime = 0;
    double endTime = 0;
    bool isSkipping = false;
    /// The player has tapped in the opponent's turn, and sees no more of it.
    bool isTurnSkipped = false;
    /// The tap that skips a show is often followed by another, which must not spend the player's turn.
    bool hasTappedToSkip = false;
    double tapsIgnoredUntil = 0;
    std::optional<Landing> landing;
    Hold hiddenOpponents;

    /// Its number is 0 before the first.
    TurnRecord shownTurn{.number = 0};
    FightPrompt shownPrompt = FightPrompt::None;
    std::optional<RingHold> runningHold;
    /// A finisher's victim is being covered in the ring, while the move still has work to do on the board.
    bool isCovering = false;
    int shownLootGemCount = 0;
    /// The passives and the computer's moves whose cards the player has had time to read.
    std::set<const AbilityData*> explainedMoves;
    /// The record lives until its answer.
    const MoveRecord* shownMove = nullptr;
    bool hasPlayerUsedMove = false;
    bool hasExplainedWildCards = false;
    /// The owner of the latest move has acted it out on his target.
    bool hasMoveStruck = false;
    /// Only the first of the computer's moves in a turn shows its stamps.
    bool hasComputerUsedMove = false;
    bool showsStamps = true;
};
