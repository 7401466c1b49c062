#pragma once

#include "core/util/OpenEnum.h"

// clang-format off
/// The badges of the menus. Saves hold these names as they are spelled here. A new feature adds its own with `BADGE`.
OPEN_ENUM(StackCountType,
    Stack_Roster, Stack_Loot, Stack_AllianceChat, Stack_Missions, Stack_Inventory, Stack_PVP, Stack_MailRewards,
    Stack_MailMessages, Stack_DailyGacha, Stack_AllianceHelp, stack_GlobalChat, stack_FactionFeudChat,
    Stack_StoreOffer, Stack_Battle, Stack_WarGame, Stack_Invasion, Stack_LTPVE, Stack_AllianceRequest,
    Stack_TournamentOfChamps, Stack_StoreOffer_Friends, Stack_StoreOffer_Bundles, Stack_StoreOffer_Support,
    Stack_AdsTheater, Stack_RBEEvents, Stack_RBEEvent_ToC);
// clang-format on
