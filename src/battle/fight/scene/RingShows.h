#pragma once

#include <memory>
#include <string>

#include "core/util/PlayerType.h"
#include "engine/base/Color.h"
#include "engine/base/Math.h"

class WrestlerItem;

/// Names a wrestler by his side and his index in its team.
struct RingSeat {
    PlayerType side = PlayerType::User;
    int index = 0;

    bool operator==(const RingSeat&) const = default;
};

/// All that the ring needs to know of a wrestler.
struct Entrant {
    static Entrant Of(std::shared_ptr<const WrestlerItem> wrestler);
    /// Lets go of his skin's and his weapon's packages, unless the game always needs him.
    void UnloadPackages() const;

    /// His model in the figure file.
    std::string figure;
    // These three are shown on his name plate.
    std::string name{};
    std::string title{};
    Color color{};
    /// It is null for a figure that needs no packages.
    std::shared_ptr<const WrestlerItem> wrestler{};
};

/// A blow or a move whose outcome has been decided.
struct RingAttack {
    enum class Kind { Blow, Move, Finisher };

    RingSeat attacker{};
    RingSeat target{PlayerType::Opponent};
    Kind kind = Kind::Blow;
    /// A move's `AnimTrigger`.
    std::string act{};
    /// How heavy a blow looks, from 1 to 4.
    int tier = 1;
    /// It is shared out among the hits.
    int damage = 0;
    /// The target stays down afterwards, for his elimination.
    bool eliminates = false;
    /// The attacker's partners strike next, so they run in during this blow and make it one combination.
    bool partnersFollow = false;
};

/// One hit of a sequence. The hits' damage adds up to that of the attack, and exactly one of them is the last.
struct RingHit {
    RingSeat target{};
    int damage = 0;
    int damageSoFar = 0;
    bool isLast = true;
    /// Where it landed.
    Vec2 screenPoint{0};
};

/// How a wrestler stands between sequences.
enum class RingCondition { Fit, Tired, Stunned };
/// A pin, or a submission hold.
enum class RingHold { Pin, Submission };
