#pragma once

#include "modes/lineup/TeamPrepScreen.h"

/// The base of the screens before a quest, which takes the parameter "Quest" (a `const QuestData*`).
class QuestPrepScreen : public TeamPrepScreen {
public:
    /// The parameters of a sample: a quest for three, and a team in which somebody is hurt.
    static ScreenInfo MakeSample();

protected:
    const QuestData* Quest = nullptr;

private:
    void ReadParameters(const ScreenInfo& info) override;
    void Stage() override;
    bool RefuseStart() const override;
};
