#pragma once

#include <optional>

#include "battle/fight/scene/RingCast.h"
#include "battle/fight/scene/set/RingCamera.h"
#include "core/Singleton.h"
#include "engine/base/Event.h"

class RingImpacts;

/// Shows a fight in the ring: the template battle/fight-ring, in a box that is wider than high. One wrestler of each
/// side stands in the ring and his partners wait on the apron. It decides nothing.
///
/// Whatever takes a `Completion` is a sequence. Only one runs at a time, so a new one skips its predecessor. Each ends
/// by its deadline, having told all its hits, whatever model, act or template is missing.
class WrestlerFightController : public Singleton<WrestlerFightController> {
public:
    /// It comes after the `Ring` beside it and the wrestlers, and before the camera.
    static constexpr int executionOrder = 2;

    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnFrame() override;
    void OnLateFrame() override;
    void OnDisable() override;

    /// Sets up a quest's `BattleBG` and its league's `Arena` picture. An unknown or empty name gives the default.
    void LoadBattleBG(std::string_view arena, std::string_view screenPicture = {});
    /// Replaces a side's models; the first stands in the ring. `loaded` is no sequence, so both sides may load at once.
    void LoadTeam(PlayerType side, std::vector<Entrant> team, Completion loaded = {});

    /// Presents both teams on a panel of its own, which covers the whole screen. The brief entrance only flies in from
    /// the hall.
    void PlayEntrance(bool isBrief, Completion done);
    /// A partner runs in for his blow or to take one, and goes back. During a hold, the holder tightens it instead.
    void PlayDamageSequence(RingAttack attack, Completion done);
    /// Shows a move or a passive that strikes nobody. It tells no hit.
    void PlayAbilitySequence(RingSeat performer, std::string act, Completion done);
    /// Shows damage that no blow brought, such as a status effect's, as one hit.
    void PlayHitReaction(RingSeat target, int damage, bool eliminates, Completion done);
    void PlayTag(RingSeat incoming, Completion done);

    /// The two stay in the hold until `PlayHoldBreak`, `PlayHoldWon` or an elimination. `act` is the `AnimTrigger` of a
    /// submission's move.
    void PlayHold(RingHold kind, RingSeat holder, RingSeat held, Completion done, std::string_view act = {});
    /// The referee counts, or the held one struggles for a turn.
    void PlayHoldCount(int count, Completion done);
    /// The held one kicks out or escapes.
    void PlayHoldBreak(Completion done);
    /// The held one is counted out or taps out, and stays down for his elimination.
    void PlayHoldWon(Completion done);

    /// He leaves. If he stood in the ring, the partner with the index `successor` takes his place; -1 is nobody. With
    /// his own index he stays there, on the mat.
    void PlayCharacterEliminated(RingSeat loser, int successor, Completion done);
    /// He comes back: into the ring if nobody of his side is there, else onto the apron.
    void PlayerResurrect(RingSeat revived, Completion done);
    /// Loads the opponents of a wave, counted from 0, and brings them in.
    void PlayWave(int wave, std::vector<Entrant> opponents, Completion done);
    /// The celebration goes on after `done`.
    void StartVictoryDefeatAnimation(PlayerType winner, Completion done);

    bool IsPlaying() const;
    /// Ends the running sequence at once: its remaining hits are told, and everybody is where it would have left him.
    void Skip();

    /// The side's wrestler winds up and the other braces himself, until the next sequence.
    void SetChargeTrigger(PlayerType side);
    void SetCondition(RingSeat seat, RingCondition condition);
    /// The wrestler of a side that is close to being pinned looks worried. None ends that.
    void SetPinAlert(std::optional<PlayerType> side);
    /// The outline of the side's wrestler in the ring pulses red.
    void FlashOutline(bool on, PlayerType side);
    /// Marks the mat under a wrestler. None hides the mark.
    void ShowTargetReticle(std::optional<RingSeat> seat);

