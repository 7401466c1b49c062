/*
 * Writes the player's section of the save and reads it back by way of one shared list of keys.
 * ListKeys passes each key with its field to an archive: Writer turns the field into JSON through
 * an Encode overload, while Reader sets it to its default and then fills it through a Decode
 * overload. Both archives must therefore offer the same methods with matching parameters. The type
 * of a field picks the overloads, so changing that type can change the format of the save.
 */
#include "profile/save/PlayerDataSection.h"

#include "engine/base/Tolerating.h"
#include "inventory/rules/BoostItem.h"
#include "profile/account/GRPlayerData.h"
#include "profile/rules/SaveValues.h"
#include "social/feud/rules/FeudShow.h"
#include "ui/framework/notices/BasicNoticeNode.h"

namespace {

using Texts = std::vector<std::string>;
using Counts = PlayerTrackers::Counts;
using Notices = std::vector<BasicNoticeNode::Pointer>;
using ByPlacement = AdvertCounters::ByPlacement;
// The comparator is part of the map's type, so it has to match that of the account's maps, or
// TwoLists cannot deduce Value.
template <class Value>
using ById = std::map<std::string, Value, std::less<>>;

/// The keys of the section in their order, for a `Writer` or a `Reader`. A default that is not 0 or empty is named.
template <class Archive>
void ListKeys(GRPlayerData& account, Archive& archive) {
    SocialRecord& social = account.Social;
    AdvertCounters& adverts = account.Adverts;
    PlayerSettings& settings = account.Settings;

    archive.Field("PlayerName", account.PlayerName);
    archive.Field("MultiplayerPlayerName", account.MultiplayerPlayerName);
    archive.Field("MultiplayerBroadcastTimeLast", social.MultiplayerBroadcastTimeLast);
    archive.Field("SelectedWrestlerID", account.SelectedWrestlerID);
    archive.Field("SelectedConsumableIDs", account.SelectedConsumableIDs);
    archive.Field("SelectedDifficulty", account.SelectedDifficulty);
    // The keys are the stored format and differ from the field names in places, so a field can be
    // renamed but its key must stay.
    archive.Field("PVEStaminaTime", account.PVEStaminaFullAtTime);
    archive.Field("PVPStaminaTime", account.PVPStaminaFullAtTime);
    archive.Field("ExtraPVEStamina", account.ExtraPVEStamina);
    archive.Field("ExtraPVPStamina", account.ExtraPVPStamina);
    archive.Time("CreatedAt", account.CreatedAt);
    archive.Time("LevelupAt", account.LevelupAt);
    archive.Field("HighestPurchase", account.HighestPurchase);
    // Only Reader uses a fallback such as this -1, which an absent key then yields in place of 0.
    archive.Field("numLevelsSeen", account.numLevelsSeen, -1);
    archive.Field("seasonStoreRefreshTime", account.seasonStoreRefreshTime, -1);
    archive.Field("AnalyticsProperties", account.analyticsProperties);
    archive.Field("DailyRewardNoticeProgress", account.DailyRewardNotificationProgress, -1);
    archive.Field("DailyGachaLastReceivedTime", account.DailyGachaLastReceivedTime);
    archive.Time("ChatLastReceivedAt", social.ChatLastReceivedAt);
    archive.Time("HeartLastCountedAt", social.HeartLastCountedAt);
    archive.Field("HeartLastCount", social.HeartLastCount);
    archive.Time("AllianceChatLastReceivedAt", social.AllianceChatLastReceivedAt);
    archive.Field("SharedHealthAt", social.SharedHealthAt, -1);
    archive.Time("FactionFeudChatLastReceivedAt", social.FactionFeudChatLastReceivedAt);
    archive.Field("UsingFacebook", account.UsingSocial);
    archive.Field("LastRunRosterUpgradeVersion", account.LastRunRosterUpgradeVersion);

    // This is both fallback and filter: Reader puts it into the field first, and Decode then drops
    // the stored placements that it does not contain.
    const ByPlacement noViews = AdvertCounters::SetAdPlacementDictionaryValues(0);
    archive.Field("AdvertCountsThisTimeFrame", adverts.AdvertCountsThisTimeFrame, noViews);
    archive.Field("AdvertCountTimeFramesEnd", adverts.AdvertCountTimeFramesEnd, noViews);
    archive.Field("AdvertCountsLifetime", adverts.AdvertCountsLifetime, noViews);
    archive.Field("AdsTheaterLastWatchedIndex", adverts.AdsTheaterLastWatchedIndex);
    archive.Field("AdsTheaterExpirationTime", adverts.AdsTheaterExpirationTime);

    archive.Switches("DisableWarning", settings.DisableWarnings);
    archive.Switches("DisableNotification", settings.disableNotifications);
    archive.Field("LocalNotificationsEnabled", settings.LocalNotificationsEnabled, true);
    archive.Field("RosterSortType", settings.rosterSortType);
    archive.Field("RosterReverseSort", settings.rosterReverseSort);
    archive.Field("currentLevel", account.currentLevel);

    archive.TwoLists("BlockedUsers_uuid", "BlockedUsers_name", social.BlockedUsers);
    archive.TwoLists("RequestedFaction_id", "RequestedFaction_time", social.JoinRequestedFactions);
    // These values pass through as raw JSON, so their form is not checked here.
    for (const std::string_view key : feudShowKeys) archive.Unread(key, social.feudSeenFlags);
    archive.Field("Notices", account.Notices);
    archive.Field("Boosts", account.ActiveBoosts);
    archive.Field("FTETracker", account.Trackers.FTETracker);
    archive.Field("PurchaseTracker", account.Trackers.PurchaseTracker);
    archive.Field("NewWeaponTracker", account.Trackers.NewWeaponTracker);
    archive.Field("Badging", account.StoredBadgeCounts);
    archive.Time("FTECompleteAt", account.FTECompleteAt);
}

// How each type of field is written.

template <class Plain>
JsonValue Encode(const Plain& value) {
    // Types without an overload of their own end up here. The overloads below are no templates, so
    // they win wherever the type matches exactly.
    return boost::json::value_from(value);
}

JsonValue Encode(int64_t number) {
    // Without this overload the template above would take the field and write a plain number,
    // whatever its size.
    return WriteLong(number);
}

JsonValue Encode(uint64_t number) {
    return WriteLong(number);
}

JsonValue Encode(RosterSortType sortType) {
    return JsonValue(GetEnumName(sortType));
}

JsonValue Encode(const std::optional<std::string>& text) {
    // No text becomes null and not "", so that a blocked user without a name can be told from one
    // whose name is empty.
    return text ? JsonValue(*text) : JsonValue();
}

JsonValue Encode(const JsonObject& properties) {
    // The object is stored as a text that contains JSON, not as a nested object, and the Decode
    // for JsonObject parses that text again.
    return JsonValue(WriteJson(properties));
}

JsonValue Encode(const Counts& counts) {
    JsonArray entries;
    entries.reserve(counts.size());
    // A count of 3 under "intro" becomes {"KEY": "intro", "VALUE": 3}, the form that DecodeEntry
    // expects.
    for (const auto& [key, count] : counts) entries.push_back(JsonObject{{"KEY", key}, {"VALUE", count}});
    return entries;
}

JsonValue Encode(const Notices& notices) {
    JsonArray entries;
    for (const BasicNoticeNode::Pointer& notice : notices) {
        // A notice that serializes to an empty object leaves no entry in the list.
        if (JsonObject entry = notice->Serialize(); !entry.empty()) entries.push_back(std::move(entry));
    }
    return entries;
}

JsonValue Encode(const std::vector<BoostItem>& boosts) {
    JsonArray entries;
    // The entry is created in the array as an object and filled in place, which is why get_object
    // may be called on it unchecked.
    for (const BoostItem& boost : boosts) boost.SaveToDict(entries.emplace_back(JsonObject()).get_object());
    return entries;
}

// The archive for saving. It takes fallbacks only so that ListKeys can call both archives alike,
// and a field that equals its default is written all the same.
class Writer {
public:
    JsonObject section;

