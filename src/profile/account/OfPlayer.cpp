#include "profile/account/OfPlayer.h"

#include "profile/account/GRPlayerData.h"

std::string OfPlayer(std::string_view key) {
    return fmt::format("{}_{}", key, GRPlayerData::Current().ID);
}
