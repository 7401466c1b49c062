#pragma once

#include "server/feud/StoredFeuds.h"

/// The feuds of db_FactionWars take place one after the other, with a rest between the last and the first.
namespace FeudCalendar {

/// The feud that was announced last. It may be over already. Without a feud in the table, it has no id.
FeudRunRecord FindRun(int64_t time);

}  // namespace FeudCalendar
