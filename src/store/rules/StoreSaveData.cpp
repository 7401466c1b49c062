#include "store/rules/StoreSaveData.h"

#include "core/json/EnumReaders.h"
#include "profile/rules/SaveValues.h"

namespace {

/// The save counts this time in steps of 100 nanoseconds from `zeroDateTime`.
using Ticks = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;

}  // namespace

void PiggyBankSaveData::UpdateBankData(std::optional<DateTime> offerExpiresDate, bool isOfferFull) {
    if (offerExpiresDate && *offerExpiresDate > CurrentBankStart) {
        *this = {.CurrentBankStart = *offerExpiresDate};
    } else if (isOfferFull && ForceShowBankStatus == ForceShownStatus::NothingToShow) {
        ForceShowBankStatus = ForceShownStatus::CompleteUnshown;
    }
}

JsonObject PiggyBankSaveData::ToDict() const {
    return {{"ForceShowIndividualStatus", GetEnumName(ForceShowBankStatus)},
            {"IndividualCurrentStart", WriteLong(Ticks(CurrentBankStart - zeroDateTime).count())},
            {"TimesHasBeenFull", TimesHasBeenFull},
            {"HasBeenShown", HasBeenShown}};
}

void PiggyBankSaveData::LoadFromDict(const JsonObject& section) {
    ForceShowBankStatus = QZUtils::LoadEnum<ForceShownStatus>(section, "ForceShowIndividualStatus");
    const Ticks start(QZUtils::LoadLong(section, "IndividualCurrentStart"));
    CurrentBankStart = zeroDateTime + std::chrono::duration_cast<TimeSpan>(start);
    TimesHasBeenFull = QZUtils::LoadInt(section, "TimesHasBeenFull", 0);
    HasBeenShown = QZUtils::LoadInt(section, "HasBeenShown", 0);
}

void RotatingStoreSaveData::UpdateSavedData(int refreshTime) {
    if (LastSeenRefreshTime < refreshTime) *this = {refreshTime, true};
}

JsonObject RotatingStoreSaveData::ToDict() const {
    return {{"LastSeenRefreshTime", LastSeenRefreshTime}, {"IsNewDataAvailable", IsNewDataAvailable}};
}

void RotatingStoreSaveData::LoadFromDict(const JsonObject& section) {
    LastSeenRefreshTime = QZUtils::LoadInt(section, "LastSeenRefreshTime");
    IsNewDataAvailable = QZUtils::LoadBool(section, "IsNewDataAvailable", false);
}
