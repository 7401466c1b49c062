#include "server/testing/TestControls.h"

#include "core/codecs/Md5.h"
#include "core/codecs/ZipArchive.h"
#include "core/time/ServerClock.h"
#include "core/util/QelRandom.h"
#include "engine/base/ParseNumber.h"
#include "net/protocol/TestClock.h"
#include "net/protocol/TestRecords.h"
#include "server/frame/Handlers.h"
#include "server/testing/ChosenDamage.h"

namespace {

/// By how much the games in lockstep have moved the clock.
TimeSpan played{};

struct TestState {
    static constexpr std::string_view stateKey = "tests";
    int64_t secondsAhead = 0;
    int64_t millisecondsPlayed = 0;
    std::vector<SpoilRequest> faults;

    void Describe(WireFields& f) {
        f("secondsAhead", secondsAhead);
        f("millisecondsPlayed", millisecondsPlayed);
        f("faults", faults);
    }

    void SetClock() const { QZUtils::UpdateServerTime(QZUtils::DeviceTimeUtc() + std::chrono::seconds(secondsAhead)); }
};

void MoveClock(Call& call, const MoveClockRequest& request) {
    TestState& state = call.State<TestState>("");
    state.secondsAhead += request.seconds;
    state.SetClock();
}
HANDLER(MoveClock);

void SeedDice(Call&, const SeedDiceRequest& request) {
    QelRandom::SetSeed(request.seed);
}
HANDLER(SeedDice);

void Give(Call& call, const GiveRequest& request) {
    call.playerId = request.playerId;
    if (call.playerId.empty()) Refuse(ErrorCode::BadRequest);
    for (const Handlers::GiftHook give : Handlers::GetGiftHooks()) {
        if (!give(call, request.itemId, request.amount)) continue;
        return call.Send(
            DebugConsoleMessage{fmt::format("The server has done {} {}.", request.itemId, request.amount)});
    }
    Refuse(ErrorCode::UnknownId);
}
HANDLER(Give);

void Spoil(Call& call, const SpoilRequest& request) {
    std::vector<SpoilRequest>& faults = call.State<TestState>("").faults;
    if (request.times > 0) {
        faults.push_back(request);
    } else {
        faults.clear();
    }
}
HANDLER(Spoil);

void FollowGame(Call call, const IncomingRequest& request) {
    const auto milliseconds = ParseNumber<int64_t>(request.GetHeader(gameTimeHeader));
    const DateTime gameTime = QZUtils::EpochTimeMillisToUTC(milliseconds.value_or(0));
    if (gameTime <= QZUtils::ServerTimeUtc()) return;
    played += gameTime - QZUtils::ServerTimeUtc();
    call.State<TestState>("").millisecondsPlayed = played.count();
    call.Finish();
}

std::optional<SpoilRequest> TakeFault(Call call, std::string_view path) {
    std::vector<SpoilRequest>& faults = call.State<TestState>("").faults;
    const auto next =
        std::ranges::find_if(faults, [&](const auto& fault) { return path.find(fault.pathPart) != path.npos; });
    if (next == faults.end()) return std::nullopt;
    const SpoilRequest fault = *next;
    if (--next->times == 0) faults.erase(next);
    call.Finish();
    return fault;
}

OutgoingReply MakeRefusal(std::string_view path, int errorCode) {
    const Endpoint* endpoint = Handlers::Find(path);
    return endpoint ? OutgoingReply{.body = endpoint->WriteRefusal({errorCode})} : OutgoingReply{.status = 404};
}

OutgoingReply BeTerse(std::string_view path, OutgoingReply reply) {
    const std::optional<Envelope> envelope = Envelope::Parse(reply.body);
    const Endpoint* endpoint = Handlers::Find(path);
    if (endpoint && !endpoint->isQuery && envelope && envelope->GetErrorCode() == 0) reply.body = Envelope().Write();
    return reply;
}

OutgoingReply MakeEscapingArchive() {
    const std::string archive = ZipArchive::Pack({{"../escaped.json", "[]"}});
    return {.body = archive, .headers = {{"etag", '"' + Md5Sum(archive) + '"'}}};
}

OutgoingReply Damage(OutgoingReply reply, const SpoilRequest& fault, bool isInLockstep) {
    if (fault.fault == ServerFault::Delay) {
        if (isInLockstep) reply.headers[WireHeader::delay] = std::to_string(fault.number);
        if (!isInLockstep) reply.delaySeconds = fault.number;
        return reply;
    }
    // A reply without a body, such as "not modified", could not be damaged.
    if (reply.body.empty() || fault.fault == ServerFault::Rubbish) {
        reply.status = 200;
        reply.body = "<html>\xFF The show must go on.";
    }
    if (fault.fault == ServerFault::Lose) reply.breakAfter = 0;
    if (fault.fault == ServerFault::Half) reply.breakAfter = reply.body.size() / 2;
    return reply;
}

}  // namespace

Hold TestControls::HoldClock(bool standsStill) {
    return QZUtils::HoldDeviceClock([standsStill] {
        return played + (standsStill ? firstMorning : std::chrono::floor<TimeSpan>(std::chrono::system_clock::now()));
    });
}

void TestControls::Begin(Database& db, const ServerConfig& config) {
    QelRandom::SetSeed(1);
    Call call(db, config, "");
    const TestState& state = call.State<TestState>();
    played = TimeSpan(state.millisecondsPlayed);
    state.SetClock();
}

OutgoingReply TestControls::Spoil(Database& db, const ServerConfig& config, const IncomingRequest& request,
                                  std::string_view path, const std::function<OutgoingReply()>& answer) {
    FollowGame(Call(db, config, ""), request);
    const std::optional<SpoilRequest> fault = Owns(path) ? std::nullopt : TakeFault(Call(db, config, ""), path);
    if (!fault) return Owns(path) ? answer() : ChosenDamage::Apply(path, answer());
    switch (fault->fault) {
    case ServerFault::Refuse: return MakeRefusal(path, -fault->number);
    case ServerFault::Busy: return {.status = 503};
    case ServerFault::Twice: answer(); return answer();
    case ServerFault::Terse: return BeTerse(path, answer());
    case ServerFault::Escape: return MakeEscapingArchive();
    case ServerFault::Pretend: return {.body = R"({"success": true, "data": )" + fault->messages + '}'};
    default: return Damage(answer(), *fault, request.headers.contains(WireHeader::lockstep));
    }
}
