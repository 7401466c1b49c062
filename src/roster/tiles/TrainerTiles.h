#pragma once

#include "engine/scene/Component.h"
#include "roster/rules/TrainerCandidates.h"
#include "superstars/rules/TrainerBuffs.h"
#include "superstars/rules/WrestlerMoves.h"
#include "superstars/rules/moves/AbilityItem.h"

class Image;
class Label;
class MoveMiniTileScript;
class UITweenController;
class WrestlerTileScript;

/// An arrow that hops in after a moment, to mark what trainers would raise or lower.
class TrainerChangeMark : public Component {
public:
    void Describe(Fields& f) override;
    void Show(AbilityPreviewState change);

private:
    Routine Appear();

    Ref<SceneObject> arrows, up, down;
    Ref<UITweenController> showTween;
    RoutineHandle appearing;
};

/// A candidate for a trainer slot, with his buffs and what he does now: "screens/frontEnd_ss_trainer_tile".
class TrainerTileController : public Component {
public:
    void Describe(Fields& f) override;
    void Populate(const TrainerTileData& candidate);
    const TrainerTileData& GetTrainerData() const { return data; }

private:
    Ref<WrestlerTileScript> wrestlerTile;
    Ref<Image> ground;
    Ref<Label> trainerName, status, buffs;
    TrainerTileData data;
};

/// A move as trainers would change it: "screens/frontEnd_ss_trainer_move_tile". It is as high as its text.
class TrainerMoveTileController : public Component {
public:
    void Describe(Fields& f) override;
    /// Describes the move under the new buffs, and marks it if they change it against the present ones.
    void Populate(const AbilityPtr& move, BuffSpan buffsNow = {}, BuffSpan buffsNew = {});

private:
    Ref<MoveMiniTileScript> tileScript;
    Ref<Label> description;
    Ref<TrainerChangeMark> changeMark;
};

/// What a wrestler gives as a trainer from one talent on: "screens/frontEnd_ss_trainer_skill_tile".
class TrainerSkillTileController : public Component {
public:
    void Describe(Fields& f) override;
    void Populate(const TrainerBuffs::Band& band);

private:
    Ref<Label> textTalentScore, textDesc;
};

/// Writes each buff's description on a line of its own.
std::string ListBuffDescriptions(BuffSpan buffs);
