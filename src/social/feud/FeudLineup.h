#pragma once

#include <functional>

#include "core/time/DateTime.h"
#include "engine/base/Color.h"
#include "engine/base/Completion.h"
#include "superstars/rules/IWrestlerOwner.h"

class FightCardSlotTemplateData;

/// The line-up of one member of a faction in a feud, as "frontEnd_factionfeud_fightcard" shows and edits it. Whoever
/// opens that screen passes one as "FeudLineup".
struct FeudLineup {
    /// Text keys or texts.
    std::string feudName;
    std::string memberName;
    /// His role, level and last visit, for a member of a faction that the game knows.
    std::string memberNote = {};
    int warScore = 0;
    std::string logo = {};
    std::string edgePicture = {};
    Color primaryColor1 = {}, primaryColor2 = {}, secondaryColor1 = {}, secondaryColor2 = {};

    /// One for each of the three teams. `wrestlers` has all their places in order; some may be empty.
    std::vector<const FightCardSlotTemplateData*> slots = {};
    std::vector<WrestlerPtr> wrestlers = {};
    int MinSuperstarsRequired = 1;
    DateTime startTime, endTime;

    /// By what the war score is multiplied for a line-up of that talent.
    std::function<float(int talent)> getMultiplier = {};
    /// Sends the changed line-up to the server. Without this, the line-up is only looked at.
    std::function<void(std::vector<WrestlerPtr>, Completion saved)> save = {};
};
