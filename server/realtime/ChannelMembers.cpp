#include "server/realtime/ChannelMembers.h"

#include <algorithm>

#include "net/protocol/Channels.h"

namespace {

/// It is asked first, because these channels have the most listeners.
bool IsForEverybody(std::string_view channel) {
    return channel.starts_with(Channels::global);
}

}  // namespace

std::vector<ChannelMembers::Rule>& ChannelMembers::GetRules() {
    static std::vector<Rule> rules;
    return rules;
}

bool ChannelMembers::MayHear(Call& call, const std::string& playerId, std::string_view channel) {
    return IsForEverybody(channel) || channel == Channels::OfPlayer(playerId) || MaySpeak(call, playerId, channel);
}

bool ChannelMembers::MaySpeak(Call& call, const std::string& playerId, std::string_view channel) {
    return IsForEverybody(channel) ||
           std::ranges::any_of(GetRules(), [&](Rule belongs) { return belongs(call, playerId, channel); });
}
