/*
 * Runs the script lines that steer the living PrivateServer, and offers a check for requests
 * without an answer. ControlServer takes words from left to right to choose an action, and the
 * Take helpers turn the words after it into numbers, durations or a SpoilRequest. Text that they
 * cannot read ends in a throw, before the server is asked for anything.
 */
#include "core/time/ServerClock.h"
#include "core/util/Strings.h"
#include "engine/base/ParseNumber.h"
#include "engine/robot/Robot.h"
#include "net/api/YKMultiplayer.h"
#include "net/transport/PrivateServer.h"
#include "net/transport/Session.h"

// The robot's command `server ...`. docs/server.md lists its forms.
namespace {

int TakeInt(ScriptLine& line, std::string_view what) {
    const std::optional<int> number = ParseNumber<int>(line.TakeWord(what));
    if (!number) Throw("{} must be a whole number", what);
    return *number;
}

std::chrono::seconds TakeDuration(ScriptLine& line) {
    const int count = TakeInt(line, "the time");
    if (line.TakeIf("days")) return std::chrono::days(count);
    if (line.TakeIf("hours")) return std::chrono::hours(count);
    if (line.TakeIf("minutes")) return std::chrono::minutes(count);
    // The result is ignored because the unit is optional: "90" and "90 seconds" mean the same.
    line.TakeIf("seconds");
    return std::chrono::seconds(count);
}

/// How long it is until the server's clock next reads this time of day.
std::chrono::seconds TakeTimeOfDay(ScriptLine& line) {
    const std::chrono::hours hour(TakeInt(line, "the hour"));
    const DateTime now = QZUtils::ServerTimeUtc();
    const DateTime today = std::chrono::floor<std::chrono::days>(now) + hour;
    // At 14:30, hour 9 has passed, so tomorrow's 9:00 is taken and the result is 18 h 30 min; at
    // exactly 9:00 it is a full day. Rounding up keeps the moved clock from stopping a fraction of
    // a second before the hour.
    return std::chrono::ceil<std::chrono::seconds>((today > now ? today : today + std::chrono::days(1)) - now);
}

SpoilRequest TakeFault(ScriptLine& line) {
    std::string name = line.TakeWord("what the server is to do");
    // Scripts write the fault in lower case, so "refuse" becomes "Refuse" to match the enumerator.
    name.replace(0, 1, ToUpper(name.substr(0, 1)));
    const std::optional<ServerFault> fault = ParseEnum<ServerFault>(name);
    if (!fault) Throw("the server knows no such command");
    SpoilRequest request{.fault = *fault};
    // The sign is dropped: -5 and 5 both ask for error code 5.
    if (*fault == ServerFault::Refuse) request.number = std::abs(TakeInt(line, "the error code"));
    if (*fault == ServerFault::Delay) request.number = TakeInt(line, "the seconds");
    if (*fault == ServerFault::Pretend)
        request.messages = ReplaceAll(line.TakeWord("the messages"), "<player>", Session::Instance()->player.playerId);
    // The order is fixed: the fault's own argument, then "at", then "times".
    if (line.TakeIf("at")) request.pathPart = line.TakeWord("a part of the path");
    if (line.TakeIf("times")) request.times = TakeInt(line, "the count");
    return request;
}

void ControlServer(Robot&, ScriptLine& line) {
    PrivateServer& server = PrivateServer::Get();
    if (line.TakeIf("kill")) return server.Kill();
    if (line.TakeIf("start")) return server.Start();
    if (line.TakeIf("clock")) return server.MoveClock(line.TakeIf("until") ? TakeTimeOfDay(line) : TakeDuration(line));
    // A negative seed wraps around, so -1 becomes 4294967295.
    if (line.TakeIf("seed")) return server.SeedDice(static_cast<uint32_t>(TakeInt(line, "the seed")));
    // A first word that is none of the above is read as a fault, so new commands must be tested
    // before this line.
    if (!line.TakeIf("give")) return server.Spoil(TakeFault(line));
    std::string item = line.TakeWord("the item");
    server.Give(std::move(item), line.IsAtEnd() ? 1 : TakeInt(line, "the amount"));
}
ROBOT_COMMAND("server", ControlServer);

Robot::Check AllAnswered(ScriptLine&) {
    // The lambda asks anew at each call, so the check follows requests that come and go after the
    // line was read.
    return [] { return YKMultiplayer::Instance()->HasPendingRequests() ? "a request is still unanswered" : ""; };
}
ROBOT_CONDITION("answered", AllAnswered);

}  // namespace
