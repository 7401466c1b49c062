#include "profile/account/LoginIdentity.h"

#include <fmt/core.h>

#include "core/util/Guid.h"
#include "core/util/Strings.h"
#include "engine/base/Clock.h"
#include "engine/files/AtomicFile.h"
#include "engine/files/ReadFile.h"
#include "engine/routines/Waits.h"
#include "engine/scene/World.h"
#include "engine/storage/Preferences.h"
#include "engine/storage/UserFolder.h"
#include "services/platform/IPlatformIdentity.h"
#include "services/segmentation/QelSegmentationManager.h"

namespace {

/// It names the file, and the preference in which earlier versions kept the name.
constexpr char lastUserFile[] = "lastUserName";

// The name is the only key to the account, so it has a file of its own, which is written once and at once.
bool SavePlayerName(std::string_view name) {
    return WriteFileAtomically(UserFolder::Locate(lastUserFile), name);
}

}  // namespace

// A power cut may leave zeros in the file. Devices that logged in with the same ones would share an account.
std::string LoginIdentity::LoadPlayerName() {
    std::string name(Trim(ReadWholeFile(UserFolder::Locate(lastUserFile)).value_or("")));
    if (IsGuid(name)) return name;
    name = Preferences::GetString(lastUserFile);
    if (!IsGuid(name)) return "";
    if (SavePlayerName(name)) Preferences::DeleteKey(lastUserFile);
    return name;
}

std::string LoginIdentity::GenerateNewPlayerName() {
    std::string name = NewGuid();
    SavePlayerName(name);
    return name;
}

void LoginIdentity::ResetPlayerName() {
    Preferences::DeleteKey(lastUserFile);
    std::error_code ignored;
    std::filesystem::remove(UserFolder::Locate(lastUserFile), ignored);
}

void LoginIdentity::StartAdIDRequest() {
    const auto keepAnswer = [this](const IPlatformIdentity::AdvertisingId& answer) {
        isTrackingEnabled = answer.isTrackingEnabled;
        AdID = answer.id;
        adIDError = answer.error;
        AdIDReady = true;
    };
    wasAdIDRequestAccepted = Neighbour<IPlatformIdentity>().RequestAdvertisingId({this, keepAnswer});
    if (!wasAdIDRequestAccepted) AdIDReady = true;
}

std::string LoginIdentity::GetAdIDInfo() const {
    if (!wasAdIDRequestAccepted) return "Request: Fail\n";
    return fmt::format("Request: Success\nAdID : {}\nTracking : {}\nError : {}", AdID,
                       isTrackingEnabled ? "TRUE" : "FALSE", adIDError);
}

// A device that has logged in before does not wait: its account is known without the games service.
Routine LoginIdentity::PlatformIDWait_Process(double seconds) {
    const double end = World::GetClock().GetRealTime() + seconds;
    while (Neighbour<IPlatformIdentity>().IsSigningIn() && !QelSegmentationManager::Instance().IsUserIdReady() &&
           World::GetClock().GetRealTime() < end) {
        co_await NextFrame();
    }
    PlatformIDReady = true;
}

void LoginIdentity::OnSocialLogin() {
    const auto keepPortrait = [this](std::shared_ptr<const Texture> portrait) {
        if (portrait) SocialPortrait = std::move(portrait);
        LoadingSocialPortrait = false;
    };
    LoadingSocialPortrait = true;
    Neighbour<IPlatformIdentity>().LoadSocialPortrait({this, keepPortrait});
}
