/*
 * The match mode comes from the uppermost line-up host, or is `ALL` without one.
 */
#include "roster/RosterContext.h"

#include "roster/LineupHost.h"

MatchMode RosterContext::GetPreMatchMode() {
    const LineupHost* host = LineupHost::Find();
    return host ? host->GetMatchMode() : MatchMode::ALL;
}
