#pragma once

#include "engine/scene/Component.h"
#include "modes/pve/ItemFinder.h"

class TileList;

/// Lists the places where an item can be won, the open ones first: `{"use": "map/redirect-list", "box": [0, 400]}`.
class RewardRedirectList : public Component {
public:
    void Describe(Fields& f) override;

    /// The list stays scrolled as far as it was, unless the item is another one.
    void Populate(const std::string& newItemId);

private:
    void ShowLinks();

    Ref<TileList> list;
    std::string itemId;
    std::vector<FindDialogueLinkData> links;
    /// Counts the calls of `Populate`, so that a late answer to an earlier one is dropped.
    int population = 0;
};
