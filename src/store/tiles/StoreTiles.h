#pragma once

#include <numeric>

#include "engine/base/Callback.h"
#include "engine/canvas/Sprite.h"
#include "store/StoreOrder.h"
#include "ui/framework/lists/TileList.h"

class CharacterRewardItem;
class Countdown;
class Image;
class ItemTileScript;
class Label;
class OfferHero;
class PricePlate;

/// What the tiles of one screen have in common.
struct StoreSeller {
    ProposalContext context = {ProposalLocationType::store, "store"};
    /// It runs once the goods have been presented.
    Callback<> onBought = {};
};

/// The base of the tiles that sell one `StoreOrder`. The price plate buys it, and the rest of the tile opens its
/// dialog.
class StoreTile : public Component {
public:
    void Describe(Fields& f) override;

    /// The index is the tile's place on its screen.
    void Setup(const StoreOrder& newOrder, int index, const StoreSeller& newSeller = {});

protected:
    /// The tile has shown other orders before, so this sets all that may differ.
    virtual void Populate() = 0;
    /// Says why the order cannot be bought, as a text key. It is empty if it can.
    virtual std::string FindObstacle() const { return {}; }
    /// Opens the dialog.
    void OnInfoButtonClick();

    StoreOrder order;
    int itemIndex = 0;
    Ref<PricePlate> buyButton;

private:
    void OnBuyButtonClicked();
    void Sell(bool directBuy);

    StoreSeller seller;
    Ref<Label> title;
    /// It marks an offer that the player has not tapped yet.
    Ref<SceneObject> newBadge;
};

/// The labels that make an order look like a bargain. Each stands on a parent that is there only with a text.
class SaleMarks : public Component {
public:
    void Describe(Fields& f) override;
    void Show(const StoreOrder& order);

private:
    Ref<Label> promotion, originalPrice, stockText;
    Ref<Countdown> timer;
    /// There is room for one note beside the promotion; the stock only shows where nothing else does.
    bool sharesPlace = false;
};

/// An offer on a banner as wide as the list: its hero, its goods and its price.
class StoreOfferTile : public StoreTile {
public:
    void Describe(Fields& f) override;

private:
    void Populate() override;

    Ref<Image> backdrop;
    /// Banners take these in turn.
    std::vector<SpritePtr> backdrops;
    Ref<OfferHero> hero;
    std::vector<Ref<ItemTileScript>> goods;
    std::vector<Ref<Label>> amounts;
    Ref<Label> tagline;
    Ref<SaleMarks> marks;
};

/// A card, three of which fill a line: a pack for money, a conversion, or one of the smaller offers.
class StorePackTile : public StoreTile {
public:
    void Describe(Fields& f) override;

private:
    void Populate() override;

    Ref<Image> picture;
    Ref<SceneObject> portraitFrame;
    Ref<Label> amount;
    Ref<SaleMarks> marks;
};

/// A card with the shards of one wrestler, and how many of them the player has.
class StoreSeasonOfferTile : public StoreTile {
public:
    void Describe(Fields& f) override;

    /// Refuses taps until the next `Setup`, while the season store waits for its new stock.
    void DisableTile();

private:
    void Populate() override;
    std::string FindObstacle() const override;
    void UpdateTileState();

    Ref<CharacterRewardItem> characterTile;
    Ref<Label> amount, stockText;
    bool isDisabled = false;
};

/// Appends a section of such tiles to a list.
template <std::derived_from<StoreTile> Tile>
void AddStoreTiles(TileList& list, const std::vector<StoreOrder>& orders, const ListSection& section,
                   const StoreSeller& seller = {}, int firstIndex = 0) {
    std::vector<int> indices(orders.size());
    std::iota(indices.begin(), indices.end(), 0);
    list.Add<Tile>(
        indices, [=](Tile& tile, int i) { tile.Setup(orders[i], firstIndex + i, seller); }, section);
}
