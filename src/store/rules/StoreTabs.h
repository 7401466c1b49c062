#pragma once

#include "core/util/NamedEnum.h"

class OffersData;
enum class OfferTypeEnum;

// The store shows the tabs `Friends`, `Bundles` and `Support`. The last three are names by which it can be opened.
NAMED_ENUM(StoreTabType, None, Friends, Bundles, Support, Offers, Cash, Gold);

StoreTabType GetOfferTabType(OfferTypeEnum type);
/// Whether the store lists an offer that is running. It keeps a piggy bank back until that is full, and a pack of
/// diamonds unless it is featured.
bool IsOnShelf(const OffersData& offer);
