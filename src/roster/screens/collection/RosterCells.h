#pragma once

#include <string>

#include "engine/scene/Component.h"

class Countdown;
class Image;
class Label;
class WrestlerTileScript;
struct RosterSection;

/// The heading of a section of the roster's list.
class RosterInventorySectionScript : public Component {
public:
    void Describe(Fields& f) override;

    /// `count` follows the title, unless it is empty.
    void Populate(const RosterSection& section, std::string_view count);
    /// The heading over the player's wrestlers also carries their talent, until it is populated again.
    void ShowTotalTalent(int talent);

private:
    void OnTapTotalTalent();

    Ref<Label> titleText, totalTalentText;
    Ref<Image> WrestlerImage;
    Ref<SceneObject> totalTalent;
    int talentSum = 0;
};

/// Names a group of boosts, and says what it gives, to whom and for how long.
class RosterBoostTitleScript : public Component {
public:
    void Describe(Fields& f) override;
    void Populate(const RosterSection& section);

private:
    Ref<Label> title, benefit, family;
    Ref<Countdown> timeLeft;
};

/// A place in the rows of a link. The first shows the link's crest, and the others a wrestler.
class RosterInventoryCategoryTileScript : public Component {
public:
    void Describe(Fields& f) override;

    void ShowLink(const RosterSection& section);
    /// Returns the tile that is to be filled.
    WrestlerTileScript& ShowWrestler();

private:
    void OnTap();

    Ref<SceneObject> crest;
    Ref<Image> icon;
    Ref<WrestlerTileScript> tile;
    std::string description;
};
