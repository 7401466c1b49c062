/*
 * Numbers the obstacle kinds from 0 without gaps, which lets a kind serve as an array index, and
 * lists their names.
 */
#pragma once

#include "engine/base/EnumNames.h"

/// The kind of an obstacle, as goals, tables and level files name it.
enum class ObstacleType {
    // Lies outside the count below, so it must not be used as an index.
    None = -1,
    Crate,
    RubberDuck,
    RubberDuck_Large,
    Balloon,
    MagicHat,
    Jelly,
    UFO,
    Fish,
    LightBulb,
    Pinata,
    Pinata_Large,
    CanToss,
    Oyster,
    EasterEgg,
    SodaBottles,
    Watermelon,
    MetalCrate,
    HoneyJar,
    Safe,
    Billboard,
    Pump,
    SpaceRocket,
    Soap,
    Mole,
    IcedPenguin,
    Birdhouse,
    Potion,
    Barrel,
    Tower,
    SnowGlobe,
    Coconut,
    Stone,
    Vase,
    Missiles,
    Sandwich_Bread,
    Sandwich_Meat,
    Sandwich_Cheese,
    Sandwich_Sauce,
    Sandwich_Onion,
    Sandwich_Lettuce,
    Sandwich_Tomato,
    RotatorPiece
};
// Repeats the enum by hand, None included: a new kind goes into both lists.
ENUM_NAMES(ObstacleType, None, Crate, RubberDuck, RubberDuck_Large, Balloon, MagicHat, Jelly, UFO, Fish, LightBulb,
           Pinata, Pinata_Large, CanToss, Oyster, EasterEgg, SodaBottles, Watermelon, MetalCrate, HoneyJar, Safe,
           Billboard, Pump, SpaceRocket, Soap, Mole, IcedPenguin, Birdhouse, Potion, Barrel, Tower, SnowGlobe, Coconut,
           Stone, Vase, Missiles, Sandwich_Bread, Sandwich_Meat, Sandwich_Cheese, Sandwich_Sauce, Sandwich_Onion,
           Sandwich_Lettuce, Sandwich_Tomato, RotatorPiece);

// RotatorPiece is 41, which makes 42 kinds without None. A kind added after it must take its place
// here, or the count falls short.
inline constexpr int obstacleTypeCount = static_cast<int>(ObstacleType::RotatorPiece) + 1;
