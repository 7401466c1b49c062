#pragma once

#include <string>
#include <vector>

/// Somebody with whose account the player can sign in. They are invented, and stand in for the people whom a social
/// network would know; the last one stands for whoever uses this computer.
struct SocialAccount {
    /// The game server knows him by this: "fb_" for the social network or "ai_" for the platform, and his id there.
    std::string alias;
    /// This is a text or a text key.
    std::string name;
    /// Names his picture for `SocialPortraits`.
    std::string portrait;

    static const std::vector<SocialAccount>& List();
    /// Returns null if nobody has that alias.
    static const SocialAccount* Find(const std::string& alias);
};
