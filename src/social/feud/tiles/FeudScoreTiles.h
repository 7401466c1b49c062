#pragma once

#include "engine/scene/Component.h"
#include "net/protocol/FeudRecords.h"

class CountUp;
class FactionFeudMatchup;
class Image;
class Label;

/// A faction with its crest and what it has scored in the feud.
class FactionFeudFactionTileScript : public Component {
public:
    void Describe(Fields& f) override;

    void PopulateLeaderboard(const FactionFeudLeaderboardEntryData& entry, bool isOwn);
    /// Without a rank.
    void PopulateTeam(const FactionFeudMatchup& team);

private:
    Ref<SceneObject> rankMark, MyFactionFlag;
    Ref<Label> val_Rank, val_FactionName, val_FactionLevel, val_FactionMembers;
    Ref<CountUp> val_WarScore;
    Ref<Image> factionImage;
};

/// One side of a brawl: whose it is, and what it has scored there.
class FeudSideScore : public Component {
public:
    void Describe(Fields& f) override;
    void Show(const FactionFeudMatchup& team);

private:
    Ref<Label> factionName;
    Ref<Image> crest;
    Ref<CountUp> score;
};

/// Somebody with his place among others and what he has scored.
class FeudMemberScoreTile : public Component {
public:
    void Describe(Fields& f) override;
    /// An entry without a level and a role shows neither.
    void Populate(const FactionFeudLeaderboardMemberEntryData& entry);

private:
    Ref<SceneObject> ownGround;
    Ref<Label> rankText, memberName, roleText;
    Ref<CountUp> warScoreText;
};
