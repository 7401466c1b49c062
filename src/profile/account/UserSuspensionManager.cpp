#include "profile/account/UserSuspensionManager.h"

#include <fmt/chrono.h>

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "engine/app/Application.h"
#include "profile/PlayerInfoScript.h"
#include "ui/framework/popups/SimplePopupController.h"

namespace {

/// Null unless the player is under a ban of one of these types now.
const BanParameters* FindBan(std::initializer_list<BanType> types) {
    if (!PlayerInfoScript::Instance()) return nullptr;
    const GRPlayerData& player = GRPlayerData::Current();
    const bool lasts =
        player.PlayerDataLoaded && player.UserBanned && player.Ban.UserBannedUntil > QZUtils::ServerTimeUtc();
    return lasts && std::ranges::count(types, player.Ban.UserBanStatus) > 0 ? &player.Ban : nullptr;
}

const BanParameters* FindChatBan() {
    return FindBan({BanType::ChatOnly, BanType::TournamentAndChat});
}

PopupData MakePopup(const BanParameters& ban) {
    return {.title = UserSuspensionManager::ComputeBanTitle(ban.UserBanType, ban.UserBanStatus),
            .body = UserSuspensionManager::ComputeBanBody(ban.UserBanType, ban.UserBanStatus, ban.UserBannedUntil,
                                                          ban.UserBanReason),
            .priority = PopupPriority::QuitButton};
}

/// The part of a text key that says what the ban covers; empty for the whole game.
std::string GetAreaKey(BanType type) {
    if (type == BanType::TournamentOnly) return "TOURNEY";
    if (type == BanType::ChatOnly) return "CHAT";
    return type == BanType::TournamentAndChat ? "CHAT_TOURNEY" : "";
}

std::string GetLengthKey(BanStatus status) {
    return status == BanStatus::PermaBan ? "BAN" : "SUSPEND";
}

std::string FormatLocalTime(DateTime time) {
    const auto seconds = std::chrono::floor<std::chrono::seconds>(QZUtils::ToLocalTime(time).time_since_epoch());
    return fmt::format("{:%F %R}", fmt::gmtime(seconds.count()));
}

}  // namespace

bool UserSuspensionManager::BlockOnlyIfPermaBanned() {
    const BanParameters* ban = FindBan({BanType::EntireApp});
    if (!ban) return true;
    PopupData popup = MakePopup(*ban);
    popup.buttonText = "!!BAN_TOOL_QUIT";
    popup.positiveCallback = Application::Quit;
    SimplePopupController::Instance()->ShowMessage(std::move(popup));
    return false;
}

bool UserSuspensionManager::BlockTournamentAccessIfRequested() {
    const BanParameters* ban = FindBan({BanType::TournamentOnly, BanType::TournamentAndChat});
    if (ban) SimplePopupController::Instance()->ShowMessage(MakePopup(*ban));
    return !ban;
}

bool UserSuspensionManager::BlockChatAccessIfRequested() {
    const BanParameters* ban = FindChatBan();
    if (ban) SimplePopupController::Instance()->ShowMessage(MakePopup(*ban));
    return ban != nullptr;
}

bool UserSuspensionManager::PlayerBannedFromChat() {
    return FindChatBan() != nullptr;
}

std::string UserSuspensionManager::ComputeBanTitle(BanStatus banStatus, BanType banType) {
    const std::string area = GetAreaKey(banType);
    return QelLocalization::Get("!!BAN_TOOL_CONTACT_TITLE_" + area + (area.empty() ? "" : "_") +
                                GetLengthKey(banStatus));
}

std::string UserSuspensionManager::ComputeBanBody(BanStatus banStatus, BanType banType, DateTime endTime,
                                                  std::string_view reason) {
    const std::string area = GetAreaKey(banType);
    const std::string areaName = QelLocalization::Get("!!BAN_TOOL_AREA_" + (area.empty() ? "APP" : area));
    std::string body =
        FillText("!!BAN_TOOL_BODY_" + GetLengthKey(banStatus), {{"area", areaName}, {"end", FormatLocalTime(endTime)}});
    if (!reason.empty()) body += "\n" + FillText("!!BAN_TOOL_REASON", {{"reason", reason}});
    return body;
}
