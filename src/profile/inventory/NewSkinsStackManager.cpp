#include "profile/inventory/NewSkinsStackManager.h"

#include "engine/scene/ComponentClass.h"
#include "engine/storage/Preferences.h"
#include "profile/inventory/GRResourceData.h"
#include "superstars/tables/looks/SkinData.h"

COMPONENT(NewSkinsStackManager);

namespace {

constexpr char preferenceKey[] = "qel_skin_stack";

}  // namespace

// What cannot be read costs a badge and nothing else.
void NewSkinsStackManager::OnCreate() {
    Singleton::OnCreate();
    const std::optional<JsonValue> stored = ParseJson(Preferences::GetString(preferenceKey));
    if (!stored || !stored->is_object()) return;
    for (const auto& [skinId, awaitsPresentation] : stored->get_object()) {
        if (awaitsPresentation.is_bool()) newSkins.push_back({std::string(skinId), awaitsPresentation.get_bool()});
    }
}

void NewSkinsStackManager::Add(const std::string& skinId) {
    if (skinId.empty() || IsNew(skinId)) return;
    newSkins.push_back({skinId});
    SaveAndAnnounce(skinId, SkinStackType::New);
}

void NewSkinsStackManager::Remove(const std::string& skinId) {
    if (std::erase_if(newSkins, [&](const NewSkin& skin) { return skin.id == skinId; }) == 0) return;
    SaveAndAnnounce(skinId, SkinStackType::None);
}

void NewSkinsStackManager::SetUnlockPresentationPlayed(std::string_view skinId) {
    const auto skin = std::ranges::find(newSkins, skinId, &NewSkin::id);
    if (skin != newSkins.end() && std::exchange(skin->awaitsPresentation, false)) Save();
}

SkinStackType NewSkinsStackManager::GetStackType(std::string_view skinId) const {
    if (IsNew(skinId)) return SkinStackType::New;
    const bool isOwned = std::ranges::count(GRResourceData::Current().Skins, skinId, &SkinData::ID) > 0;
    return isOwned ? SkinStackType::None : SkinStackType::Locked;
}

std::vector<std::string> NewSkinsStackManager::GetSkinIDsForUnlockPresentation(std::string_view groupId) const {
    std::vector<std::string> ids;
    for (const NewSkin& skin : newSkins) {
        const SkinData* row = SkinDataManager::Instance().GetData(skin.id, AllowNull);
        if (skin.awaitsPresentation && (groupId.empty() || (row && row->SSGroupID == groupId))) ids.push_back(skin.id);
    }
    return ids;
}

bool NewSkinsStackManager::IsNew(std::string_view skinId) const {
    return std::ranges::find(newSkins, skinId, &NewSkin::id) != newSkins.end();
}

void NewSkinsStackManager::Save() const {
    JsonObject stored;
    for (const NewSkin& skin : newSkins) stored[skin.id] = skin.awaitsPresentation;
    Preferences::SetString(preferenceKey, WriteJson(stored));
}

void NewSkinsStackManager::SaveAndAnnounce(const std::string& skinId, SkinStackType type) {
    Save();
    newSkinCountChanged.Raise(GetNewSkinCount());
    GetChangedEvent(skinId).Raise(type);
}
