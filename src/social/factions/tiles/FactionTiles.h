#pragma once

#include "engine/scene/Component.h"
#include "social/factions/rules/AllianceData.h"

class AllianceLogoData;
class Image;
class Label;

/// A faction in a list: its crest, what it says to newcomers, and how much its members help each other.
class FactionTileController : public Component {
public:
    void Describe(Fields& f) override;

    void Populate(const AlliancePtr& newFaction);
    const AlliancePtr& GetFaction() const { return faction; }

private:
    Ref<Label> factionName, factionRecruiteMessage, memberCount, status, helpsPerWeek;
    Ref<Image> logo;

    AlliancePtr faction;
};

/// A crest to choose from. One that the player's faction cannot wear yet shows its price or a lock.
class FactionLogoTileController : public Component {
public:
    void Describe(Fields& f) override;

    void Populate(const AllianceLogoData* newLogo, bool isSelected);
    const AllianceLogoData* GetLogo() const { return logo; }

    /// The player's faction, or the one that he is about to found.
    static const AllianceData& GetWearer();

private:
    Ref<Image> logoImage;
    Ref<SceneObject> selected, lockIcon, priceMark;

    const AllianceLogoData* logo = nullptr;
};
