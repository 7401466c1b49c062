#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "core/Neighbour.h"
#include "engine/base/Callback.h"
#include "engine/base/Completion.h"

class Texture;

/// What the platform knows of the player: its games service, the social network, the advertising id.
class IPlatformIdentity {
public:
    static constexpr Presence presence = Presence::Sometimes;

    struct AdvertisingId {
        std::string id;
        bool isTrackingEnabled = false;
        std::string error;
    };

    /// Starts the social network's client, which takes up a sign-in of an earlier run.
    virtual void Init(Completion initialized) { initialized.Done(); }
    virtual bool HasSocialNetwork() const { return false; }
    /// Signs in to the social network and ties the player's account to it, or undoes that. The game starts over where
    /// another player comes to light.
    virtual void Link() {}
    virtual void Unlink(Completion unlinked) { unlinked.Fail(); }
    /// Signs out of the social network.
    virtual void Logout() {}

    /// False when the platform refuses; no answer comes then.
    virtual bool RequestAdvertisingId(Callback<const AdvertisingId&> /*answer*/) { return false; }

    virtual bool HasGamesService() const { return false; }
    virtual void SignIn() {}
    virtual void SignOut() {}
    virtual void ShowAchievements() {}
    // These two take the games service's own id of an achievement.
    virtual void IncrementAchievement(std::string_view /*achievementId*/, int /*steps*/) {}
    virtual void CompleteAchievement(std::string_view /*achievementId*/) {}
    /// For the games service's leaderboard of all wrestlers' talent.
    virtual void ReportTalent(int /*totalTalent*/) {}
    virtual bool IsSigningIn() const { return false; }
    virtual bool IsSignedIn() const { return false; }
    virtual std::string GetPlatformID() const { return {}; }

    /// The alias under which the server knows the social-network user; empty while nobody is signed in.
    virtual std::string GetSocialIdToken() const { return {}; }
    /// The answer is null when there is no portrait.
    virtual void LoadSocialPortrait(Callback<std::shared_ptr<const Texture>> answer) { answer(nullptr); }
};
