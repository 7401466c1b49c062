#include "loot/gacha/GachaSequenceController.h"

void GachaSequenceController::Show(std::vector<RewardEntry>, const GachaEventStatus&, Completion closed) {
    closed.Done();
}

bool GachaSequenceController::IsSequenceActive() {
    return false;
}
