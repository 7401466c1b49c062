#pragma once

#include <string>
#include <string_view>
#include <vector>

class Call;

/// Who belongs to which channel. Each feature with channels of its own says so from its own source file:
///
///     bool IsOnFactionChannel(Call& call, const std::string& playerId, std::string_view channel) { ... }
///     CHANNEL_MEMBERS(IsOnFactionChannel);
///
/// That is asked again for each message, so whoever leaves hears nothing more. The function only reads: what it changes
/// is lost or half saved.
class ChannelMembers {
public:
    /// False also for a channel of another feature.
    using Rule = bool (*)(Call& call, const std::string& playerId, std::string_view channel);
    static std::vector<Rule>& GetRules();

    /// A player's own channel is for the server alone, so its player hears it, but cannot speak there.
    static bool MayHear(Call& call, const std::string& playerId, std::string_view channel);
    static bool MaySpeak(Call& call, const std::string& playerId, std::string_view channel);
};

#define CHANNEL_MEMBERS(function) \
    [[maybe_unused]] static const bool function##IsARule = (ChannelMembers::GetRules().push_back(function), true)
