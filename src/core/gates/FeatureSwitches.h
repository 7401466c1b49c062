/*
 * Gives each gate that code asks for a fixed function, so that callers need not spell its name.
 * The named functions pass an enum value through `IsOn`, while `IsGateActive` takes a text that
 * has to be parsed first. Both routes end in `FeatureGateManager::IsFeatureActive`, which works
 * out the answer anew on each call. Code that needs one steady answer over several steps should
 * therefore ask once and keep the result.
 */
#pragma once

#include "core/gates/FeatureGateManager.h"

/// The gates that the game's code asks for by name: `FeatureSwitches::Mail_Active()`.
class FeatureSwitches {
public:
    // For names that arrive as data. A text that names no gate is simply off, with no error.
    static bool IsGateActive(std::string_view gate) { return FeatureGateManager::IsFeatureActive(gate); }

    static bool NewOptions() { return IsOn(FeatureGate::newOptions); }
    static bool AgeGate_Active() { return IsOn(FeatureGate::age_gate); }
    // A function's name may differ from its gate's. The table and the segment know only the gate,
    // here `gate_faction_security`.
    static bool DevFaction_SecurityUpdate_Active() { return IsOn(FeatureGate::gate_faction_security); }
    static bool Boosts_Active() { return IsOn(FeatureGate::consumable_boosts); }
    static bool Faction_Active() { return IsOn(FeatureGate::gate_faction); }
    static bool Mail_Active() { return IsOn(FeatureGate::gate_mail); }
    static bool Chat_V2() { return IsOn(FeatureGate::chatV2); }
    static bool AdVideo_Active() { return IsOn(FeatureGate::gate_video_ads); }
    static bool TournamentOfChampions() { return IsOn(FeatureGate::tournament_of_champions); }
    static bool HCContracts_Active() { return IsOn(FeatureGate::gate_hc_contract); }
    static bool FactionWars_r14_Active() { return IsOn(FeatureGate::gate_faction_wars); }
    static bool RBE_Active() { return IsOn(FeatureGate::gate_rbe); }
    static bool InterstitialAds_Active() { return IsOn(FeatureGate::gate_interstitial_ads); }
    static bool Realtime_Access_Manager_Active() { return IsOn(FeatureGate::gate_chat_access_manager); }
    static bool Dev_TutorialAutoSkip() { return IsOn(FeatureGate::auto_skip_tutorial); }
    static bool FightCardHub_Alt() { return IsOn(FeatureGate::fightcardhub_alt); }
    static bool M6_PreMatch() { return IsOn(FeatureGate::m6_pre_match); }
    static bool UseTutorialTips() { return IsOn(FeatureGate::use_tutorial_tips); }
    static bool UseQelCoreTutorial() { return IsOn(FeatureGate::qelcore_tutorial); }
    static bool PrematchCharacterUpsell() { return IsOn(FeatureGate::prematch_character_upsell); }
    static bool HardLevelUI() { return IsOn(FeatureGate::hard_level_ui); }
    static bool SeasonStoreV2() { return IsOn(FeatureGate::season_store_v2); }
    static bool SimlifiedMainmenuButtons_Active() { return IsOn(FeatureGate::simlified_mainmenu_buttons); }
    static bool WinStreakAutoPopUps_Active() { return IsOn(FeatureGate::win_streak_auto_pop_ups); }
    static bool SeparatedTicketStore() { return IsOn(FeatureGate::separated_ticket_store); }

private:
    // A misspelt gate fails to compile here, whereas `IsGateActive` would answer false.
    static bool IsOn(FeatureGate gate) { return FeatureGateManager::IsFeatureActive(gate); }
};
