#pragma once

#include "modes/lineup/TeamPrepScreen.h"

class MatchKind;

/// The base of the screens before a quest, which takes the parameters "Quest" (a `const QuestData*`) and, if the
/// fight is for more than the campaign, "Kind" (a `std::shared_ptr<MatchKind>`).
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

    std::shared_ptr<MatchKind> kind;
};
