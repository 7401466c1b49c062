#pragma once

#include <optional>
#include <random>

#include "core/tables/DataManager.h"

class Call;

/// Somebody whom the server plays, so that one person alone has company: a rival on the leaderboards and in the
/// tournament, a member of a faction, a voice in the chat. The same people appear in all of them.
class CastMember : public LoadableData {
public:
    std::string Name;
    /// The rank of the account, as a player has one.
    int Rank = 1;
    /// From 0 to 1, how well this one plays.
    double Skill = 0;
    /// "Kind", "Loud", "Shy" or "Sly": how this one talks, and whom this one attacks.
    std::string Temper;
    /// Empty for somebody in no faction.
    std::string FactionID;
    std::string FactionRole;

    /// Dice that fall the same way whenever somebody looks at what this one did in that hour since 1970. Things that
    /// must not go together have different purposes.
    std::minstd_rand MakeDice(int64_t hour, int64_t purpose = 0) const;
    void Populate(const JsonObject& row) override;
};

class Cast : public DataManager<Cast, CastMember> {
public:
    Cast() : DataManager("db_Cast.json") {}
};

/// What everybody may know of a player or a cast member.
struct Person {
    std::string id;
    std::string name;
    int rank = 1;
    /// Null for a real player.
    const CastMember* castMember = nullptr;
};

namespace People {

/// None for an unknown id.
std::optional<Person> Find(Call& call, const std::string& id);

}  // namespace People
