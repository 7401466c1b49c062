#include "modes/fightcards/tables/FightCardData.h"

#include "core/tables/RowReferences.h"
#include "core/time/ServerClock.h"
#include "modes/fightcards/tables/FightCardLootData.h"
#include "modes/fightcards/tables/FightCardRewardsData.h"
#include "modes/lineup/tables/FightCardSlotTemplateData.h"
#include "modes/pve/tables/LeagueData.h"
#include "profile/tables/Cells.h"

TABLE(FightCardDataManager);

namespace {

/// A date is no day of the week, and stands for nothing here: the league has the schedule.
std::optional<std::chrono::weekday> ReadWeekdayName(const std::string& text) {
    constexpr std::array names = {"sunday", "monday", "tuesday", "wednesday", "thursday", "friday", "saturday"};
    if (text.empty() || QZUtils::TryParseDateTime(text)) return std::nullopt;
    const auto found = std::ranges::find(names, ToLower(SplitTrimmed(text, ',').front()));
    if (found == names.end()) throw FieldError(FieldError::Kind::BadText, "StartTime", text);
    return std::chrono::weekday(static_cast<unsigned>(found - names.begin()));
}

}  // namespace

void FightCardData::Populate(const JsonObject& row) {
    ID = Cells::LoadText(row, "FightCardID");
    League = LeagueDataManager::Instance().GetData(Cells::LoadText(row, "LeagueID"));
    BattleHubImageOTA = Cells::LoadPath(row, "BattleHubOTAArt", "UI/FightCards/");
    CardHubImageOTA = Cells::LoadPath(row, "BackgroundOTAArt", "UI/FightCards/");
    BattleHubTileArt = Cells::LoadPath(row, "BattleHubPlate", "UI/FightCards/");
    PrimaryColor_1 = Cells::LoadColor(row, "PrimaryColor_1", Color::Clear());
    PrimaryColor_2 = Cells::LoadColor(row, "PrimaryColor_2", Color::Clear());
    SecondaryColor_1 = Cells::LoadColor(row, "SecondaryColor_1", Color::Clear());
    SecondaryColor_2 = Cells::LoadColor(row, "SecondaryColor_2", Color::Clear());

    TicketCost = QZUtils::LoadInt(row, "TicketCost", 0);
    FreePlays = QZUtils::LoadInt(row, "FreePlays", 0);
    MinSuperstarsRequired = std::max(QZUtils::LoadInt(row, "MinSuperstarsRequired", 0), 1);
    for (const char* column : {"SlotID_1", "SlotID_2", "SlotID_3"}) {
        if (const auto* bucket =
                FindReferencedRow<FightCardSlotTemplateDataManager>(*this, Cells::LoadText(row, column)))
            Slots.push_back(bucket);
    }
    const std::string rewardId = Cells::LoadText(row, "RewardID");
    Rewards = FightCardRewardsDataManager::Instance().GetRewardsForID(rewardId);
    if (Rewards.empty() && !rewardId.empty()) ReportUnknownId(*this, rewardId);
    LootTable = FindReferencedRow<FightCardLootDataManager>(*this, Cells::LoadText(row, "LootTableID"));

    BotConstructID = Cells::LoadText(row, "BotConstructionID");
    Curve.difficulty = QZUtils::LoadFloat(row, "FCDifficultyMod", Curve.difficulty);
    Curve.minTalent = QZUtils::LoadInt(row, "MinTalentScore", Curve.minTalent);
    Curve.minSlope = QZUtils::LoadInt(row, "DefaultSlope", Curve.minSlope);
    Curve.maxPoint = QZUtils::LoadInt(row, "DefaultMaxPoint", Curve.maxPoint);
    Curve.firstMatch = QZUtils::LoadFloat(row, "FightCardLowestTalentMod", Curve.firstMatch);
    Curve.adjustment = QZUtils::LoadFloat(row, "FightCardModifierAdjustment", Curve.adjustment);

    EventCarouselID = Cells::LoadText(row, "EventCarouselID");
    DayActive = ReadWeekdayName(Cells::LoadText(row, "StartTime"));
}

bool FightCardData::CheckAvailability() const {
    if (!DayActive) return League->IsActive();
    return std::chrono::weekday(std::chrono::floor<std::chrono::days>(QZUtils::ServerTimeUtc())) == *DayActive;
}

int64_t FightCardData::GetEnd() const {
    const int64_t windowEnd = League->GetEndTimestamp();
    if (!DayActive) return windowEnd;
    const DateTime today = std::chrono::floor<std::chrono::days>(QZUtils::ServerTimeUtc());
    return std::min(windowEnd, QZUtils::EpochTime(today + std::chrono::days(1)));
}

std::span<const RewardEntry> FightCardData::GetPrizes(const FightCardRewardsData& tier) const {
    return std::span(tier.Items).first(std::min(tier.Items.size(), League->GetQuests(0).size()));
}

const FightCardRewardsData* FightCardData::FindTier(int talent) const {
    if (Rewards.empty()) return nullptr;
    const auto found = std::ranges::find_if(Rewards, [talent](const FightCardRewardsData* tier) {
        return tier->MinTalent <= talent && talent <= tier->MaxTalent;
    });
    return found == Rewards.end() ? Rewards.front() : *found;
}

FightCardDataManager::FightCardDataManager() : DataManager("db_FightCards.json") {
    AddDependency(LeagueDataManager::Instance());
    AddDependency(FightCardLootDataManager::Instance());
    AddDependency(FightCardRewardsDataManager::Instance());
    AddDependency(FightCardSlotTemplateDataManager::Instance());
}

const FightCardData* FightCardDataManager::FindByLeagueID(std::string_view leagueID) const {
    const auto isOfLeague = [&](const FightCardData& card) { return card.League->ID == leagueID; };
    const FightCardData* running =
        Find([&](const FightCardData& card) { return isOfLeague(card) && card.CheckAvailability(); });
    return running ? running : Find(isOfLeague);
}