    // type_identity_t keeps the fallback out of the deduction, so Type comes from the field alone
    // and a literal such as -1 is converted to it.
    template <class Type>
    void Field(std::string_view key, const Type& value, const std::type_identity_t<Type>& /*fallback*/ = {}) {
        // emplace does not replace a key that is present, so a key listed twice would keep its
        // first value.
        section.emplace(key, Encode(value));
    }
    void Time(std::string_view key, int64_t seconds) { Field(key, seconds); }

    template <class Kind>
    void Switches(const std::string& prefix, const std::set<Kind>& switchedOn) {
        // Each value of the enum gets its own key, the prefix followed by the value's name, with
        // false for those that are not in the set.
        for (const Kind kind : GetEnumNames(Kind()).values) {
            Field(prefix + std::string(GetEnumName(kind)), switchedOn.contains(kind));
        }
    }

    template <class Value>
    void TwoLists(std::string_view idsKey, std::string_view valuesKey, const ById<Value>& map) {
        // The map becomes two parallel arrays: "a" with 1 and "b" with 2 give ["a", "b"] and [1,
        // 2]. Equal positions are all that pairs them again, so both must grow in the same step.
        JsonArray ids;
        JsonArray values;
        for (const auto& [id, value] : map) {
            ids.emplace_back(id);
            values.push_back(Encode(value));
        }
        section.emplace(idsKey, std::move(ids));
        section.emplace(valuesKey, std::move(values));
    }