    /// A screen point inside the ring's box. `place` is "head", "chest", "hips" or another place of the acts.
    Vec2 GetScreenPoint(RingSeat seat, std::string_view place = "head") const;
    /// The wrestler who is seen at a screen point.
    std::optional<RingSeat> FindWrestlerAt(Vec2 screenPoint) const;

    Event<const RingHit&> hitLanded;

private:
    /// Lets go of the packages of all who were loaded.
    void UnloadWrestlers();

    /// The damage that a sequence has to tell.
    struct Hits {
        RingSeat target;
        int damage = 0;
        bool eliminates = false;
        int told = 0;
    };
    struct Sequence {
        Completion done;
        float secondsLeft = 0;
        /// It is reset by the last hit.
        std::optional<Hits> hits{};
        /// Only his act's moments count as hits.
        Ref<WrestlerModel> leader{};
        /// The act's last hit, once it has landed, and how many more like it his weapon brings.
        std::optional<ActMoment> lastHit{};
        int repeats = 0;
        /// Nothing but the wrestlers' recovery is left, which goes on by itself.
        bool isWindingDown = false;
        /// The guests stay when it ends.
        bool partnersFollow = false;
        RoutineHandle routine{};
    };

    /// The guests of a combination stay in the ring for the next blow.
    void EndPredecessor(bool isNextBlow = false);
    void Begin(Sequence next, Routine routine);
    static Routine AfterThisCall(Routine routine);
    void Finish();
    bool HasHitsLeft() const { return sequence && sequence->hits; }
    void OnMoment(Ref<WrestlerModel> leader, const ActMoment& moment);
    void TellHit(int index, int count, std::optional<Vec3> place = {});
    void ShowMove(const WrestlerModel& performer, bool isFinisher);
    void ShowKnockout(RingSeat victim);
    void LayDown(RingSeat seat, bool isForGood);
    void SetShot(RingCamera::Shot shot, PlayerType lead = PlayerType::User);
    /// Goes back to how the ring looks between sequences.
    void CalmDown();
    Vec2 ToScreen(Vec3 place) const;
    void Cheer() const;

    Routine Arrive(RingSeat first, RingSeat second);
    Routine Act(RingSeat leader, std::string act, std::optional<RingSeat> partner = {});
    Routine LoadWrestlers(PlayerType side, std::vector<Entrant> team, Completion loaded);
    Routine RunEntrance();
    Routine RunAttack(RingAttack attack);
    Routine RepeatHit(ActMoment hit);
    Routine RunAbility(RingSeat performer, std::string act);
    Routine RunHitReaction(RingSeat target);
    Routine RunTag(RingSeat outgoing, RingSeat incoming);
    Routine RunHold(RingCast::Hold hold);
    Routine RunHoldEnd(RingCast::Hold hold, std::string act);
    Routine RunElimination(RingSeat loser);
    Routine RunExit(RingSeat loser);
    Routine RunRevival(RingSeat revived);
    Routine RunWave();
    Routine RunVictory(PlayerType winner);

    std::string ChooseAct(const RingAttack& attack);

    TemplateRef<WrestlerModel> modelTemplate;
    TemplateRef<> introTemplate;
    /// The acts of plain blows, by tier; each tier's take turns.
    std::array<std::vector<std::string>, 4> blows;
    /// A submission whose move names no hold gets one of these.
    std::vector<std::string> holds;

    Ref<Ring> ring;
    Ref<RingImpacts> impacts;
    RingCast cast;
    std::optional<Sequence> sequence;
    std::array<RoutineHandle, 2> loading;
    std::vector<Entrant> packageUsers;
    Ref<SceneObject> intro;
    std::optional<RingSeat> reticle;
    /// The guests leave when this has run out between two sequences.
    float secondsToNextBlow = 0;
    size_t actsChosen = 0;
    /// Acts that are being jumped over make no noise.
    bool isSettling = false;
};
