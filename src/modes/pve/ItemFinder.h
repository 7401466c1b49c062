#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Callback.h"

class QuestData;

enum class FindDialogueLinkType { Loot, DailyReward, PVE, FightCard, PVP, RBE, Mission, Store };

/// One place where an item can be won.
struct FindDialogueLinkData {
    FindDialogueLinkType LinkType = FindDialogueLinkType::PVE;
    /// It is translated already.
    std::string Description;
    /// Takes the player there.
    std::function<void()> go;
    /// The place is not open to the player yet.
    bool bModeLocked = false;
    /// Without one, the tile shows the picture of the link's kind.
    std::string iconPath = {};
    /// A link to the campaign has the quest's row, at the difficulty that gives the item.
    const QuestData* quest = nullptr;
};

// Tells the player where an item can be won, and takes him there.
namespace ItemFinder {

struct FindPopupOptions {
    /// Without the places, the popup only describes the item.
    bool showsPlaces = true;
    /// A plate leads to where the item is used.
    bool offersUse = false;
};

/// Opens the popup for the item, with a tab for each of `relatedIds`. An unknown item opens nothing.
void OpenFindPopup(std::string_view itemId, const std::vector<std::string>& relatedIds = {},
                   FindPopupOptions options = {});

/// Offers, loot machines, the daily reward, the campaign, fight cards, tours, live events and missions, in that order.
/// Quests are ordered by their opponents' talent.
std::vector<FindDialogueLinkData> FindLinks(const std::string& itemId);
/// The links to PVP need the server, so `found` may hear of them later.
void FindPvpLinks(const std::string& itemId, Callback<FindDialogueLinkData> found);

}  // namespace ItemFinder
