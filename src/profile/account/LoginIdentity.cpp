#include "profile/account/LoginIdentity.h"

#include <fmt/core.h>

#include "core/codecs/Md5.h"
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
/// The name of the last log-in that worked, and a checksum that tells whether it is whole.
constexpr char playedUserFile[] = "playedUserName";

// The name is the only key to the account, so it has a file of its own, which is written once and at once.
bool SavePlayerName(std::string_view name) {
    return WriteFileAtomically(UserFolder::Locate(lastUserFile), name);
}

// A power cut may leave zeros in the file. Devices that logged in with the same ones would share an account.
std::string ReadPlayerName() {
    std::string name(Trim(ReadWholeFile(UserFolder::Locate(lastUserFile)).value_or("")));
    if (IsGuid(name)) return name;
    name = Preferences::GetString(lastUserFile);
    if (!IsGuid(name)) return "";
    if (SavePlayerName(name)) Preferences::DeleteKey(lastUserFile);
    return name;
}

std::string AddChecksum(const std::string& name) {
    return name + " " + Md5Sum(name);
}

void RemoveUserFile(std::string_view file) {
    std::error_code ignored;
    std::filesystem::remove(UserFolder::Locate(file), ignored);
}

/// The names of two players have hardly a character in common, so one that is nearly the other is damaged.
bool IsDamagedCopy(std::string_view name, std::string_view original) {
    if (name.size() != original.size()) return false;
    size_t sameCharacters = 0;
    for (size_t i = 0; i < name.size(); ++i) sameCharacters += name[i] == original[i];
    return sameCharacters > name.size() / 2;
}

}  // namespace

// To the server, a name with one wrong character is that of a new player. A wholly different name is no damage: the
// player has put the file of another account there.
std::string LoginIdentity::LoadPlayerName() {
    const std::string name = ReadPlayerName();
    const std::string played = LoadPlayedName();
    return name.empty() || IsDamagedCopy(name, played) ? played : name;
}

std::string LoginIdentity::LoadPlayedName() {
    const std::string text = ReadWholeFile(UserFolder::Locate(playedUserFile)).value_or("");
    const std::string name = text.substr(0, text.find(' '));
    return IsGuid(name) && text == AddChecksum(name) ? name : "";
}

void LoginIdentity::KeepPlayedName(const std::string& name) {
    if (ReadPlayerName() != name) SavePlayerName(name);
    if (LoadPlayedName() != name)
        std::ignore = WriteFileAtomically(UserFolder::Locate(playedUserFile), AddChecksum(name));
}

std::string LoginIdentity::GenerateNewPlayerName() {
    RemoveUserFile(playedUserFile);
    std::string name = NewGuid();
    SavePlayerName(name);
    return name;
}

void LoginIdentity::ResetPlayerName() {
    Preferences::DeleteKey(lastUserFile);
    RemoveUserFile(lastUserFile);
    RemoveUserFile(playedUserFile);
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
