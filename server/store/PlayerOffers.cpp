#include "server/store/PlayerOffers.h"

#include "core/time/LastTime.h"
#include "core/util/QelRandom.h"
#include "inventory/tables/ConsumableData.h"
#include "loot/rules/ShardUnlocks.h"
#include "net/protocol/LevelRecords.h"
#include "server/frame/Call.h"
#include "server/profile/StoredPlayer.h"
#include "store/rules/SeasonClock.h"
#include "store/tables/StoreData.h"
#include "store/tables/StoreParams.h"

/// One row of db_Offers: an offer as every player first gets it.
class OfferDefinition : public OffersData {
public:
    JsonObject record;
    /// It is made only to a player who has bought that offer.
    std::string RequiresOffer;
    /// For so long a piggy bank can be filled and bought; then an empty one takes its place.
    int BankHours = 0;

    void Populate(const JsonObject& row) override {
        OffersData::Populate(row);
        RequiresOffer = QZUtils::LoadString(row, "RequiresOffer", "");
        BankHours = QZUtils::LoadInt(row, "BankHours", 24);
        record = JsonObject(row, {});
        for (const char* keyOfServer : {"RequiresOffer", "BankHours"}) record.erase(keyOfServer);
    }
};

/// Times are Unix seconds, and 0 stands for never.
struct OfferState {
    int bought = 0;
    bool isClicked = false;
    int64_t seenTime = 0;
    int64_t lastPurchaseTime = 0;
    int64_t trialTime = 0;
    int fill = 0;
    int64_t bankEnd = 0;

    void Describe(WireFields& f) {
        f("bought", bought);
        f("isClicked", isClicked);
        f("seenTime", seenTime);
        f("lastPurchaseTime", lastPurchaseTime);
        f("trialTime", trialTime);
        f("fill", fill);
        f("bankEnd", bankEnd);
    }
};

struct StoredOffers {
    static constexpr std::string_view stateKey = "offers";
    std::map<std::string, OfferState> states;
    int64_t seasonStart = 0;
    std::vector<std::string> seasonOfferIds;

    void Describe(WireFields& f) {
        f("states", states);
        f("seasonStart", seasonStart);
        f("seasonOfferIds", seasonOfferIds);
    }
};

namespace {

/// Only the server reads this table. The game gets its offers from the server's lists.
class OfferDefinitions : public DataManager<OfferDefinitions, OfferDefinition> {
public:
    OfferDefinitions() : DataManager("db_Offers.json") {
        AddRewardTables(*this);
        AddDependency(StoreDataManager::Instance());
    }
};
TABLE(OfferDefinitions);

constexpr int64_t hourSeconds = 60 * 60;

std::vector<const OfferDefinition*> FindAll(OfferTypeEnum type) {
    return OfferDefinitions::Instance().FindAll(
        [type](const OfferDefinition& offer) { return offer.OfferType == type; });
}

bool SellsWrestler(const RewardEntry& item) {
    return item.ItemRewarded.Poster || ShardUnlocks::FindPoster(item.GetItemID());
}

}  // namespace

PlayerOffers& PlayerOffers::Of(Call& call) {
    return call.Use<PlayerOffers>();
}

// A bank ends on a full hour, so that the client, which is told only the seconds that are left, knows it again.
PlayerOffers::PlayerOffers(Call& call) : call(call), stored(call.State<StoredOffers>()) {
    const int64_t now = QZUtils::EpochTime();
    // What happened while a clock was ahead counts as of now.
    for (auto& [offerId, state] : stored.states) {
        for (int64_t* time : {&state.seenTime, &state.lastPurchaseTime, &state.trialTime}) *time = std::min(*time, now);
    }
    if (std::exchange(stored.seasonStart, SeasonClock::GetPeriodStart(now)) != SeasonClock::GetPeriodStart(now))
        RollSeason();
    for (const OfferDefinition* bank : FindAll(OfferTypeEnum::PiggyBank)) {
        OfferState& state = stored.states[bank->ID];
        const int hours = std::max(bank->BankHours, 1);
        if (QZUtils::GetSecondsLeft(state.bankEnd, hours * hourSeconds) == 0)
            state = {.bankEnd = (now / hourSeconds + hours) * hourSeconds};
    }
}

// Those that were not on the shelf are drawn first, so that a paid refresh brings something new.
void PlayerOffers::RollSeason() {
    std::vector<const OfferDefinition*> offers = FindAll(OfferTypeEnum::SeasonStore);
    std::erase_if(offers,
                  [this](const OfferDefinition* offer) { return offer->SellsWrestlerOf(StoredPlayer::Of(call)); });
    for (size_t i = offers.size(); i > 1; --i)
        std::swap(offers[i - 1], offers[QelRandom::GetRandomIndex(static_cast<int>(i))]);
    std::ranges::stable_partition(offers, [this](const OfferDefinition* offer) { return !IsMade(*offer); });
    offers.resize(std::clamp<size_t>(StoreParams::Get().SeasonStoreNumberToDisplay, 0, offers.size()));

    stored.seasonOfferIds.clear();
    for (const OfferDefinition* offer : offers) {
        stored.seasonOfferIds.push_back(offer->ID);
        stored.states.erase(offer->ID);
    }
}

OfferState PlayerOffers::GetState(std::string_view offerId) const {
    const auto found = stored.states.find(std::string(offerId));
    return found == stored.states.end() ? OfferState() : found->second;
}

