#pragma once

#include "engine/scene/Component.h"
#include "engine/templates/TemplateRef.h"
#include "modes/fightcards/FightCard.h"

class Image;
class ItemTileScript;
class Label;
class RewardEntry;
class ScrollRectEnsureVisible;
class UITweenController;

/// One match on a card's track of prizes.
class FightClubRewardsTileScript : public Component {
public:
    enum class State { Locked, NextMatch, Collected };

    void Describe(Fields& f) override;
    void Populate(int match, const RewardEntry& reward, std::span<const WrestlerPtr> opponents, State newState);
    State GetState() const { return state; }
    /// Stamps a match that has been won, or shakes the next one.
    void Reveal();

private:
    Ref<Label> matchTitleText;
    Ref<ItemTileScript> itemSpawn;
    std::vector<Ref<Image>> opponentPortraits;
    Ref<SceneObject> LockedMysteryMark, CompletedCheckmark, nextFrame;
    Ref<UITweenController> RevealTween, CompleteTween;
    State state = State::Locked;
};

/// What the matches of a fight card pay in one tier, the last match at the top.
class PrizeTrack : public Component {
public:
    void Describe(Fields& f) override;
    /// The player's own tier also shows how far he has got.
    void Show(const FightCard& card, const FightCardRewardsData& tier, bool isOwnTier);
    /// Marks the matches that have been won, one after another from the bottom.
    void PlayProgress();
    /// Brings a match into view and points at its prize.
    void Focus(int match);

private:
    Routine RevealTiles();

    Ref<SceneObject> rewardTileRoot;
    Ref<ScrollRectEnsureVisible> prizesScroller;
    TemplateRef<FightClubRewardsTileScript> rewardTileTemplate;
    /// In the order of the matches.
    std::vector<Ref<FightClubRewardsTileScript>> tiles;
    RoutineHandle revealing;
};
