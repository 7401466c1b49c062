#pragma once

#include "engine/canvas/Image.h"
#include "engine/templates/TemplateRef.h"

class Label;
class WinStreakLevelsData;

/// A row with the power gems that a tier of a win streak puts on the board, and a plus between them.
class WinStreakBoosts : public Component {
public:
    void Describe(Fields& f) override;
    void Show(const WinStreakLevelsData& tier);

private:
    /// It has a label for the count.
    TemplateRef<Image> boostIcon;
    TemplateRef<> plusIcon;
};

/// One tier in the win streak's popup.
class WinStreakPopupTile : public Component {
public:
    void Describe(Fields& f) override;
    void Populate(const WinStreakLevelsData& streakLevel, int winsToGetStreak, bool isCurrentLevel);

private:
    Ref<Image> LevelIcon;
    Ref<Label> WinsToLevelTextArea;
    Ref<SceneObject> SelectedState;
    Ref<WinStreakBoosts> boosts;
};

/// Gives the sample of a screen a player with four wins in a row.
void MakeSampleStreak();
