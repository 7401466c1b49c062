#pragma once

#include "core/Singleton.h"
#include "engine/base/Event.h"
#include "engine/templates/TemplateRef.h"

class BattleGoalIcon;
class BoardView;

/// The goals of the level that a `BoardView` shows, one card for each.
class BattleGoalPanel : public Singleton<BattleGoalPanel> {
public:
    /// Raised when a card shows its check mark while another goal is still open.
    Event<> goalCompleted;

    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnRectChanged() override;
    void OnLateFrame() override;

    /// Whether pieces are still on their way to a goal. A win waits for them.
    bool AreObjectiveIconsBusy() const;

private:
    void Reset();
    void UpdateIcons();

    Ref<BoardView> view;
    Ref<SceneObject> cardList;
    TemplateRef<BattleGoalIcon> iconTemplate;

    std::vector<Ref<BattleGoalIcon>> goalIcons;
    int completedCount = 0;
    /// A goal whose pieces are due in order needs more room than the others.
    float tallestCard = 0;
};
