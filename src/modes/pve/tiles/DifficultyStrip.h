#pragma once

#include "engine/base/Callback.h"
#include "engine/scene/Component.h"

class Button;
class Countdown;
class Image;
class Label;
class LeagueData;
class QuestData;
class Stars;
class Toggle;

/// What hangs under the title bar on the campaign's screens: the difficulty with the player's stars, a fight card's
/// standing, and the reason why a league is locked. A screen places it with `{"use": "map/difficulty-strip"}`.
class DifficultyStrip : public Component {
public:
    /// Hears the difficulty that the player has switched to.
    Callback<int> onDifficultyChosen;

    void Describe(Fields& f) override;

    /// Shows the league's tally of stars, and the switch if the league has hard quests. A league that has a fight card
    /// gets the card's standing instead.
    void ShowLeague(const LeagueData& league, int difficulty);
    /// Shows the quest's stars and its difficulty, which cannot be changed.
    void ShowQuest(const QuestData& quest);
    /// The text is translated already.
    void SetQuestLockedTile(bool isLocked, std::string_view description);

private:
    void ShowDifficulty(int difficulty, bool canChange, bool showsTally);
    bool ShowFightCardInfo(const LeagueData& league);
    void OnClickDifficultyNormal(bool isOn);
    void OnClickDifficultyHard(bool isOn);
    void OnClickFightCardRewards();

    Ref<SceneObject> difficultyRow, DifficultySelectObj, DifficultyDisplayObj, StarTallyObject, MatchStarsObject;
    Ref<Toggle> DifficultySelectNormal, DifficultySelectHard;
    Ref<Label> DifficultyLabel, StarTallyText;
    Ref<Stars> MapStars;

    Ref<SceneObject> FightCardDisplay;
    Ref<Image> FightCardBG;
    Ref<Countdown> FightCardTimer;
    Ref<Label> FightCardMatchesWon;
    Ref<Button> FightCardRewards;

    Ref<SceneObject> lockedStrip;
    Ref<Label> lockedText;

    std::string leagueId;
};
