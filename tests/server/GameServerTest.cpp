/*
 * Runs a whole game server inside the test and sends it signed requests, many of them to a small
 * handler defined here that takes coins from a purse and can be made to refuse or to throw. A new
 * purse holds 10 coins, so the count at the end of a test tells whether a payment was made, undone
 * or made twice. The other tests cover sessions and aliases, the clock and its ticks, the signing
 * keys, and the content archives with their paths and tags.
 */
#include "server/GameServer.h"

#include "core/codecs/Md5.h"
#include "core/codecs/ZipArchive.h"
#include "core/tables/ContentFolder.h"
#include "core/time/ServerClock.h"
#include "engine/files/AtomicFile.h"
#include "net/protocol/AccountRecords.h"
#include "net/protocol/ProfileRecords.h"
#include "net/protocol/StartUpRecords.h"
#include "net/protocol/TestRecords.h"
#include "server/HandlerTest.h"
#include "server/frame/Handlers.h"
#include "support/LogCapture.h"

using testing::Contains;
using testing::Each;
using testing::StartsWith;

namespace {

// The defaults are what a player without a stored purse starts with. They also stand in for a
// single field that cannot be read.
struct Purse {
    static constexpr std::string_view stateKey = "purse";
    int coins = 10;
    int tips = 0;

    void Describe(WireFields& f) {
        f("coins", coins);
        f("tips", tips);
    }
};

struct PaidMessage {
    static constexpr MessageType type = "90001";
    int coinsLeft = 0;

    void Describe(WireFields& f) { f("coinsLeft", coinsLeft); }
};

struct PayRequest {
    static constexpr std::string_view path = "purse/pay/";
    using Reply = PaidMessage;
    int price = 0;
    bool breaksHandler = false;

    void Describe(WireFields& f) {
        f("price", price);
        f("breaks_handler", breaksHandler);
    }
};

struct Receipt {
    Call& call;

    explicit Receipt(Call& call) : call(call) {}
    // Nothing here calls this directly, yet its message is expected in the reply, ahead of the
    // handler's own: index 0 is the ResultMessage and index 1 the PaidMessage.
    void Finish() { call.Send(ResultMessage{}); }
};

// It writes before it checks, so that the tests see whether that is undone.
PaidMessage Pay(Call& call, const PayRequest& request) {
    // This is a reference into the stored state, so changing it is enough and no separate save
    // follows.
    Purse& purse = call.State<Purse>();
    purse.coins -= request.price;
    // Finishing early, before Receipt is first used, makes sure that something taken up afterwards
    // is still finished: the reply must contain its message.
    call.Finish();
    call.Use<Receipt>();
    if (request.breaksHandler) throw std::logic_error("broken");
    // The price is added back because the refusal undoes the payment: 11 from 10 gives -1, and -1
    // + 11 reports the 10 coins the player still has.
    if (purse.coins < 0) Refuse(ErrorCode::TooLittleCurrency, PaidMessage{purse.coins + request.price});
    return {purse.coins};
}
HANDLER(Pay);

struct Calendar {
    static constexpr std::string_view stateKey = "calendar";
    int64_t lastDay = 0;

    void Describe(WireFields& f) { f("lastDay", lastDay); }
};

void TurnThePage(Call& call) {
    // A tick belongs to no player's request, so the state is named by an explicit key, the same
    // one the test reads it with. The division drops the time of day and leaves whole days.
    call.State<Calendar>("").lastDay = QZUtils::EpochTime() / 86400;
}
ON_TICK(TurnThePage);

class GameServerTest : public HandlerTest {
protected:
    // A payment of 0 reads the purse through the real handler and leaves it as it was.
    int GetCoins() { return Ask(PayRequest{0}).coinsLeft; }

    OutgoingReply Download(std::string target, std::string entityTag = {}) {
        return Handle({.method = "GET", .target = std::move(target), .headers = {{"if-none-match", entityTag}}});
    }

    std::string GetArchivePath(std::string name) {
        // Cuts the server's address off but keeps its final slash: if the address has 20
        // characters, the cut at 19 leaves a path that starts with that slash.
        return Ask(GetArchiveUrlRequest{std::move(name)}).url.substr(server->config.GetUrl().size() - 1);
    }

