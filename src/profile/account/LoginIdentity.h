#pragma once

#include <memory>
#include <string>

#include "engine/routines/Routine.h"

class Texture;

/// Who the player is on this device: the name under which it logs in, and what the platform knows of the player.
class LoginIdentity : public Object {
public:
    /// Empty when the platform gave none.
    std::string AdID;
    /// The request for the advertising id has ended or was refused.
    bool AdIDReady = false;
    /// The start-up's wait for the games service has ended.
    bool PlatformIDReady = false;
    bool LoginAttempted = false;
    bool LoadingSocialPortrait = false;
    std::shared_ptr<const Texture> SocialPortrait;

    ~LoginIdentity() override { Retire(); }

    /// Empty on a device that has never logged in, and where both copies of the name are damaged.
    static std::string LoadPlayerName();
    /// The name with which this device logged in last. Empty before its player's first log-in.
    static std::string LoadPlayedName();
    /// Called after a log-in with that name. From then on, it also stands in for a damaged one.
    static void KeepPlayedName(const std::string& name);
    /// Makes and stores a new name, with which the next log-in is that of a new device. The old one is forgotten.
    static std::string GenerateNewPlayerName();
    static void ResetPlayerName();

    void StartAdIDRequest();
    /// The outcome of that request, as a text for developers.
    std::string GetAdIDInfo() const;
    /// Sets `PlatformIDReady` when the games service is not signing in, and after `seconds` at the latest.
    Routine PlatformIDWait_Process(double seconds);
    /// Loads the portrait of whoever has just signed in to the social network.
    void OnSocialLogin();

private:
    bool wasAdIDRequestAccepted = false;
    bool isTrackingEnabled = false;
    std::string adIDError;
};
