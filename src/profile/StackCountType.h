#pragma once

#include "engine/base/EnumNames.h"

/// The badges of the menus. Saves and tables hold these names as they are spelled here.
enum class StackCountType {
    Stack_Roster,
    Stack_Loot,
    Stack_AllianceChat,
    Stack_Missions,
    Stack_Inventory,
    Stack_PVP,
    Stack_MailRewards,
    Stack_MailMessages,
    Stack_DailyGacha,
    Stack_AllianceHelp,
    stack_GlobalChat,
    stack_FactionFeudChat,
    Stack_StoreOffer,
    Stack_Battle,
    Stack_WarGame,
    Stack_Invasion,
    Stack_LTPVE,
    Stack_AllianceRequest,
    Stack_TournamentOfChamps,
    Stack_StoreOffer_Friends,
    Stack_StoreOffer_Bundles,
    Stack_StoreOffer_Support,
    Stack_AdsTheater,
    Stack_RBEEvents,
    Stack_RBEEvent_ToC
};
ENUM_NAMES(StackCountType, Stack_Roster, Stack_Loot, Stack_AllianceChat, Stack_Missions, Stack_Inventory, Stack_PVP,
           Stack_MailRewards, Stack_MailMessages, Stack_DailyGacha, Stack_AllianceHelp, stack_GlobalChat,
           stack_FactionFeudChat, Stack_StoreOffer, Stack_Battle, Stack_WarGame, Stack_Invasion, Stack_LTPVE,
           Stack_AllianceRequest, Stack_TournamentOfChamps, Stack_StoreOffer_Friends, Stack_StoreOffer_Bundles,
           Stack_StoreOffer_Support, Stack_AdsTheater, Stack_RBEEvents, Stack_RBEEvent_ToC);

inline constexpr int stackCountTypeCount = static_cast<int>(StackCountType::Stack_RBEEvent_ToC) + 1;
