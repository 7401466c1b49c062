#pragma once

#include "battle/fight/scene/acts/ActLibrary.h"
#include "battle/fight/scene/acts/Performer.h"
#include "engine/figures/Figure.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Templates.h"
#include "support/SceneTest.h"

/// Two performers on their marks, and a record of what the act that was started last has told.
class PerformerFixture : public SceneTest {
protected:
    static Mark GetMark(bool isLeft) { return {{isLeft ? -140 : 140, 0, 0}, isLeft}; }

    PerformerFixture() {
        Enter("comet", "yeti");
        for (const Ref<Performer>& performer : {actor, partner}) {
            performer->momentReached.Connect(performer.Get(), [this](const ActMoment& moment) {
                if (moment.IsHit()) hits.push_back(moment);
            });
        }
    }

    void Enter(const std::string& actorModel, const std::string& partnerModel, bool actorIsLeft = true) {
        if (actor->GetFigure().GetModelName() != actorModel) actor->GetFigure().SetModel(actorModel);
        if (partner->GetFigure().GetModelName() != partnerModel) partner->GetFigure().SetModel(partnerModel);
        actor->Place(GetMark(actorIsLeft));
        partner->Place(GetMark(!actorIsLeft));
    }

    void Start(std::string_view act, bool knocksDown = false) { actor->Perform(act, {partner, knocksDown, Listen()}); }

    Completion Listen() {
        hits.clear();
        outcome = std::make_shared<std::optional<Outcome>>();
        return Completion([kept = outcome](Outcome value) { *kept = value; });
    }

    [[nodiscard]] bool RunUntilDone() {
        return RunUntil([this] { return outcome->has_value(); }, 6) && *outcome == Outcome::Done;
    }

    Ref<Performer> actor = Instantiate<Performer>("battle/performer");
    Ref<Performer> partner = Instantiate<Performer>("battle/performer");
    std::vector<ActMoment> hits;
    std::shared_ptr<std::optional<Outcome>> outcome;
};
