#pragma once

#include <memory>

#include "battle/fight/rules/FightSetup.h"
#include "engine/base/Hold.h"
#include "engine/templates/TemplateRef.h"

class FightDirector;
class FightShow;

/// A seeded fight that needs no server, to look at the stage: `--screen battle_fight_sample`. Its pause plate hands the
/// player's side to the computer and back, and the first revival is free.
class FightSample : public Component {
public:
    /// `teams` names the player's team and then each wave by the cast's keys: "comet,oma/lobster/yeti,owl".
    /// "lobster:145" equips his first, fourth and fifth move.
    static FightSetup MakeSetup(std::string_view teams, uint64_t seed);

    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnFrame() override;
    void OnDisable() override;

    /// Replaces the running fight.
    FightDirector& Start(FightSetup setup);

private:
    void SetComputerPlaying(bool isPlaying);

    TemplateRef<FightShow> stageTemplate;

    Ref<FightShow> show;
    std::shared_ptr<FightDirector> fight;
    bool isComputerPlaying = false;
    Hold hiddenBars;
};
