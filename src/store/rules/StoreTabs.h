#pragma once

#include "core/util/NamedEnum.h"

enum class OfferTypeEnum;

// The store shows the tabs `Friends`, `Bundles` and `Support`. The last three are names by which it can be opened.
NAMED_ENUM(StoreTabType, None, Friends, Bundles, Support, Offers, Cash, Gold);

StoreTabType GetOfferTabType(OfferTypeEnum type);
