#pragma once

#include "core/util/NamedEnum.h"

/// A named switch for a feature, spelled as the gate table and the segmentation service spell it.
NAMED_ENUM(FeatureGate, none, gate_faction_security, gate_pvp_v2_update, chatV2, gate_hc_contract, gate_faction_wars,
           gate_rbe, gate_interstitial_ads, gate_chat_access_manager, auto_skip_tutorial, age_gate,
           gate_fightcard_formations, gate_fightcard_reward_tiers, fightcardhub_alt, first_playable, newOptions,
           gate_ip_from_external, FindEngagementCurrencies, gate_health_on, tutorial_skip, popup_tips, m6_pre_match,
           resurrect, city, disable_alternate_abilities, instant_auto_convert, aspectPointer, gate_crew_max_level,
           use_tutorial_tips, consumable_boosts, auto_unlock_character_shard, gate_faction, gate_inventory,
           heart_donation, gate_video_ads, gate_mail, hard_level_ui, season_store_v2, prematch_character_upsell,
           tournament_of_champions, no_select_char_prebattle, simlified_mainmenu_buttons, win_streak_auto_pop_ups,
           power_targeting, separated_ticket_store, qelcore_tutorial);