    void Unread(std::string_view key, const JsonObject& kept) {
        // The value goes out as it was read, and a flag that was not stored gets no key.
        if (const JsonValue* value = kept.if_contains(key)) section.emplace(key, *value);
    }
};

// How each type of field is read from a key that is present. The field holds its default, and is left so by a throw.

void Decode(const JsonObject& section, std::string_view key, bool& flag) {
    flag = QZUtils::LoadBool(section, key, flag);
}

void Decode(const JsonObject& section, std::string_view key, int& number) {
    number = QZUtils::LoadInt(section, key, number);
}

void Decode(const JsonObject& section, std::string_view key, uint32_t& number) {
    number = QZUtils::LoadUint(section, key, number);
}

void Decode(const JsonObject& section, std::string_view key, int64_t& number) {
    number = QZUtils::LoadLong(section, key, number);
}

void Decode(const JsonObject& section, std::string_view key, uint64_t& number) {
    number = QZUtils::LoadULong(section, key, number);
}

void Decode(const JsonObject& section, std::string_view key, std::string& text) {
    text = QZUtils::LoadString(section, key, text);
}

void Decode(const JsonObject& section, std::string_view key, std::optional<std::string>& text) {
    text = QZUtils::TryLoadString(section, key);
}

void Decode(const JsonObject& section, std::string_view key, RosterSortType& sortType) {
    // A text that names no value of the enum keeps the default that sortType already holds.
    sortType = ParseEnum<RosterSortType>(QZUtils::LoadString(section, key)).value_or(sortType);
}

void Decode(const JsonObject& section, std::string_view key, Texts& texts) {
    for (const JsonValue& text : QZUtils::LoadList(section, key)) {
        // An entry that is no string becomes an empty text instead of being skipped, so the
        // entries after it keep their positions.
        texts.emplace_back(text.is_string() ? std::string_view(text.get_string()) : "");
    }
}

void Decode(const JsonObject& section, std::string_view key, JsonObject& properties) {
    // This undoes the text form that Encode gives the object. A text that does not parse becomes
    // null, whose as_object throws before the assignment, so the properties keep their default.
    properties = ParseJson(QZUtils::LoadString(section, key)).value_or(JsonValue()).as_object();
}

// Where there are no adverts, nobody can say which placements are gone, so all are kept.
void Decode(const JsonObject& section, std::string_view key, ByPlacement& counters) {
    const JsonObject& stored = section.at(key).as_object();
    // The result is gathered apart, because the loop still needs counters as its filter and a
    // throw must leave them whole. With A and B known, a stored A: 3, B: 1, C: 5 gives A: 3, B: 1.
    ByPlacement read;
    for (const auto& entry : stored) {
        if (!counters.empty() && !counters.contains(entry.key())) continue;
        read[std::string(entry.key())] = QZUtils::LoadLong(stored, entry.key());
    }
    counters = std::move(read);
}

void DecodeEntry(const JsonObject& entry, Counts& counts) {
    // Of two entries with the same key the first stays, and an entry without a "VALUE" counts as
    // 1.
    counts.emplace(QZUtils::LoadString(entry, "KEY", ""), QZUtils::LoadInt(entry, "VALUE", 1));
}

void DecodeEntry(const JsonObject& entry, Notices& notices) {
    // An entry for which Deserialize gives null is passed over.
    if (BasicNoticeNode::Pointer notice = BasicNoticeNode::Deserialize(entry)) notices.push_back(std::move(notice));
}

void DecodeEntry(const JsonObject& entry, std::vector<BoostItem>& boosts) {
    boosts.push_back(BoostItem::Deserialize(entry));
}

std::string SomethingIn(std::string_view key) {
    return fmt::format("Something in the save's \"{}\"", key);
}

/// This one is for the lists of objects, where an odd entry costs only itself.
template <class List>
void Decode(const JsonObject& section, std::string_view key, List& list) {
    // Entries are appended, which relies on Field having emptied the list. The overloads above win
    // for their own types, so a type that comes here needs a DecodeEntry.
    for (const JsonValue& entry : QZUtils::LoadList(section, key)) {
        Tolerating(SomethingIn(key), [&] { DecodeEntry(entry.as_object(), list); });
    }
}

// The archive for loading. It only refers to the section, which must outlive it.
class Reader {
public:
    const JsonObject& section;

