#pragma once

#include "engine/scene/Component.h"

class CharacterLoader;
class Image;
class Label;
class PosterData;
class RewardEntry;
struct StoreOrder;

/// What an order is advertised with: the wrestler or the skin that it brings or shows, as a figure, or else its
/// picture. Templates place it with `{"use": "store/offer-hero", "box": [300, 260]}`.
class OfferHero : public Component {
public:
    /// The poster that the item is, or that its shards make; null for any other item.
    static const PosterData* FindPoster(const RewardEntry& item);

    void Describe(Fields& f) override;

    void Show(const StoreOrder& order);
    /// Has the figure, if there is one, cheer.
    void Cheer();

private:
    Ref<CharacterLoader> figure;
    Ref<Image> picture;
};

/// The power of the wrestler whom an order brings, on a slot: `{"use": "store/power-slot"}`.
class OfferPowerSlot : public Component {
public:
    void Describe(Fields& f) override;

    /// It switches itself off for an order without a wrestler.
    void Show(const StoreOrder& order);

private:
    Ref<Image> icon;
    Ref<Label> title, description;
};
