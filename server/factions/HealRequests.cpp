#include "server/factions/HealRequests.h"

#include "core/params/MiscParams.h"
#include "core/time/ServerClock.h"
#include "loot/rules/RewardEntry.h"
#include "net/protocol/HealingRecords.h"
#include "profile/tables/CurrencyData.h"
#include "server/factions/FactionChat.h"
#include "server/factions/Factions.h"
#include "server/frame/Deeds.h"
#include "server/frame/Handlers.h"
#include "server/players/People.h"
#include "server/profile/StoredPlayer.h"
#include "server/realtime/Pushes.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

constexpr int mostHelpers = 3;
constexpr int factionXPForHelp = 10;
constexpr int pennantsForHelp = 10;
/// A request for hearts lasts this long.
constexpr int64_t heartRequestSeconds = int64_t{8} * 60 * 60;

HealRequestsMessage DescribeHealRequests(const StoredFaction* faction, const std::string& playerId) {
    HealRequestsMessage message{.own = std::vector<HealRequest>(), .requests = std::vector<HealRequest>()};
    if (!faction) return message;
    message.requests = faction->help;
    std::ranges::copy_if(faction->help, std::back_inserter(*message.own),
                         [&](const HealRequest& request) { return request.userId == playerId; });
    return message;
}

/// Calls for hearts are rare, because each keeps its slot for hours. A call for somebody injured ends with the injury,
/// so there can be any number of these.
bool IsForHearts(const HealRequest& request) {
    return request.timeExpire - request.timeSubmission >= heartRequestSeconds;
}

/// Help for a player earns something only as often as he could have called for hearts. Otherwise two friends could go
/// on handing one heart to and fro.
bool EarnsSomething(StoredMember& helper, const HealRequest& request) {
    const int64_t now = QZUtils::EpochTime();
    std::erase_if(helper.answeredCalls, [now](const HealRequest& call) {
        return call.timeSubmission <= now - heartRequestSeconds || call.timeSubmission > now;
    });
    const auto count = std::ranges::count(helper.answeredCalls, request.userId, &HealRequest::userId);
    if (count >= MiscParams::HealRequestSlotCount()) return false;
    helper.answeredCalls.push_back(request);
    return true;
}

/// Gives the player who needs help what a helper brings. A player's heart is his own, but the cast has hearts without
/// end, and brings them only to who has called for hearts.
void Receive(Call& receiver, const HealRequest& request, bool isHelperFromCast) {
    StoredPlayer& player = StoredPlayer::Of(receiver);
    if (!isHelperFromCast || IsForHearts(request)) player.Grant(CurrencyIds::HealthPack, 1);
    const auto injured = std::ranges::find_if(player.GetWrestlers(), [&](const WrestlerPtr& wrestler) {
        return wrestler->Form->ID == request.wrestlerId && wrestler->IsInjured();
    });
    if (request.IsComplete() && injured != player.GetWrestlers().end()) {
        (*injured)->RestoreFullHealth();
        receiver.Send(WrestlerHealedMessage{(*injured)->ToServerRecord()});
    }
}

HealRequestsMessage GetHealRequestData(Call& call, const GetHealRequestDataRequest&) {
    StoredFaction* faction = Factions::Of(call).FindOf(call.playerId);
    if (faction) HealRequests::RemoveExpired(call, *faction);
    return DescribeHealRequests(faction, call.playerId);
}
HANDLER(GetHealRequestData);

SendHealRequestRequest::Reply SendHealRequest(Call& call, const SendHealRequestRequest& request) {
    StoredFaction& faction = Factions::Of(call).RequireOwn();
    HealRequests::RemoveExpired(call, faction);
    const WrestlerItem& wrestler = StoredPlayer::Of(call).RequireWrestler(request.wrestlerId);
    const auto isOwn = [&](const HealRequest& record) { return record.userId == call.playerId; };
    if (std::ranges::any_of(faction.help, [&](const HealRequest& record) {
            return isOwn(record) && record.wrestlerId == request.wrestlerId;
        })) {
        Refuse(ErrorCode::NotNow);
    }
    if (std::ranges::count_if(faction.help, isOwn) >= MiscParams::HealRequestSlotCount())
        Refuse(ErrorCode::LimitReached);
    // Who calls for hearts describes no injury, though the superstar may have one.
    const int64_t recovery = wrestler.IsInjured() && request.timeExpire != 0 ? wrestler.GetTimeOfRecovery() : 0;
    HealRequests::Send(call, faction, call.playerId, request.wrestlerId,
                       recovery > 0 ? recovery : QZUtils::EpochTime() + heartRequestSeconds);
    Deeds::Tell(call, {"factionBeg"});
    return {};
}
HANDLER(SendHealRequest);

