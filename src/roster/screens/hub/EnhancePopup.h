#pragma once

#include "roster/rules/EnhanceInfo.h"
#include "superstars/rules/IWrestlerOwner.h"

/// Opens the popup that says how far a wrestler can be trained, above a list of what a promotion brings him.
void OpenEnhancePopup(WrestlerPtr wrestler, std::vector<EnhanceInfo> gains);
