/*
 * Fills a gate from its table row; both flags are false when absent.
 */
#include "core/gates/FeatureGateData.h"

TABLE(FeatureGateDataManager);

void FeatureGateData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "id", "");
    isActive = QZUtils::LoadBool(row, "a", false);
    isFinal = QZUtils::LoadBool(row, "f", false);
}
