#pragma once

#include <string_view>

#include "core/Neighbour.h"

/// The offer wall, which lists tasks outside the game that pay a currency.
class IOfferWall {
public:
    static constexpr Presence presence = Presence::NotBuilt;

    virtual void LoadOfferWall() {}
    virtual bool IsOfferWallAvailable() const { return false; }
    virtual void ShowOfferWall(std::string_view /*placement*/) {}
};