    template <class Type>
    void Field(std::string_view key, Type& value, const std::type_identity_t<Type>& fallback = {}) {
        // The default goes in before the key is looked for. An absent key thus leaves it, Decode
        // can use it as its own fallback, and lists do not keep entries from an earlier load.
        value = fallback;
        if (section.contains(key)) Tolerating(SomethingIn(key), [&] { Decode(section, key, value); });
    }

    /// Times are read as 32 bits without a sign, although they are held in 64.
    void Time(std::string_view key, int64_t& seconds) {
        // Field sets this to 0 before anything reads it, so it needs no initial value. Its type is
        // what selects the Decode that calls LoadUint.
        uint32_t stored;
        Field(key, stored);
        seconds = stored;
    }

    template <class Kind>
    void Switches(const std::string& prefix, std::set<Kind>& switchedOn) {
        // Only switches that are on are inserted below, so those from an earlier load have to go
        // first. A key that is absent counts as off.
        switchedOn.clear();
        for (const Kind kind : GetEnumNames(Kind()).values) {
            if (QZUtils::LoadBool(section, prefix + std::string(GetEnumName(kind)), false)) switchedOn.insert(kind);
        }
    }

    /// Lists of different lengths cannot be paired, and leave the map empty.
    template <class Value>
    void TwoLists(std::string_view idsKey, std::string_view valuesKey, ById<Value>& map) {
        map.clear();
        if (!section.contains(idsKey) || !section.contains(valuesKey)) return;
        Tolerating(SomethingIn(idsKey), [&] {
            // A value of the wrong shape throws and ends the pairing, but pairs entered before it
            // stay in the map. A repeated id keeps its first value.
            const auto ids = boost::json::value_to<Texts>(section.at(idsKey));
            const JsonArray& values = section.at(valuesKey).as_array();
            if (ids.size() != values.size()) return;
            // Not every player who was blocked has a name.
            for (size_t i = 0; i < ids.size(); ++i)
                map.emplace(ids[i], values[i].is_null() ? Value() : boost::json::value_to<Value>(values[i]));
        });
    }

    void Unread(std::string_view key, JsonObject& kept) {
        // The value is stored under its own key, where Writer looks for it, and an absent key adds
        // nothing.
        if (const JsonValue* value = section.if_contains(key)) kept[key] = *value;
    }
};

}  // namespace

JsonObject PlayerDataSection::Write(GRPlayerData& account) {
    // This has to precede ListKeys, which writes the boosts as it finds them.
    SaveOneTimeBoosts(account.ActiveBoosts);
    Writer writer;
    ListKeys(account, writer);
    // A member of a local object is not moved by a plain return, so without std::move the whole
    // section would be copied.
    return std::move(writer.section);
}

void PlayerDataSection::Read(GRPlayerData& account, const JsonObject& section) {
    Reader reader{section};
    ListKeys(account, reader);
}
