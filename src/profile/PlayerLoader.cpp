#include "profile/PlayerLoader.h"

#include "core/params/MiscParams.h"
#include "core/text/QelLocalization.h"
#include "engine/files/AtomicFile.h"
#include "engine/routines/Waits.h"
#include "engine/storage/UserFolder.h"
#include "net/protocol/CampaignRecords.h"
#include "net/protocol/InventoryRecords.h"
#include "net/protocol/ProfileRecords.h"
#include "net/protocol/RosterRecords.h"
#include "net/protocol/StoreRecords.h"
#include "net/transport/QZServerOp.h"
#include "net/transport/Session.h"
#include "profile/EconomyEvents.h"
#include "profile/PlayerInfoScript.h"
#include "resources/loading/IAlertService.h"

namespace {

Routine WaitForRetry(std::string bodyKey) {
    co_await Answer([&bodyKey](Completion closed) {
        Neighbour<IAlertService>().ShowAlert(QelLocalization::Get("!!PROFILE_LOAD_FAILED_TITLE"),
                                             QelLocalization::Get(bodyKey), QelLocalization::Get("!!BUTTON_RETRY"),
                                             std::move(closed));
    });
}

// The dispatcher gets a request through any connection trouble. This is for a server that answers and refuses.
// Each try is a new request, since the server would answer the same one with the same refusal.
template <class Request>
Routine Insist(typename Request::Reply* reply = nullptr) {
    while (true) {
        const auto op = MakeOp(Request());
        op->tellsRefusal = false;
        co_await op->Send();
        if (op->succeeded) {
            if (reply) *reply = std::move(op->reply);
            co_return;
        }
        co_await WaitForRetry("!!PROFILE_LOAD_REFUSED");
    }
}

template <class Feature>
Routine InsistOn(void (Feature::*load)(Completion)) {
    while (true) {
        Outcome outcome = Outcome::Dropped;
        co_await Answer([load](Completion loaded) { (Neighbour<Feature>().*load)(std::move(loaded)); }, &outcome);
        if (outcome == Outcome::Done) co_return;
        co_await WaitForRetry("!!PROFILE_LOAD_REFUSED");
    }
}

std::string WriteFirstSave() {
    PlayerSaveData fresh;
    fresh.PlayerData.PlayerName = Session::Instance()->player.playerId;
    fresh.InitNewSaveFile();
    return fresh.Serialize();
}

// Nothing reads the copy. It is there so that a save which cannot be read can be rescued by hand.
void KeepLocalCopy(const GameRecord& record) {
    std::ignore = WriteFileAtomically(UserFolder::Locate("game_record.json"), WriteJson(ToWire(record)));
}

Routine LoadGameRecord() {
    while (true) {
        GameRecord record;
        co_await Insist<GetClientDataRequest>(&record);
        if (PlayerLoader::ApplyGameRecord(std::move(record))) co_return;
        co_await WaitForRetry("!!PROFILE_LOAD_UNREADABLE");
    }
}

Routine LoadRoster() {
    const std::string& version = MiscParams::RosterUpgradeVersion();
    if (!MiscParams::UpdateLegacyUsers() || GRPlayerData::Current().LastRunRosterUpgradeVersion == version) {
        co_await Insist<GetWrestlersRequest>();
        co_return;
    }
    co_await Insist<UpdateLegacyRosterRequest>();
    GRPlayerData::Current().LastRunRosterUpgradeVersion = version;
}

}  // namespace

// Only the server's word makes a player new. A record without a save would give an empty profile, and the next save
// would put that in place of the stored one.
bool PlayerLoader::ApplyGameRecord(GameRecord record) {
    std::optional<std::string>& save = record.playerData.clientData;
    if (!save || save->empty()) return false;
    if (save->starts_with(PlayerRecord::newPlayer)) save = WriteFirstSave();
    KeepLocalCopy(record);
    return PlayerInfoScript::Instance()->Load(record);
}

Routine PlayerLoader::Run() {
    step = 0;
    co_await LoadGameRecord();
    ++step;

    co_await Insist<GetAllCurrencyRequest>();
    co_await Insist<GetRankXPRequest>();
    co_await Insist<GetAllPostersRequest>();
    co_await Insist<GetPVEProgressRequest>();
    ++step;

    co_await Insist<GetAllWeaponsRequest>();
    co_await LoadRoster();
    co_await Insist<GetOffersRequest>();
    co_await Insist<GetPlayerProfileRequest>();
    Analytics::ForceUpdateUserAttributeForRemoteVars();
    ++step;
}
