/*
 * Keeps a JSON object in the preferences that maps each new skin's id to whether its unlock
 * presentation is still to play. Each call reads the stored text again, and the calls that change
 * it write the whole object back, so no copy in memory can go stale. Being in the object is what
 * makes a skin new; the value matters only for the presentation. Add and Remove write before they
 * announce, because the announced count is read back from the store.
 */
#include "profile/inventory/NewSkinsStackManager.h"

#include "core/json/Json.h"
#include "engine/scene/ComponentClass.h"
#include "engine/storage/Preferences.h"
#include "profile/account/OfPlayer.h"
#include "profile/inventory/GRResourceData.h"
#include "superstars/tables/looks/SkinData.h"

COMPONENT(NewSkinsStackManager);

namespace {

constexpr std::string_view preferenceKey = "qel_skin_stack";

/// Returns for each new skin, oldest first, whether its presentation is still to play. What cannot be read costs a
/// badge and nothing else.
JsonObject ReadNewSkins() {
    const std::optional<JsonValue> stored = ParseJson(Preferences::GetString(OfPlayer(preferenceKey)));
    return stored && stored->is_object() ? stored->get_object() : JsonObject();
}

void WriteNewSkins(const JsonObject& skins) {
    Preferences::SetString(OfPlayer(preferenceKey), WriteJson(skins));
}

}  // namespace

void NewSkinsStackManager::Add(const std::string& skinId) {
    JsonObject skins = ReadNewSkins();
    // An id that is already there keeps its value, so adding a skin twice neither replays its
    // presentation nor raises an event.
    if (skinId.empty() || !skins.emplace(skinId, true).second) return;
    WriteNewSkins(skins);
    Announce(skinId, SkinStackType::New);
}

void NewSkinsStackManager::Remove(const std::string& skinId) {
    JsonObject skins = ReadNewSkins();
    // The stable erase keeps the others in order, which "oldest first" relies on.
    if (skins.stable_erase(skinId) == 0) return;
    WriteNewSkins(skins);
    Announce(skinId, SkinStackType::None);
}

void NewSkinsStackManager::SetUnlockPresentationPlayed(std::string_view skinId) {
    JsonObject skins = ReadNewSkins();
    // Without this check the assignment below would insert the id and make the skin new.
    if (!skins.contains(skinId)) return;
    skins[skinId] = false;
    WriteNewSkins(skins);
}

SkinStackType NewSkinsStackManager::GetStackType(std::string_view skinId) const {
    // Being new is tested before ownership, so a stored skin is New even if the player's list
    // lacks it.
    if (ReadNewSkins().contains(skinId)) return SkinStackType::New;
    const bool isOwned = std::ranges::count(GRResourceData::Current().Skins, skinId, &SkinData::ID) > 0;
    return isOwned ? SkinStackType::None : SkinStackType::Locked;
}

int NewSkinsStackManager::GetNewSkinCount() const {
    return static_cast<int>(ReadNewSkins().size());
}

std::vector<std::string> NewSkinsStackManager::GetSkinIDsForUnlockPresentation(std::string_view groupId) const {
    std::vector<std::string> ids;
    for (const auto& [id, awaitsPresentation] : ReadNewSkins()) {
        const SkinData* row = SkinDataManager::Instance().GetData(id, AllowNull);
        // A skin without a row still counts when all groups are asked for, but belongs to no
        // particular group.
        if (awaitsPresentation == true && (groupId.empty() || (row && row->SSGroupID == groupId))) ids.emplace_back(id);
    }
    return ids;
}

void NewSkinsStackManager::Announce(const std::string& skinId, SkinStackType type) {
    newSkinCountChanged.Raise(GetNewSkinCount());
    GetChangedEvent(skinId).Raise(type);
}
