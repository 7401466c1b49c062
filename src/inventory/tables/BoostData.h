#pragma once

#include "battle/rules/MatchMode.h"
#include "core/tables/DataManager.h"
#include "core/time/DateTime.h"

class WrestlerData;

enum class Boost_Duration_Type { OneTime, Persistent, TimeLimited, FightCard, Trophy };
ENUM_NAMES(Boost_Duration_Type, OneTime, Persistent, TimeLimited, FightCard, Trophy);

/// The matches in which a boost counts. `Both` is every match but faction feuds.
enum class Boost_Event_Type { Both, PVE, PVP, All, FF };
ENUM_NAMES(Boost_Event_Type, Both, PVE, PVP, All, FF);

/// Whom a boost is for: one wrestler group, an era, everyone (two names), all humans or all zombies.
enum class Boost_Character_Type { Single, Group, Persistent, All, All_Vorns_Hybrids, All_Gorran };
ENUM_NAMES(Boost_Character_Type, Single, Group, Persistent, All, All_Vorns_Hybrids, All_Gorran);

/// A bonus that becomes a buff in battle. A row with a time window counts by itself while that is open; the others
/// count where gear, a skin collection, a trophy or a fight card names them.
class BoostData : public LoadableData {
public:
    /// Text keys.
    std::string Name;
    std::string Description;
    /// The picture's path.
    std::string LogoTexture;

    /// None when the row names no member.
    std::optional<Boost_Duration_Type> DurationType;
    /// The hours that a one-time boost lasts.
    int Duration = 0;
    DateTime StartTime = zeroDateTime;
    DateTime EndTime = zeroDateTime;
    /// The family of limited-time boosts that it belongs to; may be empty.
    std::string BoostType;

    Boost_Event_Type EventAffectType = Boost_Event_Type::Both;
    Boost_Character_Type CharacterType = Boost_Character_Type::Persistent;
    std::string WrestlerGroupID;

    /// The buff kind, such as "Gem_Dmg_Perc", and its two columns. A percentage is written as 25, not 0.25.
    std::string Buff;
    std::string BoostResultValue1;
    std::string BoostResultValue2;

    void Populate(const JsonObject& row) override;

    /// Whether it is meant for this wrestler, whatever the time.
    bool IsBoostActive(const WrestlerData& wrestler) const;
    bool AppliesIn(MatchMode mode) const;
    /// Whether `now` lies inside its window; neither end counts.
    bool IsRunning(DateTime now) const;
    /// The row's own text key, or else the text of its buff.
    std::string GetBoostDescription(bool playerSide) const;
    /// The text of its buff.
    std::string GetBoostDescriptionForceUpdate(bool playerSide) const;
};

class BoostDataManager : public DataManager<BoostDataManager, BoostData> {
public:
    using Boosts = std::vector<const BoostData*>;

    BoostDataManager();

    /// The rows whose window is open and that count for this wrestler in such a match.
    Boosts GetActiveBoosts(const WrestlerData& wrestler, MatchMode mode) const;
    /// Whether one of them is meant for a single wrestler or an era.
    static bool IsIndividualBoostActive(const Boosts& boosts);
    /// Their distinct descriptions, one on each line.
    static std::string GetBoostsDescription(const Boosts& boosts);

    /// Whom the running boosts of a family are meant for; none for an unknown family.
    std::optional<std::vector<std::string>> CheckActiveLTBoost(std::string_view boostType) const;
    std::string GetActiveBoostDescription(std::string_view boostType) const;

    /// The name's text key; empty for an unknown id.
    std::string GetBoostNameByID(std::string_view id) const;

private:
    Boosts GetRunningBoostsOf(std::string_view boostType) const;
};
