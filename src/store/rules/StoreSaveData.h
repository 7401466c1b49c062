#pragma once

#include "core/time/DateTime.h"
#include "engine/base/EnumNames.h"

/// The player's state of the piggy-bank offer.
struct PiggyBankSaveData {
    static constexpr std::string_view saveKey = "PiggyBankSaveData";

    enum class ForceShownStatus { CompleteUnshown, NothingToShow, CompleteShown };

    ForceShownStatus ForceShowBankStatus = ForceShownStatus::NothingToShow;
    /// The expiry date of the offer that started the current bank.
    DateTime CurrentBankStart = zeroDateTime;
    int HasBeenShown = 0;
    int TimesHasBeenFull = 0;

    /// Whether the bank is full and the player has not been told.
    bool ShouldForceShow() const { return ForceShowBankStatus == ForceShownStatus::CompleteUnshown; }
    /// An offer that expires later than the last one starts a new bank.
    void UpdateBankData(std::optional<DateTime> offerExpiresDate, bool isOfferFull);

    JsonObject ToDict() const;
    void LoadFromDict(const JsonObject& section);
};

ENUM_NAMES(PiggyBankSaveData::ForceShownStatus, CompleteUnshown, NothingToShow, CompleteShown);

/// Whether the rotating store holds something that the player has not seen.
struct RotatingStoreSaveData {
    static constexpr std::string_view saveKey = "RotatingStoreSaveData";

    int LastSeenRefreshTime = -1;
    bool IsNewDataAvailable = false;

    void UpdateSavedData(int refreshTime);

    JsonObject ToDict() const;
    void LoadFromDict(const JsonObject& section);
};
