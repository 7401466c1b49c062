#pragma once

#include "core/Singleton.h"
#include "engine/templates/TemplateRef.h"
#include "profile/tiles/RewardTile.h"
#include "ui/framework/widgets/UIButtonArtSpawner.h"

/// Puts the right tile for a reward into a panel, and tells the price plates which picture a currency has. It is part
/// of "ui/services".
class ItemManager : public Singleton<ItemManager>, public ICurrencyIcons {
public:
    void Describe(Fields& f) override;

    /// Posters, currencies and skins have tiles. Any other reward gives none.
    Ref<RewardTile> PopulateItemPanel(Ref<SceneObject> parent, const RewardEntry& reward,
                                      const RewardTileOptions& options = {}) const;
    /// Shows a currency or a poster, and nothing for another reward. Gives the amount to show beside it.
    static int LoadItemSpriteToImage(Ref<Image> image, const RewardEntry& reward);

    std::string GetIconTexture(std::string_view currencyId) const override;

private:
    TemplateRef<RewardTile> posterTile;
    TemplateRef<RewardTile> currencyTile;
    TemplateRef<RewardTile> skinTile;
};
