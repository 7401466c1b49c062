#include "story/compendium/GRCompendiumData.h"

#include "core/json/FieldReaders.h"
#include "core/time/ServerClock.h"
#include "profile/save/Saved.h"

namespace {

using Ticks = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;
constexpr std::chrono::local_days firstDay{std::chrono::year(1) / 1 / 1};

using SavedList = std::pair<std::string_view, std::optional<GRCompendiumData::Ids> GRCompendiumData::*>;

constexpr SavedList badgeLists[] = {{"Friends", &GRCompendiumData::Friends},
                                    {"NeverUsedFriends", &GRCompendiumData::NeverUsedFriends},
                                    {"Quests", &GRCompendiumData::Quests}};
constexpr SavedList photoLists[] = {{"Unlocked", &GRCompendiumData::Unlocked}, {"Badged", &GRCompendiumData::Badged}};

std::string WriteLists(const GRCompendiumData& data, std::span<const SavedList> lists) {
    JsonObject text;
    for (const auto& [key, list] : lists)
        text[key] = data.*list ? boost::json::value_from(*(data.*list)) : JsonValue(nullptr);
    return WriteJson(std::move(text));
}

void ReadLists(GRCompendiumData& data, std::span<const SavedList> lists, const std::string& text) {
    const JsonObject saved = ParseJsonOrThrow(text.empty() ? "{}" : text).as_object();
    for (const auto& [key, list] : lists) {
        const JsonValue* ids = saved.if_contains(key);
        if (ids && !ids->is_null()) data.*list = QZUtils::LoadList<std::string>(saved, key);
    }
}

std::string WriteFeed(const std::vector<PostInfo>& feed) {
    JsonArray entries;
    for (const PostInfo& event : feed) {
        JsonObject entry{{"type", event.type}, {"id", event.id}, {"time", event.time}};
        if (!event.likeables.empty()) entry["likeables"] = boost::json::value_from(event.likeables);
        entries.push_back(std::move(entry));
    }
    return WriteJson(std::move(entries));
}

}  // namespace

std::string PostInfo::WriteTime(DateTime time) {
    return std::to_string(Ticks(QZUtils::ToLocalTime(time) - firstDay).count());
}

DateTime PostInfo::GetTime() const {
    const DateTime now = QZUtils::ServerTimeUtc();
    const Ticks age = QZUtils::ToLocalTime(now) - firstDay - Ticks(QZUtils::ParseInvariantDefault<int64_t>(time));
    return now - std::chrono::duration_cast<TimeSpan>(age);
}

GRCompendiumData& GRCompendiumData::Current() {
    return Saved<GRCompendiumData>();
}

JsonObject GRCompendiumData::ToDict() const {
    JsonObject section;
    section["EventFeedList"] = WriteFeed(EventFeedList);
    if (!NewFeedIdList.empty()) section["NewFeedIdList"] = boost::json::value_from(NewFeedIdList);
    section["compendiumBadgeData"] = WriteLists(*this, badgeLists);
    section["compendiumPhotoData"] = WriteLists(*this, photoLists);
    return section;
}

void GRCompendiumData::LoadFromDict(const JsonObject& section) {
    const std::string feed = QZUtils::LoadString(section, "EventFeedList", "");
    const JsonValue entries = ParseJsonOrThrow(feed.empty() ? "[]" : feed);
    for (const auto& fields : FromWire<std::vector<JsonObject>>(entries)) {
        PostInfo event{.type = QZUtils::LoadString(fields, "type", ""),
                       .id = QZUtils::LoadString(fields, "id", ""),
                       .time = QZUtils::LoadString(fields, "time", ""),
                       .likeables = QZUtils::TryLoadList<std::string>(fields, "likeables").value_or(Ids())};
        if (!event.type.empty() && !event.id.empty() && !FindEvent(event.id)) EventFeedList.push_back(std::move(event));
    }
    NewFeedIdList = QZUtils::TryLoadList<std::string>(section, "NewFeedIdList").value_or(Ids());
    ReadLists(*this, badgeLists, QZUtils::LoadString(section, "compendiumBadgeData", ""));
    ReadLists(*this, photoLists, QZUtils::LoadString(section, "compendiumPhotoData", ""));
}

PostInfo* GRCompendiumData::FindEvent(std::string_view eventId) {
    const auto event = std::ranges::find(EventFeedList, eventId, &PostInfo::id);
    return event != EventFeedList.end() ? &*event : nullptr;
}

bool GRCompendiumData::Holds(const std::optional<Ids>& ids, std::string_view id) {
    return ids && std::ranges::find(*ids, id) != ids->end();
}

bool GRCompendiumData::AddTo(std::optional<Ids>& ids, std::string_view id) {
    if (Holds(ids, id)) return false;
    if (!ids) ids.emplace();
    ids->emplace_back(id);
    return true;
}
