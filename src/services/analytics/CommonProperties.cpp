/*
 * Collects a snapshot of the build, device, player and balances for the main sink to attach to an
 * event. General values come first, then saved user properties, and the player's part only if
 * PlayerInfoScript has an instance. The snapshot is taken when an event is sent, not when it is
 * tracked, so an event that waited for a profile carries the state at its delivery. Values that
 * are not known are mostly left out rather than sent empty.
 */
#include "services/analytics/CommonProperties.h"

#include "battle/board/tables/LevelData.h"
#include "core/gates/FeatureSwitches.h"
#include "core/platform/Platform.h"
#include "core/time/ServerClock.h"
#include "core/util/Guid.h"
#include "core/util/QelCSUtils.h"
#include "engine/scene/World.h"
#include "modes/events/IEventCalendar.h"
#include "net/transport/JVSettings.h"
#include "profile/PlayerInfoScript.h"
#include "profile/account/GRPlayerData.h"
#include "profile/inventory/GRResourceData.h"
#include "resources/quality/DeviceInfo.h"
#include "services/analytics/GRAnalyticsManager.h"
#include "story/IStory.h"
#include "ui/framework/screens/ITutorial.h"

namespace {

void AddText(JsonObject& properties, std::string_view key, std::string_view text) {
    if (!text.empty()) properties[key] = text;
}

void AddUserProperties(JsonObject& properties) {
    const Ref<GRAnalyticsManager> analytics = GRAnalyticsManager::Instance();
    // The first name is the key sent, the second the name in the save: "ab_group" goes out as
    // "ab_test".
    for (const auto& [key, name] : {std::pair("ab_test", "ab_group"), {"first_play_time", "first_play_time"}}) {
        // GetProperty gives null without a profile or a stored value. Null is not a string, so the
        // key is then left out.
        if (const JsonValue value = analytics->GetProperty(name); value.is_string())
            AddText(properties, key, value.get_string());
    }
    if (analytics->GetProperty("internal_device") == true) properties["filter_type"] = "Test";
}

void AddPlayer(JsonObject& properties) {
    const GRPlayerData& player = GRPlayerData::Current();
    AddText(properties, "player_id", player.ID);
    properties["player_level"] = player.currentLevel;
    const LevelDataManager& levels = LevelDataManager::Instance();
    // The count is checked first, so an empty level table reports false without asking
    // AtEndOfContent.
    properties["end_of_content"] = levels.GetLevelCount() > 0 && levels.AtEndOfContent(player.GetLevelProgress());
    // With the switch off the key is absent, which is different from false.
    if (FeatureSwitches::UseQelCoreTutorial())
        properties["tutorial_completed"] = Neighbour<ITutorial>().IsFTUEComplete();

    const IStory::RemainingQuests quests = Neighbour<IStory>().CountRemainingQuests();
    properties["main_quests_remaining"] = quests.main;
    properties["side_quests_remaining"] = quests.side;
}

void AddBalances(JsonObject& properties) {
    const GRResourceData& resources = GRResourceData::Current();
    properties["lives"] = resources.HealthPack();
    properties["hard_currency_balance"] = resources.HardCurrency();
    properties["soft_currency_balance"] = resources.SoftCurrency();
    properties["infinite_hearts_balance"] = Neighbour<IEventCalendar>().GetInfiniteHeartsSecondsLeft();
    // An empty roster sends no count at all, not 0.
    if (!resources.Wrestlers.empty()) properties["roster_count"] = resources.Wrestlers.size();
}

}  // namespace

JsonObject Analytics::GetCommonProps() {
    const auto skew = std::chrono::duration_cast<std::chrono::seconds>(QZUtils::GetServerTimeDiff());
    // The id is drawn anew on each call, so the result must not be kept and reused for several
    // events.
    JsonObject properties{{"schema_version", "1.2"},
                          {"device_event_id", NewGuid()},
                          {"bundle_id", JVSettings::bundleIdentifier},
                          {"time_skew", skew.count() % 60},
                          {"graphics_memory", WorldService<DeviceInfo>().graphicsMemoryMB},
                          {"push_enabled", QelCSUtils::IsPushNotificationsEnabled()},
                          {"data_connection_type", "wifi"},
                          {"iap_ignore_mode", Platform::iapIgnoreMode ? "enabled" : "disabled"}};
    AddUserProperties(properties);
    if (PlayerInfoScript::Instance()) {
        AddPlayer(properties);
        AddBalances(properties);
    }
    return properties;
}