AcceptHealRequestRequest::Reply AcceptHealRequest(Call& call, const AcceptHealRequestRequest& request) {
    StoredFaction& faction = Factions::Of(call).RequireOwn();
    HealRequests::RemoveExpired(call, faction);
    const auto record = std::ranges::find_if(faction.help, [&](const HealRequest& each) {
        return each.userId == request.userId && each.wrestlerId == request.wrestlerId;
    });
    if (record == faction.help.end() || request.userId == call.playerId) Refuse(ErrorCode::HelpIsOver);
    StoredPlayer& player = StoredPlayer::Of(call);
    player.BeginTransaction("alliance", "Health Request");
    player.Charge(CurrencyIds::HealthPack, 1);
    if (HealRequests::Accept(call, faction, *record, call.playerId)) {
        player.Grant(CurrencyIds::AllianceCurrency, pennantsForHelp);
        Deeds::Tell(call, {"factionHelp"});
        Deeds::Tell(call, {"factionXP", {}, factionXPForHelp});
    }
    return {*record};
}
HANDLER(AcceptHealRequest);

}  // namespace

void HealRequests::Send(Call& call, StoredFaction& faction, const std::string& playerId, const std::string& wrestlerId,
                        int64_t end) {
    const int others = static_cast<int>(faction.data.MemberIds.size()) - 1;
    faction.help.push_back({.userId = playerId,
                            .wrestlerId = wrestlerId,
                            .timeSubmission = QZUtils::EpochTime(),
                            .playerName = Factions::Of(call).GetMember(playerId).profile.Name,
                            .progressMax = std::clamp(others, 1, mostHelpers),
                            .timeExpire = end});
    Factions::Of(call).TellOthers(faction, HealRequestedMessage{faction.help.back()});
    TellMembers(call, faction);
}

bool HealRequests::Accept(Call& call, StoredFaction& faction, HealRequest& request, const std::string& helperId) {
    if (request.IsComplete() || request.WasHelpedBy(helperId)) Refuse(ErrorCode::HelpIsOver);
    request.helperIds.push_back(helperId);
    const CastMember* asker = Cast::Instance().GetData(request.userId, AllowNull);
    if (asker) {
        FactionChat::SayLine(call, faction, *asker, "THANKS");
    } else {
        Receive(call.For(request.userId), request, Cast::Instance().ContainsKey(helperId));
    }
    StoredMember& helper = Factions::Of(call).GetMember(helperId);
    ++helper.profile.TotalHealCount;
    faction.helpTimes.push_back(QZUtils::EpochTime());
    const bool earnsSomething = asker || EarnsSomething(helper, request);
    if (earnsSomething) Factions::Of(call).AddXP(faction, factionXPForHelp);
    TellMembers(call, faction);
    return earnsSomething;
}

void HealRequests::TellMembers(Call& call, const StoredFaction& faction) {
    for (const std::string& id : faction.data.MemberIds) Pushes::Tell(call, id, DescribeHealRequests(&faction, id));
}

void HealRequests::RemoveExpired(Call& call, StoredFaction& faction) {
    constexpr int64_t secondsAWeek = int64_t{7} * 24 * 60 * 60;
    const int64_t now = QZUtils::EpochTime();
    std::erase_if(faction.helpTimes, [now](int64_t time) { return time <= now - secondsAWeek; });
    // One from a clock that was ahead would keep its player from asking until then.
    const auto hasExpired = [now](const HealRequest& request) {
        return request.timeExpire <= now || request.timeSubmission > now + heartRequestSeconds;
    };
    if (std::erase_if(faction.help, hasExpired) > 0) TellMembers(call, faction);
}
