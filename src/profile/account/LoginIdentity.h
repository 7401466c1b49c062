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

    /// Empty on a device that has never logged in, and where the name is damaged.
    static std::string LoadPlayerName();
    /// Makes and stores a new name, with which the next log-in is that of a new device.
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
