#pragma once

/// How long things take on the board, in seconds, as `assets/board/times.json` says. The rules wait this long, and
/// whatever shows them keeps to it.
struct BoardTimes {
    /// From the last destruction until pieces fall.
    float pop = 0;
    float swap = 0;
    /// Between the gems of a line in swap mode, and after its last.
    float matchStagger = 0;
    float matchDelay = 0;
    /// Power gems that were tapped together fly to the finger.
    float merge = 0;
    float lineCharge = 0;
    float lineStep = 0;
    /// A power-up's sweep along one line.
    float sweepCharge = 0;
    float sweepStep = 0;
    float areaCharge = 0;
    float bigAreaCharge = 0;
    float areaStep = 0;
    float colorCharge = 0;
    float trailStagger = 0;
    float trailFlight = 0;
    /// The least time that a colour clear spins.
    float colorSpin = 0;
    /// After each power gem that a colour clear made has been set off.
    float chainPause = 0;
    float bonusTrailFlight = 0;
    /// Between the gems that an ability works on.
    float abilityStep = 0;
    /// A wrestler winds up for his power, and then its trails fly to the board.
    float powerWindUp = 0;
    float powerFlight = 0;
    /// Between the gems that a power converts, and from a conversion until that gem goes off.
    float convertStep = 0;
    float convertedFuse = 0;
    /// Between the lines of a power that sweeps one after the other.
    float linePause = 0;
    /// A booster flies from its button to the board.
    float boosterFlight = 0;
    /// Between the boosters that were chosen before the level.
    float preGameStep = 0;
    /// Between the gems of the bonus stage.
    float bonusStep = 0;
    float boardCharge = 0;
    float boardStep = 0;
    float shuffleBanner = 0;
    float shuffle = 0;
    /// A piece that another brings forth slides to its cell, or a tile flies to its own.
    float slide = 0;
    float tileFlight = 0;
};

/// In cells a second squared: 2800 units, at 64 to a cell.
inline constexpr float fallGravity = 2800.f / 64;
