#include "mail/MailData.h"

#include "core/json/FindField.h"
#include "core/text/PlayerText.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "core/util/Strings.h"
#include "engine/base/ParseNumber.h"
#include "mail/notifications/ServerNotifications.h"
#include "profile/account/BanParameters.h"
#include "profile/account/UserSuspensionManager.h"
#include "profile/rules/CountdownTexts.h"

namespace {

/// The notice of a ban has its status, its end and its reason as the body. Only the game itself can write one.
std::optional<BanParameters> FindBanNotice(const MailData& mail) {
    if (mail.IsFromPlayer() || mail.subject != UserSuspensionManager::MailTitleLocalizationString) return std::nullopt;
    const std::vector<std::string> parts = Split(mail.body, '|');
    if (parts.size() != 3) return std::nullopt;
    const std::optional<int> status = ParseNumber<int>(parts[0]);
    const std::optional<int64_t> end = ParseNumber<int64_t>(parts[1]);
    if (!status || !end) return std::nullopt;
    return BanParameters::ParseBanStatus(*status, *end, parts[2]);
}

}  // namespace

std::vector<RewardEntry> MailData::GetRewardList() const {
    std::vector<RewardEntry> rewards;
    const JsonArray* texts = HasReward() ? customData->at("rewards").if_array() : nullptr;
    for (const JsonValue& text : texts ? *texts : JsonArray()) {
        const auto reward = text.is_string() ? RewardEntry::TryMake(std::string_view(text.get_string())) : std::nullopt;
        if (reward && reward->HasItem()) rewards.push_back(*reward);
    }
    return rewards;
}

bool MailData::HasEnded() const {
    return endTime > 0 && endTime <= QZUtils::EpochTime();
}

bool MailData::IsBanNotice() const {
    return FindBanNotice(*this).has_value();
}

DateTime MailData::GetDate() const {
    return DateTime(std::chrono::milliseconds(date));
}

std::string MailData::GetAge() const {
    return date > 0 ? CountdownTexts::BuildTimeAgoString(GetDate()) : "";
}

std::string MailData::GetSender() const {
    const std::string game = QelLocalization::Get("!!MAIL_SENDER_ADMIN");
    if (!IsFromPlayer()) return senderName == gameAsSender ? game : QelLocalization::Get(senderName);
    // A player who has taken the game's name is shown by his number, or his letters would look like the game's.
    return senderName.empty() || PlayerText::AreSameName(senderName, game) ? senderId : senderName;
}

std::string MailData::GetTitle() const {
    if (const std::optional<BanParameters> ban = FindBanNotice(*this))
        return UserSuspensionManager::ComputeBanTitle(ban->UserBanType, ban->UserBanStatus);
    return Translate(subject);
}

std::string MailData::GetBody() const {
    if (const std::optional<BanParameters> ban = FindBanNotice(*this)) {
        return UserSuspensionManager::ComputeBanBody(ban->UserBanType, ban->UserBanStatus, ban->UserBannedUntil,
                                                     ban->UserBanReason);
    }
    if (body.empty()) {
        const std::optional<GRNotification> reason = GetReason();
        return reason ? ServerNotifications::Describe(*reason) : "";
    }
    const std::vector<std::string> parts = Split(body, '|');
    const bool mayHaveParts = !IsFromPlayer() && (HasReward() || body.starts_with("!!"));
    if (!mayHaveParts || parts.size() < 2) return Translate(body);
    return Translate(parts[0]) + "\n\n" + parts[1];
}

std::string MailData::GetSummary() const {
    if (body.empty() || IsBanNotice()) return GetBody();
    return Translate(body.starts_with("!!") ? std::string_view(body).substr(0, body.find('|')) : body);
}

std::optional<GRNotification> MailData::GetReason() const {
    return customData ? GRNotification::Parse(*customData) : std::nullopt;
}

std::string MailData::Translate(std::string_view text) const {
    if (IsFromPlayer()) return std::string(text);
    std::string translated = QelLocalization::Get(text);
    const JsonValue* values = customData ? customData->if_contains("values") : nullptr;
    if (!values || !values->is_object()) return translated;
    for (const auto& value : values->get_object()) {
        const std::string name = fmt::format("<{}>", std::string_view(value.key()));
        const std::string told = QZUtils::FindText(values->get_object(), value.key()).value_or("");
        translated = ReplaceAll(translated, name, QelLocalization::Get(told));
    }
    return translated;
}
