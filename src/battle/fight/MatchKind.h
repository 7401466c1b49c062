#pragma once

#include <memory>
#include <optional>
#include <span>
#include <string>

#include "battle/rules/MatchMode.h"
#include "core/json/Json.h"
#include "engine/base/Completion.h"
#include "loot/rules/RewardEntry.h"
#include "ui/framework/scenes/rules/ReturnLocation.h"

class FightState;
struct EndMatchRequest;
struct FightSetup;
struct StartMatchRequest;

/// How a fight has ended for the user's side.
struct GRBattleResult {
    bool winorlose = false;
    int starCount = 0;
    /// The pins that it has made, and those that it has suffered.
    int pinCount = 0;
    int pinnedCount = 0;
};

/// What a fight is for: a quest, a fight card, a tournament or a feud. Whoever stages a fight makes its kind and puts
/// it into the pending battle. The fight asks it for all in which fights differ, and never asks for its mode.
class MatchKind {
public:
    struct Titles {
        std::string title;
        std::string subtitle;

        bool operator==(const Titles&) const = default;
    };
    /// The id of the arena, and the picture on its screen. Empty names give the default.
    struct Scenery {
        std::string arena;
        std::string screenPicture;
        bool isForTitle = false;
    };

    /// The mode is for the rules that hold in some modes only, such as those of boosts.
    explicit MatchKind(MatchMode mode) : Mode(mode) {}
    virtual ~MatchKind() = default;

    const MatchMode Mode;

    // The start.

    /// Completes the request to start the fight, which has the team and the consumables.
    virtual void DescribeStart(StartMatchRequest&) const {}
    /// The server has accepted the fight.
    virtual void OnStarted() {}
    /// Completes what the fight is made from. It has both teams as they stand in the pending battle, in one wave.
    virtual void Stage(FightSetup&) const {}
    virtual Scenery GetScenery() const { return {}; }
    /// Tells the analytics what the battle is, and against whom.
    virtual void DescribeBattle(JsonObject& event) const { event["match_type"] = "Unknown"; }

    // The end.

    /// Completes the report, which has the result and the damage of the player's own wrestlers.
    virtual void DescribeEnd(const FightState&, const GRBattleResult&, EndMatchRequest&) {}
    /// Reads the server's answer, `EndMatchRequest::Reply::results`: it sets `RewardManager::Current()`, and records
    /// what the fight means to the player. The result screens wait for `recorded`.
    virtual void Record(const GRBattleResult&, std::span<const JsonValue> /*results*/, Completion recorded) {
        recorded.Done();
    }
    /// Adds to the analytics what the fight has changed, once it is recorded.
    virtual void DescribeOutcome(JsonObject&) const {}
    /// The analytics count its fights as "num_pve_played" and "num_pve_won", or as those of another such name.
    virtual std::string GetTally() const { return "pve"; }

    // What the player reads of it, and where he goes afterwards.

    virtual Titles GetTitles() const { return {}; }
    /// The text key of what giving up costs.
    virtual std::string GetGiveUpWarning() const { return "!!GIVE_UP_PROMPT1"; }
    /// The rank experience that a win brings against an equal team.
    virtual int GetXP() const { return 0; }
    /// Whether each star of a win opens a loot box, and the player may pay to open the others.
    virtual bool HasLootBoxes() const { return true; }
    /// The template of what the victory screen shows in the place of loot boxes, if anything.
    virtual std::string GetVictoryPanel() const { return {}; }
    /// What a lost fight has cost or still brought, once it is recorded.
    virtual std::optional<RewardEntry> GetLoss() const { return {}; }
    /// It leads back to the map, unless it is set.
    virtual ReturnLocation GetWayHome() const { return ReturnLocation::NotSet; }
    /// Stages the same fight again, and gives none; or gives the place where the player has to begin again.
    virtual std::optional<ReturnLocation> StageRematch() { return GetWayHome(); }

protected:
    /// The names of the pending battle's opponents.
    static std::string GetOpponentNames();
    /// Reports who the opponents are, and the share of his full health that each has left.
    static void DescribeOpponents(const FightState& fight, EndMatchRequest& report);
};
