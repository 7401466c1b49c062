#include "resources/bundles/BattleIconPreloader.h"

#include "resources/loading/QelResourceManager.h"

void BattleIconPreloader::CacheRewardEntrySprite(const std::string& iconPath) {
    QelResourceManager& resources = *QelResourceManager::Instance();
    Icon& icon = icons[iconPath];
    if (icon.sprite || resources.IsLoading(icon.loadId)) return;
    const auto keep = [this, iconPath](SpritePtr sprite) { icons[iconPath].sprite = std::move(sprite); };
    icon.loadId = resources.LoadOnDemandLooseTextureToImage(iconPath, nullptr, {.loaded = {this, keep}});
}

bool BattleIconPreloader::IsLoading() const {
    const QelResourceManager& resources = *QelResourceManager::Instance();
    return std::ranges::any_of(icons, [&](const auto& icon) { return resources.IsLoading(icon.second.loadId); });
}

SpritePtr BattleIconPreloader::GetCachedRewardEntrySprite(std::string_view iconPath) const {
    const auto found = icons.find(iconPath);
    return found == icons.end() ? nullptr : found->second.sprite;
}

void BattleIconPreloader::Clear() {
    for (const auto& [path, icon] : icons) QelResourceManager::Instance()->StopLoadResourceRoutine(icon.loadId, true);
}
