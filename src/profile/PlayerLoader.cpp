#include "profile/PlayerLoader.h"

#include "core/params/MiscParams.h"
#include "core/text/QelLocalization.h"
#include "engine/files/AtomicFile.h"
#include "engine/routines/PlayersAnswer.h"
#include "engine/storage/UserFolder.h"
#include "net/api/StateRequests.h"
#include "net/protocol/CampaignRecords.h"
#include "net/protocol/InventoryRecords.h"
#include "net/protocol/ProfileRecords.h"
#include "net/protocol/RosterRecords.h"
#include "net/protocol/StoreRecords.h"
#include "net/transport/Session.h"
#include "profile/EconomyEvents.h"
#include "profile/PlayerInfoScript.h"
#include "resources/loading/IAlertService.h"

// Weapons come before the superstars who carry them. The campaign's progress is not among these: the game counts a win
// itself, and after that reply could not tell any more that it is a new one.
STATE_REQUEST(GetAllCurrencyRequest);
STATE_REQUEST(GetRankXPRequest);
STATE_REQUEST(GetAllPostersRequest);
STATE_REQUEST(GetAllWeaponsRequest);
STATE_REQUEST(GetWrestlersRequest);
STATE_REQUEST(GetPlayerProfileRequest);

namespace {

constexpr char localCopy[] = "game_record.json";

Routine WaitForRetry(std::string bodyKey) {
    co_await PlayersAnswer([&bodyKey](Completion closed) {
        Neighbour<IAlertService>().ShowAlert(QelLocalization::Get("!!PROFILE_LOAD_FAILED_TITLE"),
                                             QelLocalization::Get(bodyKey), QelLocalization::Get("!!BUTTON_RETRY"),
                                             std::move(closed));
    });
}

using RequestBuilder = ServerOp (*)();

template <class Request>
ServerOp Build() {
    ServerOp op = MakeOp(Request());
    op->tellsRefusal = false;
    return op;
}

// The dispatcher gets a request through any connection trouble. This is for a server that answers and refuses.
// Each try is a new request, since the server would answer the same one with the same refusal. The dispatcher gets
// all requests at once, so that none waits until this routine has heard of the one before.
Routine Insist(std::vector<RequestBuilder> requests) {
    while (true) {
        std::vector<ServerOp> ops;
        for (const RequestBuilder build : requests) ops.push_back(build());
        for (const ServerOp& op : ops) op->Execute();
        co_await Until([&ops] { return std::ranges::none_of(ops, &QZServerOp::IsPending); });

        const auto refused = std::ranges::find(ops, false, &QZServerOp::succeeded);
        if (refused == ops.end()) co_return;
        // What follows may build on the refused one, so it is asked for again too.
        requests.erase(requests.begin(), requests.begin() + (refused - ops.begin()));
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
    std::ignore = WriteFileAtomically(UserFolder::Locate(localCopy), WriteJson(ToWire(record)));
}

Routine LoadGameRecord() {
    while (true) {
        const auto op = MakeOp(GetClientDataRequest());
        op->tellsRefusal = false;
        co_await op->Send();
        if (op->succeeded && PlayerLoader::ApplyGameRecord(std::move(op->reply))) co_return;
        co_await WaitForRetry(op->succeeded ? "!!PROFILE_LOAD_UNREADABLE" : "!!PROFILE_LOAD_REFUSED");
    }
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

bool PlayerLoader::HasLoadedHere() {
    return std::filesystem::exists(UserFolder::Locate(localCopy));
}

Routine PlayerLoader::Run() {
    step = 0;
    co_await LoadGameRecord();
    ++step;

    const std::vector<RequestBuilder> progress{Build<GetAllCurrencyRequest>, Build<GetRankXPRequest>,
                                               Build<GetAllPostersRequest>, Build<GetPVEProgressRequest>};
    co_await Insist(progress);
    ++step;

    const std::string& version = MiscParams::RosterUpgradeVersion();
    auto& upgradedTo = GRPlayerData::Current().LastRunRosterUpgradeVersion;
    const bool isUpgrade = MiscParams::UpdateLegacyUsers() && upgradedTo != version;
    const std::vector<RequestBuilder> belongings{
        Build<GetAllWeaponsRequest>, isUpgrade ? Build<UpdateLegacyRosterRequest> : Build<GetWrestlersRequest>,
        Build<GetOffersRequest>, Build<GetPlayerProfileRequest>};
    co_await Insist(belongings);
    if (isUpgrade) upgradedTo = version;
    Analytics::SetDevicePropertiesForUser();
    ++step;
}
