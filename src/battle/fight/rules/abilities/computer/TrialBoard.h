#pragma once

#include <array>

#include "battle/board/rules/powers/GemModifiers.h"

class PlayerState;
class PZGame;
class ScriptCall;

/// A score for each cell of the board.
struct CellScores {
    std::array<int, cellIndexCount> ofCell{};

    int Sum(CellSet cells) const;
};

/// A copy of the board's colours on which the computer tries a move, with what each gem is worth to the move's owner
/// and to his target. All scores are in points of damage. It allocates nothing, and reads modifiers from the real
/// board.
class TrialBoard {
public:
    enum Who { Owner, Target };

    explicit TrialBoard(const ScriptCall& call);

    void Recolor(CellSet cells, GemType color);

    int GetDamage(CellSet cells, Who who = Owner) const;
    /// The worth of clearing these gems: their damage, their charge and what their modifiers do. A wrestler who looks
    /// ahead also counts the lines and blasts that they set off.
    int GetMatchPriority(CellSet cells, Who who = Owner) const;
    /// The group that the owner would best tap now; it is empty when there is none.
    CellSet FindBestMatch() const;

    /// For each of `cells`, its worth in that colour. A wrestler who looks ahead adds the group that it would join.
    CellScores ScoreRecoloring(CellSet cells, GemType color) const;
    /// For each of `cells`, the greater of what the mark would give the owner and what it would cost the target. A
    /// wrestler who is held minds only himself.
    CellScores CalcGemModifierPriority(CellSet cells, const GemMark& mark) const;

private:
    struct Side {
        const PlayerState* player = nullptr;
        int index = 0;
        /// These are for one gem, at the `GetGemSlot` of its colour.
        std::array<int, gemColors.size()> damage{};
        std::array<int, gemColors.size()> charge{};
    };
    /// A modifier that lies on a gem, or might.
    struct Mark {
        GemModifier modifier;
        int strength;
        int ownerIndex;
    };

    static Side Appraise(const PlayerState& player);
    int Sum(CellSet cells, const std::array<int, gemColors.size()>& perGem) const;
    CellSet AddReach(CellSet cells, const Side& side) const;
    /// What the mark adds to the worth of its gem for one who clears it, if it acts on him.
    int GetClearingBonus(CellIndex cell, const Mark& mark, const Side& side) const;
    /// What the mark is worth to a side for as long as it lies on the board.
    int GetLastingWorth(CellIndex cell, const Mark& mark, const Side& side) const;

    const PZGame& game;
    std::array<CellSet, gemColors.size()> byColor;
    CellSet modified;
    std::array<Side, 2> sides;
    bool looksAhead;
};
