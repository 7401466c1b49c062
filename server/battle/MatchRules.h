#pragma once

#include <map>
#include <memory>
#include <string_view>

#include "server/frame/Call.h"

struct EndMatchRequest;
struct StartMatchRequest;

/// What one type of match lets begin, and what it pays. Each feature registers its own:
///
///     class FeudRules : public MatchRules { ... };
///     MATCH_RULES("ff", FeudRules);
///
/// The player's wrestlers exist, and what they have lost is taken from their health around these calls.
class MatchRules {
public:
    virtual ~MatchRules() = default;

    /// Refuses a match that the player may not begin. The ids are those of his wrestlers.
    virtual void Start(Call& call, const StartMatchRequest& request,
                       const std::vector<std::string>& wrestlerIds) const = 0;
    /// Pays, and returns the results as `EndMatchRequest::Reply` lists them.
    virtual std::vector<JsonValue> End(Call& call, const EndMatchRequest& report) const = 0;
    /// The player has begun another match, or started the game anew, and never reported this one. It refuses nothing,
    /// or he could neither play nor start the game again.
    virtual void Abandon(Call&) const {}
    /// False if everybody comes out of this match as he has gone in.
    virtual bool CostsHealth(Call&) const { return true; }
    virtual bool AllowsRevival() const { return false; }

    /// Null for an unknown type.
    static const MatchRules* Find(std::string_view matchType);
    static bool Add(std::string_view matchType, std::unique_ptr<MatchRules> rules);
    /// Nobody can go on with the fight in which his game has ended.
    static void AbandonOpenFight(Call& call);
};

#define MATCH_RULES(matchType, Rules) \
    [[maybe_unused]] static const bool known##Rules = MatchRules::Add(matchType, std::make_unique<Rules>())