bool PlayerOffers::IsMade(const OfferDefinition& offer) const {
    const StoredPlayer& player = StoredPlayer::Of(call);
    const auto isOwnedSkin = [&](const RewardEntry& item) { return player.OwnsSkin(item.GetItemID()); };
    const bool signsWrestler =
        offer.OfferType == OfferTypeEnum::SeasonStore || offer.OfferType == OfferTypeEnum::Character;
    if (signsWrestler && offer.SellsWrestlerOf(player)) return false;
    if (offer.OfferType == OfferTypeEnum::Skins && std::ranges::any_of(offer.GetGoods(), isOwnedSkin)) return false;
    if (offer.OfferType == OfferTypeEnum::SeasonStore) return std::ranges::count(stored.seasonOfferIds, offer.ID) > 0;
    return offer.RequiresOffer.empty() || GetState(offer.RequiresOffer).bought > 0;
}

JsonObject PlayerOffers::Describe(const OfferDefinition& offer) const {
    const OfferState state = GetState(offer.ID);
    JsonObject record = offer.record;
    record["StockQuantity"] = std::max(offer.stockMax - state.bought, 0);
    record["IsClicked"] = state.isClicked;
    record["SeenTime"] = state.seenTime;
    record["LastPurchaseTime"] = state.lastPurchaseTime;
    if (state.trialTime != 0) record["TrialItemsUsed"] = JsonObject{{"FirstUsage", state.trialTime}};
    if (offer.OfferType == OfferTypeEnum::PiggyBank) {
        record["CurrentFill"] = state.fill;
        record["OfferExpiresSecondsFromNow"] = state.bankEnd - QZUtils::EpochTime();
    }
    if (offer.OfferType == OfferTypeEnum::SeasonStore) {
        const std::chrono::seconds end(stored.seasonStart + SeasonClock::GetPeriodSeconds());
        record["EndDate"] = QZUtils::ToIsoText(DateTime(end));
    }
    return record;
}

JsonArray PlayerOffers::Describe(std::optional<OfferTypeEnum> type) const {
    JsonArray records;
    for (const OfferDefinition* offer : OfferDefinitions::Instance().GetDatabase()) {
        if (offer->OfferType == type.value_or(offer->OfferType) && IsMade(*offer)) records.push_back(Describe(*offer));
    }
    return records;
}

// Segments are the client's business, so here every offer counts as listed.
OffersData PlayerOffers::RequireOnSale(std::string_view offerId) const {
    const OfferDefinition* definition = OfferDefinitions::Instance().GetData(offerId, AllowNull);
    if (!definition) Refuse(ErrorCode::UnknownId);
    OffersData offer;
    offer.Populate(Describe(*definition));
    if (!IsMade(*definition)) Refuse(ErrorCode::NotNow);
    if (offer.stock < 1) Refuse(ErrorCode::LimitReached);
    if (!offer.IsActive(true)) Refuse(ErrorCode::NotNow);
    return offer;
}

const OffersData* PlayerOffers::FindDefinition(std::string_view offerId) {
    return OfferDefinitions::Instance().GetData(offerId, AllowNull);
}

bool PlayerOffers::IsOnlyForOffers(const StoreData& package) {
    const auto sellsIt = [&](const OfferDefinition& offer) { return offer.hardCurrencyPackageID == package.ID; };
    return !package.ShowInCurrencyStore && OfferDefinitions::Instance().Find(sellsIt);
}

void PlayerOffers::Deliver(const OffersData& offer) {
    for (const RewardEntry& item : offer.GetGoods()) StoredPlayer::Of(call).Grant(item);
    std::vector<std::string>& unlocked = call.State<PlayerStanding>().purchasedBoosts;
    for (const RewardEntry& item : offer.GetConsumablesInOffer()) {
        const ConsumableData* booster = ConsumableDataManager::Instance().GetFromCurrencyId(item.GetItemID());
        if (booster && std::ranges::count(unlocked, booster->ID) == 0) unlocked.push_back(booster->ID);
    }
    OfferState& state = stored.states[offer.ID];
    // A late payment may be for a full bank whose time is over. The one that has taken its place goes on.
    if (offer.OfferType == OfferTypeEnum::PiggyBank && state.fill < offer.FullAmount()) return;
    ++state.bought;
    state.fill = 0;
    state.lastPurchaseTime = QZUtils::EpochTime();
}

void PlayerOffers::MarkSeen(std::string_view offerId, bool isClicked) {
    if (!FindDefinition(offerId)) return;
    OfferState& state = stored.states[std::string(offerId)];
    if (state.seenTime == 0) state.seenTime = QZUtils::EpochTime();
    state.isClicked |= isClicked;
}

void PlayerOffers::UseTrial(std::string_view offerId) {
    const OfferDefinition* definition = OfferDefinitions::Instance().GetData(offerId, AllowNull);
    if (!definition || !IsMade(*definition)) Refuse(ErrorCode::TrialRefused);
    OffersData offer;
    offer.Populate(Describe(*definition));
    if (!offer.IsActive(true) || offer.TryBeforeYouBuyUsedDate || std::ranges::none_of(offer.GetGoods(), SellsWrestler))
        Refuse(ErrorCode::TrialRefused);
    stored.states[offer.ID].trialTime = QZUtils::EpochTime();
}

void PlayerOffers::TakeTrialBack(std::string_view offerId) {
    stored.states[std::string(offerId)].trialTime = 0;
}

void PlayerOffers::FillBanks() {
    for (const OfferDefinition* bank : FindAll(OfferTypeEnum::PiggyBank)) {
        const OfferState state = GetState(bank->ID);
        if (state.bought < bank->stockMax) SetFill(bank->ID, state.fill + bank->FillRatePerLevel);
    }
}

void PlayerOffers::SetFill(std::string_view offerId, int fill) {
    if (const OffersData* bank = FindDefinition(offerId))
        stored.states[bank->ID].fill = std::min(fill, bank->FullAmount());
}

void PlayerOffers::Reset(std::string_view offerId) {
    stored.states.erase(std::string(offerId));
}
