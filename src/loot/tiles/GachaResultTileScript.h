#pragma once

#include "engine/templates/TemplateRef.h"
#include "loot/rules/GachaResultTiles.h"

class Image;
class ItemTileScript;
class Label;
class Stars;

/// One tile in the list of what a pull has given: a superstar with what it did for his shards, or up to five other
/// rewards. A superstar who can be activated or promoted has a plate for that.
class GachaResultTileScript : public Component {
public:
    void Describe(Fields& f) override;

    void Populate(GachaResultTileData newData);
    /// Shows what can be done with the superstar now. The rewards stay as they are.
    void Refresh();

private:
    void PopulateSuperstar();
    void ShowSuperstar();
    void ShowProgress();
    void OnClickPortrait();
    void OnClickAction();

    Ref<SceneObject> superstarGroup;
    Ref<Image> portrait;
    Ref<Image> rarityFrame;
    Ref<Image> classIcon;
    Ref<Stars> stars;
    Ref<Stars> promotedStars;
    Ref<Label> superstarName;
    Ref<Label> pullCount;
    /// The fill of the shards from before the pull lies over that of all shards.
    Ref<Image> newFill;
    Ref<Image> oldFill;
    Ref<Label> shardText;
    Ref<Label> shardGain;
    Ref<SceneObject> shardGrid;
    TemplateRef<ItemTileScript> shardItem;
    Ref<SceneObject> activateButton;
    Ref<SceneObject> promoteButton;

    Ref<SceneObject> otherGrid;
    TemplateRef<ItemTileScript> otherItem;

    GachaResultTileData data;
};