    LogCapture log;
};

TEST_F(GameServerTest, StateIsKeptForEachPlayerAndOutlastsTheServer) {
    const Envelope reply = Post(PayRequest{3});
    ASSERT_EQ(reply.messages.size(), 2u);
    EXPECT_EQ(reply.messages[0].type, ResultMessage::type);
    EXPECT_EQ(reply.messages[1].Read<PaidMessage>().coinsLeft, 7);

    Restart();
    EXPECT_EQ(GetCoins(), 7);
    // From here on requests are built for the other player, who has a purse of his own with the
    // full 10 coins.
    player = LogIn("second-device");
    EXPECT_EQ(GetCoins(), 10);
}

TEST_F(GameServerTest, AStoredValueThatCannotBeReadCostsOnlyItself) {
    EXPECT_EQ(Ask(PayRequest{3}).coinsLeft, 7);
    // The bad field stands before the good one, so reading has to go on past it. If the whole
    // purse were dropped, the count would be 10 again instead of 7.
    AsHandler(
        [](Call& call) { call.db.Run(R"(UPDATE states SET json = '{"tips": [], "coins": 7}' WHERE kind = 'purse')"); });
    EXPECT_EQ(GetCoins(), 7);
    EXPECT_THAT(log.warnings, Contains(testing::HasSubstr("\"tips\" of purse")));
}

TEST_F(GameServerTest, ARepeatedNonceGetsItsAnswerAgainAndIsChargedOnce) {
    const IncomingRequest request = Build(PayRequest{3});
    const std::string answer = Handle(request).body;
    // Another payment comes in between, so the repeated answer still says 7 while the purse holds
    // 6. It must be the stored answer and not a new one, also after a restart.
    Ask(PayRequest{1});
    EXPECT_EQ(Handle(request).body, answer);
    Restart();
    EXPECT_EQ(Handle(request).body, answer);
    EXPECT_EQ(GetCoins(), 6);
}

TEST_F(GameServerTest, AnotherRequestCannotUseANonceAgain) {
    const IncomingRequest paid = Build(PayRequest{3});
    ASSERT_EQ(Handle(paid).status, 200);

    IncomingRequest cheaper = paid;
    RequestForm form = RequestForm::Decode(paid.body).value();
    form.fields["price"] = "1";
    // The changed form is signed again with the right key and session nonce, so it is turned down
    // for its used request nonce and not for its signature.
    form.Sign(server->config.signingKey, player.nonce);
    cheaper.body = form.Encode();
    EXPECT_EQ(Handle(cheaper).status, 409);
    IncomingRequest elsewhere = paid;
    // Here the form is untouched and only the path differs. That too counts as another request.
    elsewhere.target = '/' + std::string(GetClientDataRequest::path);
    EXPECT_EQ(Handle(elsewhere).status, 409);
    EXPECT_EQ(GetCoins(), 7);
}

TEST_F(GameServerTest, OnlyWhatChangesSomethingLeavesAnAnswer) {
    const auto countAnswers = [this] { return std::stoi(server->db.Find("SELECT count(*) FROM answers").value()); };
    // Setting up the fixture may already have left answers, so only the difference counts.
    const int before = countAnswers();
    GetCoins();
    EXPECT_EQ(countAnswers(), before);
    Ask(PayRequest{3});
    EXPECT_EQ(countAnswers(), before + 1);
}

TEST_F(GameServerTest, AStoredAnswerIsItsPlayersAloneAndGoesWithItsTransactionOrWithAge) {
    Database& db = server->db;
    StoredAnswers answers(db);
    // The answer is added inside a transaction that is then refused, so it must vanish with it,
    // while the refusal itself still reaches the caller.
    const auto addAndFail = [&] {
        answers.Add("1", "undone", {"pay", "never sent"});
        Refuse(ErrorCode::BadRequest);
    };
    EXPECT_THROW(db.Transact(addAndFail), Refusal);
    answers.Add("1", "kept", {"pay", "sent"});
    EXPECT_FALSE(answers.Find("1", "undone"));
    EXPECT_FALSE(answers.Find("2", "kept"));

    // After 13 days the answer is still there, after 15 it is gone. Each lookup makes a new
    // StoredAnswers, so it relies on the database and not on memory.
    now += std::chrono::days(13);
    EXPECT_EQ(StoredAnswers(db).Find("1", "kept").value().body, "sent");
    now += std::chrono::days(2);
    EXPECT_FALSE(StoredAnswers(db).Find("1", "kept"));
}

TEST_F(GameServerTest, ARefusalUndoesEverythingAndStandsAloneInTheReply) {
    // The message of Receipt is missing here, because a refusal also drops what was already to be
    // sent. What remains is the type, the error code and the coins left.
    EXPECT_EQ(Handle(Build(PayRequest{11})).body, R"({"success":true,"data":[["90001",-3,10]]})");
    EXPECT_EQ(GetCoins(), 10);
}

TEST_F(GameServerTest, AFailingHandlerChangesNothingAndIsAnswered) {
    // The handler throws after it has taken 3 coins, so the 10 below shows that the purse was
    // rolled back.
    EXPECT_EQ(Handle(Build(PayRequest{.price = 3, .breaksHandler = true})).status, 500);
    EXPECT_EQ(log.errors.size(), 1u);
    EXPECT_EQ(GetCoins(), 10);
}

TEST_F(GameServerTest, ABadNumberIsRefusedBeforeTheHandlerRuns) {
    // If the handler ran, a price of -5 would raise the purse to 15.
    EXPECT_EQ(Post(PayRequest{-5}).GetErrorCode(), ErrorCode::BadRequest);
    // The handler itself would refuse this with TooLittleCurrency, so BadRequest shows that it was
    // never reached. The last case sends no price at all.
    EXPECT_EQ(Post(PayRequest{INT_MAX}).GetErrorCode(), ErrorCode::BadRequest);
    EXPECT_EQ(Open(Handle(Build(PayRequest::path, RequestAccess::Session, {}))).GetErrorCode(), ErrorCode::BadRequest);
    EXPECT_EQ(GetCoins(), 10);
}

TEST_F(GameServerTest, AForgedRequestIsTurnedAway) {
    const Player other = LogIn("second-device");
    // Two nonces are in play: one is a field of the form and marks the request, the other belongs
    // to the session and goes into the signature. The cases spoil them separately.
    const auto signAgain = [&](IncomingRequest& request, std::string_view key, std::string_view nonce,
                               bool keepsNonce) {
        RequestForm form = RequestForm::Decode(request.body).value();
        // The field has to go before signing, so that the signature fits the form without it and
        // only the missing nonce is at fault.
        if (!keepsNonce) form.fields.erase(RequestForm::nonceKey);
        form.Sign(key, nonce);
        request.body = form.Encode();
    };
    const std::string& key = server->config.signingKey;
    const struct {
        std::string_view what;
        std::function<void(IncomingRequest&)> forge;
        int status;
    } cases[] = {
        {"another price", [](auto& r) { r.body = ReplaceAll(r.body, "price=3", "price=1"); }, 403},
        {"no signature", [](auto& r) { r.body = ReplaceAll(r.body, "signature=", "other="); }, 403},
        {"another key", [&](auto& r) { signAgain(r, "guess", player.nonce, true); }, 403},
        {"no session nonce", [&](auto& r) { signAgain(r, key, "", true); }, 403},
        {"another's token", [&](auto& r) { r.headers[WireHeader::sessionToken] = other.sessionToken; }, 403},
        {"no token", [](auto& r) { r.headers.clear(); }, 401},
        {"no nonce", [&](auto& r) { signAgain(r, key, player.nonce, false); }, 400},
        {"no form", [](auto& r) { r.body = "%"; }, 400},
        {"a GET", [](auto& r) { r.method = "GET"; }, 405},
        {"no such path", [](auto& r) { r.target = "/purse/"; }, 404},
        {"no path", [](auto& r) { r.target = ""; }, 404},
    };
    // Each case starts from a newly built, valid request and spoils one thing, so it cannot fail
    // merely because its nonce was used before.
    for (const auto& [what, forge, status] : cases) {
        IncomingRequest request = Build(PayRequest{3});
        forge(request);
        EXPECT_EQ(Handle(request).status, status) << what;
    }
    EXPECT_EQ(GetCoins(), 10);
}

TEST_F(GameServerTest, ASecondLogInEndsTheFirstSession) {
    const Player again = LogIn("first-device");
    EXPECT_EQ(again.id, player.id);
    // The requests are still built with the first session here, which the second log-in has ended
    // although the account is the same.
    EXPECT_EQ(Handle(Build(PayRequest{3})).status, 401);
    player = again;
    EXPECT_EQ(GetCoins(), 10);
}

TEST_F(GameServerTest, ACookieStandsInForTheToken) {
    // A log-in is signed with the nonce from the pre-authentication, so that has to be fetched and
    // stored before the request is built.
    player.nonce = Ask(PreAuthRequest{"first-device"}).nonce;
    const std::string cookie = Handle(Build(LoginRequest{.deviceId = "first-device"})).headers.at("set-cookie");
    IncomingRequest request = Build(PayRequest{3});
    // This replaces all headers, the session token included. The cookie is cut at its first
    // semicolon to drop its attributes, and follows another one so that the server has to pick it
    // out.
    request.headers = {{"cookie", "language=en; " + cookie.substr(0, cookie.find(';'))}};
    EXPECT_EQ(Handle(request).status, 200);
}

TEST_F(GameServerTest, AnAliasLeadsToItsAccountFromAnyDevice) {
    const Player first = player;
    EXPECT_TRUE(Ask(CheckAuthRequest{"fb_7"}).isNew);
    // A device's own name cannot serve as an alias.
    EXPECT_EQ(Post(ConnectAuthRequest{"first-device"}).GetErrorCode(), ErrorCode::BadRequest);
    Ask(ConnectAuthRequest{"fb_7"});
    EXPECT_EQ(Ask(CheckAuthRequest{"fb_7"}).userId, first.id);
    EXPECT_EQ(LogIn("tablet", "fb_7").id, first.id);

    player = LogIn("second-device");
    EXPECT_FALSE(Ask(CheckAuthRequest{"fb_7"}).isNew);
    EXPECT_EQ(Ask(CheckAuthRequest{"fb_7"}).userId, "") << "whose alias it is concerns nobody else";
    EXPECT_EQ(Post(CheckAuthRequest{"first-device", LoginType::GENERIC}).GetErrorCode(), ErrorCode::BadRequest);
    EXPECT_EQ(Post(ConnectAuthRequest{"fb_7"}).GetErrorCode(), ErrorCode::NotOwned);
    EXPECT_EQ(Post(DisconnectAuthRequest{"fb_7"}).GetErrorCode(), ErrorCode::NotOwned);
    // Connecting fails for an alias that another account holds, whereas remapping takes it over.
    Ask(RemapAuthRequest{{"fb_7"}});
    EXPECT_EQ(Ask(CheckAuthRequest{"fb_7"}).userId, player.id);
}

TEST_F(GameServerTest, WhoeverGivesAnAliasUpLeavesNobodyWithoutAWayBack) {
    const Player first = player;
    const Player second = LogIn("second-device");
    Ask(ConnectAuthRequest{"fb_7"});
    player = LogIn("second-device", "fb_7");
    ASSERT_EQ(player.id, first.id);
    // On the second device the first player was logged in only through the alias. Giving it up
    // leads back to the device's own account, but the alias stays with the first player.
    EXPECT_EQ(Ask(DisconnectAuthRequest{"fb_7"}).userId, second.id);
    EXPECT_EQ(LogIn("second-device", "fb_7").id, first.id) << "the first player is found in no other way from here";

    player = LogIn("second-device");
    // The second player now takes the alias over and later gives it up. It then returns to the
    // first player instead of becoming free.
    Ask(RemapAuthRequest{{"fb_7"}});
    EXPECT_EQ(LogIn("tablet", "fb_7").id, second.id);
    player = LogIn("second-device");
    EXPECT_EQ(Ask(DisconnectAuthRequest{"fb_7"}).userId, second.id);
    EXPECT_EQ(LogIn("tablet", "fb_7").id, first.id) << "who had the alias before gets it back";

    player = LogIn("first-device");
    // The first player is on his own device, which still leads to his account, so now the alias
    // can really be released.
    Ask(DisconnectAuthRequest{"fb_7"});
    EXPECT_TRUE(Ask(CheckAuthRequest{"fb_7"}).isNew);
}

TEST_F(GameServerTest, OnlyAServerForTestsHasTheControls) {
    Ask(MoveClockRequest{3600});
    // The hour must outlast the restart: the test's clock starts at noon, so both the reply and
    // the date header show 13:00.
    Restart();
    EXPECT_EQ(Ask(GetServerTimeRequest{}).serverTime, "2030-01-07T13:00:00Z");
    EXPECT_EQ(Download("/").headers["date"], "Mon, 07 Jan 2030 13:00:00 GMT");

    ServerConfig config = server->config;
    config.hasTestControls = false;
    server = std::make_unique<GameServer>(config);
    // Without test controls the path does not exist, so the answer is 404 and not a refusal.
    EXPECT_EQ(Handle(Build(MoveClockRequest{3600})).status, 404);
}

TEST_F(GameServerTest, TimeThatPassesDoesItsWorkWithoutARequest) {
    const auto getLastDay = [&] {
        int64_t day = 0;
        AsHandler([&](Call& call) { day = call.State<Calendar>("").lastDay; });
        return day;
    };
    Ask(MoveClockRequest{3600});
    const int64_t today = getLastDay();
    EXPECT_GT(today, 0);
    // Only the clock moves and one tick runs, with no request in between. Three days make the
    // stored day number grow by exactly 3.
    now += std::chrono::days(3);
    server->Tick();
    EXPECT_EQ(getLastDay(), today + 3);
}

TEST_F(GameServerTest, TheKeysAreMadeOnceForEachFolder) {
    server->config.Publish();
    EXPECT_EQ(ServerConfig::Load(folder.GetPath(), {}).signingKey, server->config.signingKey);
    EXPECT_NE(ServerConfig::Load(folder / "other", {}).signingKey, server->config.signingKey);
    // With the main file emptied, the same key must still come back, since a new one would no
    // longer match what was signed before.
    ASSERT_TRUE(WriteFileAtomically(folder / "config.json", ""));
    EXPECT_EQ(ServerConfig::Load(folder.GetPath(), {}).signingKey, server->config.signingKey) << "from its copy";
}

TEST_F(GameServerTest, ArchivesHoldTheContentAndKeepTheirTags) {
    const std::string path = GetArchivePath("blueprints");
    OutgoingReply archive = Download(path);
    EXPECT_EQ(archive.headers["etag"], '"' + Md5Sum(archive.body) + '"');
    EXPECT_EQ(ZipArchive(archive.body).Read("blueprints/db_Gems.json"),
              ContentFolder::Demo().ReadTable("db_Gems.json"));
    Restart();
    // The tag is a digest of the bytes, so a 304 after the restart means that the archive was
    // built again byte for byte.
    EXPECT_EQ(Download(path, archive.headers["etag"]).status, 304);
    EXPECT_EQ(Download(path, "\"old\"").status, 200);

    EXPECT_THAT(ZipArchive(Download(GetArchivePath("levels")).body).GetNames(), Contains("01-opening-bell.json"));
    const ZipArchive german(Download(GetArchivePath("localization_DE")).body);
    std::vector<std::string> sheets;
    const JsonValue rows = ParseJson(german.Read("blueprints/db_Localization.json").value()).value();
    for (const JsonValue& row : rows.as_array()) sheets.emplace_back(row.at("ID").as_string());
    // Each also holds for an empty list, so the next check would prove nothing without this one.
    EXPECT_FALSE(sheets.empty());
    EXPECT_THAT(sheets, Each(StartsWith("DE_")));
}

TEST_F(GameServerTest, AVariantHoldsOnlyTablesOfItsOwnThatTheServerDoesNotCountWith) {
    for (const char* table : {"db_Gems.json", "db_StoreData.json"})
        ASSERT_TRUE(WriteFileAtomically(folder / "content/variants/Winter" / table, "[]"));
    // This capture hides the fixture's member of the same name, so the check below counts only the
    // errors logged while these files are built.
    const LogCapture log;
    Files files(folder / "content");
    const Files::File* variant = files.Find("archives/blueprints_Winter.zip");
    ASSERT_TRUE(variant);
    // The refused table is left out and logged by name, but the variant's archive is still built
    // from the rest.
    EXPECT_THAT(ZipArchive(variant->bytes).GetNames(), testing::ElementsAre("blueprints/db_Gems.json"));
    EXPECT_THAT(log.errors, testing::ElementsAre(testing::HasSubstr("db_StoreData")));
}

TEST_F(GameServerTest, NothingButItsArchivesCanBeFetched) {
    for (const std::string name :
         {"localization_XX", "blueprints_", "blueprints_../levels", "localization_..", "texts", ""}) {
        // Each name is tried in two ways: the server must not hand out a URL for it, nor serve the
        // path when a client puts it together by itself.
        EXPECT_FALSE(Ask(GetArchiveUrlRequest{name}).HasArchive()) << name;
        EXPECT_EQ(Download("/files/archives/" + name + ".zip").status, 404) << name;
    }
    for (const char* target :
         {"/files/archives/../../play", "/files/archives//etc/passwd", "/files/../play", "/files/"}) {
        EXPECT_EQ(Download(target).status, 404) << target;
    }
}

}  // namespace
