#pragma once

#include "server/feud/StoredFeuds.h"

/// The feuds of db_FactionWars. Those with schedules have their own times, and meanwhile the others take turns, with a
/// rest between the last and the first.
namespace FeudCalendar {

/// The scheduled feud that is on, or else the turn that was announced last, which may be over already. It has no id if
/// there is none, or if the turn is left out for the sake of a scheduled feud.
FeudRunRecord FindRun(int64_t time);
/// When the first feud after `time` starts, if there is any.
std::optional<int64_t> FindNextStart(int64_t time);

}  // namespace FeudCalendar
