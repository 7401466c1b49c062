#pragma once

#include "core/QelSingleton.h"
#include "core/util/Strings.h"
#include "engine/canvas/Sprite.h"

/// Fetches the icons of what a level can drop before its battle starts, and keeps them, so that the board can show
/// them without waiting. A reward is known here by the path of its icon.
class BattleIconPreloader : public QelSingleton<BattleIconPreloader> {
public:
    void CacheRewardEntrySprite(const std::string& iconPath);
    bool IsLoading() const;
    /// None for an icon that has not come.
    SpritePtr GetCachedRewardEntrySprite(std::string_view iconPath) const;
    /// Gives up the loads that are under way; what has come stays.
    void Clear();

private:
    struct Icon {
        SpritePtr sprite;
        int loadId = 0;
    };

    StringMap<Icon> icons;
};
