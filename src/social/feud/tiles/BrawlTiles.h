#pragma once

#include "engine/base/Color.h"
#include "engine/templates/TemplateRef.h"
#include "net/protocol/WireFields.h"
#include "social/feud/rules/FactionFeudMatchup.h"

class CountUp;
class Image;
class Label;
class UITweenController;

/// That a line-up fights another one, as it is shown on either of them.
struct FeudClash {
    /// The player who attacks.
    std::string attackerId;
    std::string text;
    /// What the attacker of this line-up had scored before.
    int score = 0;

    bool operator==(const FeudClash&) const = default;

    void Describe(WireFields& f) {
        f("attacker", attackerId);
        f("text", text);
        f("score", score);
    }

    /// A line-up may attack one and be attacked by another. The attack of the player's own team is the one to show.
    static std::optional<FeudClash> Find(const FactionFeudMember::Lineup& lineup, const FactionFeudMatchup& others,
                                         bool isOpponent);
};

/// Whether there is a fight for the player in the brawl. If not, it tells him why.
bool CheckPlayerCanFight();

/// A superstar of a line-up in the brawl, with the health that is left.
class FactionFeudBrawlVornTileScript : public Component {
public:
    void Describe(Fields& f) override;
    /// Null for an empty place.
    void Populate(const WrestlerPtr& wrestler);

private:
    Ref<Image> portrait, healthBarFill;
    Ref<SceneObject> boostIndicatorObj, defeatedMark;
};

/// A line-up in the brawl. While it fights, it wears the colour of the player who attacks.
class FactionFeudBrawlVornListScript : public Component {
public:
    void Describe(Fields& f) override;
    void Populate(const FactionFeudMember::Lineup& lineup);
    const std::string& GetLineupId() const { return lineupId; }

    const std::optional<FeudClash>& GetClash() const { return clash; }
    void Attack(const FeudClash& newClash, Color color);
    /// Shows it as if it had been there all the time.
    void ShowClash(const FeudClash& newClash, Color color);
    void Release();

private:
    TemplateRef<FactionFeudBrawlVornTileScript> wrestlerTemplate;
    Ref<SceneObject> VlistTransform;
    Ref<Label> powerText, attackLabelText;
    std::vector<Ref<Image>> colorImages;
    /// It waits until the fight is over for all to see.
    Ref<SceneObject> beatenMark;
    Ref<UITweenController> attackTween, releaseTween, beatenTween;

    std::string lineupId;
    bool isBeaten = false;
    std::vector<Ref<FactionFeudBrawlVornTileScript>> wrestlers;
    std::optional<FeudClash> clash;
};

/// A member of one side of the brawl, with his score and his line-ups. An opponent's can be tapped, to fight them.
class FactionFeudStrikeGroupScript : public Component {
public:
    void Describe(Fields& f) override;
    void Populate(const FactionFeudMember& member);
    /// In the order of the feud's slots. Those that the member has left empty are switched off.
    const std::vector<Ref<FactionFeudBrawlVornListScript>>& GetTeams() const { return teams; }

private:
    void OnClickSquad(int slot);

    /// It marks the player himself.
    Ref<SceneObject> ownFrame;
    Ref<Label> playerName;
    Ref<CountUp> playerScore;
    std::vector<Ref<FactionFeudBrawlVornListScript>> teams;
};
