#pragma once

#include <optional>

#include "battle/board/rules/core/GemType.h"
#include "battle/board/view/pieces/Gesture.h"
#include "battle/fight/rules/combat/PlayerState.h"
#include "engine/base/Color.h"
#include "engine/base/Hold.h"
#include "engine/canvas/Sprite.h"
#include "engine/input/PointerEvent.h"
#include "engine/scene/Component.h"

class CountUp;
class HealthGauge;
class Image;
class Label;
class StatusEffectRow;
class UITweenController;
struct ShownCombatant;

/// One combatant on the HUD: the large plate of the wrestler in the ring, or the small one of a partner. It shows his
/// portrait, health, the charge of his moves, his passive's timer, his status effects, and what his blow
/// deals. A tap and a hold go to the `BattleHudController` around it.
class HeroPortraitScript : public Component, public IHoldHandler {
public:
    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnFrame() override;
    void OnPointerHold(PointerEvent&) override;

    /// The same combatant's changes are played. Another one's plate pops in.
    void Populate(const ShownCombatant& combatant);
    /// It shows what it has, but answers no tap until it is populated again.
    void Unbind() { player = nullptr; }
    /// Null while it is unbound.
    const PlayerState* GetPlayer() const { return player; }
    /// Where gems fly to.
    Transform& GetPictureTransform() const;

    /// A rim of light says that it is his turn, or that he can be sent in.
    void ShowHighlight(bool show);
    /// Whether his class beats that of the other side's wrestler in the ring, or is beaten by it.
    void ShowClassMarks(bool hasAdvantage, bool hasDisadvantage);
    /// He wears the face of his attack while this is held.
    Hold HoldAttackPose();
    void ShowUsingPassiveAbilityEffect();

    /// Counts up what his blow is about to deal, in the colour of the gems that bring most of it, and soon lets it go.
    void OSPDamageCountUpOnPortrait(int damage, GemType gemType);

private:
    /// The gauge of one move, in the colour of its gems.
    struct Pip {
        Ref<SceneObject> root;
        Ref<Image> trough;
        Ref<Image> fill;
        Ref<UITweenController> readyTween;
        float target = 0;

        void Describe(Fields& f);
    };

    void OnClickPortrait();
    void Bind(const ShownCombatant& combatant);
    /// Downloads the faces that are not there yet, or his plate would be empty while he strikes.
    void FetchFaces();
    void ShowCondition();
    void ShowMoves(const ShownCombatant& combatant, bool animate);
    void ShowPassiveTimer(std::optional<int> turns, bool animate);
    void Play(Gesture::Kind kind);
    void EasePips();
    void OSPClearDamageCountOnPortrait();

    /// An opponent's plate has its `sideParts` on the other side, and its bar drains the other way.
    bool isMirrored = false;
    std::vector<Ref<RectTransform>> sideParts;
    Ref<Transform> plate;
    Ref<Image> HeroPortrait;
    Ref<Image> classPiece;
    Ref<HealthGauge> health;
    Ref<StatusEffectRow> statuses;
    Ref<SceneObject> highlight, eliminatedMark, RPSAdvantageIndicator, RPSDisadvantageIndicator;
    std::vector<Pip> pips;
    Ref<CountUp> AttackVal;
    /// A partner's plate has none.
    Ref<Label> HeroName;
    Ref<Label> passiveTimerText;
    Ref<SceneObject> passiveTimerObj;
    Ref<UITweenController> passiveTickTween;
    Color passiveReadyColor, passiveWaitingColor;
    /// In meters per second. A meter drains three times as fast.
    float FillBarTickSpeed = 1.5f;

    const PlayerState* player = nullptr;
    std::vector<SpritePtr> fetchedFaces;
    int shownHP = 0;
    CharacterState condition = CharacterState::Normal;
    CharacterState shownState = CharacterState::Unknown;
    bool isAttacking = false;
    std::optional<int> passiveTurns;
    Gesture gesture;
    RoutineHandle hidingAttackValue;
};
