/*
 * Runs the start-up from the version check to the state READY as one routine, whose steps each
 * await the one before. A server request that is refused, or a required archive that does not
 * arrive, stops its step in WaitForRetry until the shared `failure` is cleared. Tables that fail
 * to load are the exception: OnDataFailed stops the whole routine and reloads the game. The order
 * matters, as later steps use what earlier ones left in `archives`, `session` and `login`.
 */
#include <fmt/ranges.h>

#include "app/session/ArchiveCache.h"
#include "app/session/ContentArchives.h"
#include "app/session/SessionEvents.h"
#include "app/session/SessionManager.h"
#include "core/events/QelDebug.h"
#include "core/json/TextValues.h"
#include "core/loading/LoadingManager.h"
#include "core/text/QelLocalization.h"
#include "engine/app/Application.h"
#include "engine/base/Log.h"
#include "engine/network/Browser.h"
#include "engine/routines/PlayersAnswer.h"
#include "engine/scene/World.h"
#include "frontend/loading/LoadingAnimPanelController.h"
#include "net/features/GameFeature.h"
#include "net/realtime/RealtimeManager.h"
#include "net/transport/JVServer.h"
#include "net/transport/Session.h"
#include "profile/PlayerInfoScript.h"
#include "profile/PlayerLoader.h"
#include "resources/loading/IAlertService.h"
#include "services/analytics/GRAnalyticsManager.h"
#include "services/analytics/TechnicalEvents.h"
#include "services/platform/IPlatformIdentity.h"
#include "services/segmentation/GameSegmentationManager.h"
#include "services/segmentation/tables/GameSegmentationData.h"
#include "ui/framework/popups/SimplePopupController.h"

namespace {

constexpr double socialClientTimeLimit = 2;

/// "1.10" is above "1.9", and equal to "1.10.0".
std::vector<int> ParseVersion(std::string_view text) {
    // Vectors compare number by number, so {1, 10} is above {1, 9}. Zeros at the end are dropped
    // because a longer vector with the same beginning would count as greater, as {1, 10, 0}
    // against {1, 10}.
    std::vector<int> numbers;
    for (const std::string& piece : Split(text, '.')) numbers.push_back(QZUtils::ParseInvariantDefault<int>(piece));
    while (!numbers.empty() && numbers.back() == 0) numbers.pop_back();
    return numbers;
}

Routine OfferUpdate(std::string downloadUrl) {
    Outcome outcome = Outcome::Dropped;
    const auto ask = [](Completion closed) {
        Neighbour<IAlertService>().ShowAlert(QelLocalization::Get("!!UPDATE_REQUIRED"),
                                             QelLocalization::Get("!!UPDATE_REQUIRED_DESC"),
                                             QelLocalization::Get("!!BUTTON_UPDATE"), closed);
    };
    co_await Answer(ask, &outcome);
    // An alert that goes away without an answer leaves the outcome at something other than Done
    // and opens no browser. CheckVersion then makes the offer again.
    if (outcome == Outcome::Done) OpenInBrowser(downloadUrl);
}

/// The log-in does not depend on the social network: it gets an alias only if that client is up in time.
Routine InitSocialClient() {
    // The callback is empty because the result does not matter here; the wait below only looks at
    // whether the completion is still pending.
    const Completion initialized([](Outcome) {});
    Neighbour<IPlatformIdentity>().Init(initialized);
    const double deadline = World::GetClock().GetRealTime() + socialClientTimeLimit;
    co_await Until([&] { return !initialized.IsPending() || World::GetClock().GetRealTime() > deadline; });
    if (initialized.IsPending()) Log::Warning("The log-in goes on without the social network");
}

void ShowUnknownPlayer(Completion newAccount) {
    SimplePopupController::Instance()->ShowPrompt({.title = "!!PLAYER_UNKNOWN",
                                                   .body = "!!PLAYER_UNKNOWN_DESC",
                                                   .positiveCallback = std::move(newAccount),
                                                   .negativeCallback = Application::Quit,
                                                   .buttonText = "!!BUTTON_NEW_ACCOUNT",
                                                   .noButtonText = "!!BUTTON_LEAVE_GAME",
                                                   .priority = PopupPriority::ServerError,
                                                   .ignoreBackButton = true});
}

// A popup goes with its scene, so the player is asked again until they answer.
Routine AskForNewAccount() {
    for (Outcome outcome = Outcome::Dropped; outcome != Outcome::Done;) {
        // Between scenes there may be no popup controller to ask with.
        co_await Until([] { return SimplePopupController::HasInstance(); });
        co_await PlayersAnswer(ShowUnknownPlayer, &outcome);
    }
}

void TellOfNewAccount(Completion closed) {
    Neighbour<IAlertService>().ShowAlert(QelLocalization::Get("!!ACCOUNT_UNKNOWN"),
                                         QelLocalization::Get("!!ACCOUNT_UNKNOWN_DESC"),
                                         QelLocalization::Get("!!BUTTON_OK"), std::move(closed));
}

}  // namespace

void SessionManager::Begin() {
    // The session doubles as the mark that the start-up has begun, so a second call neither
    // connects the signals twice nor starts another routine.
    if (session) return;
    session = Session::Instance();
    GameSegmentationManager::Instance().Initialize();
    // Both signals are connected before Run starts, so none that is raised while loading is
    // missed.
    LoadingManager::Instance()->featureGatesLoaded.Connect(this, &SessionManager::OnFeatureGatesLoaded);
    LoadingManager::Instance()->dataFailed.Connect(this, &SessionManager::OnDataFailed);
    // The handle is kept for OnDataFailed, which stops the routine with it.
    running = StartRoutine(Run());
}

// The blueprints come first because the bootstrap table is read out of them. The variants wait for
// the log-in, which ends only when the segmentation is ready, and must be there before LoadData,
// since their tables replace those of the blueprints.
Routine SessionManager::Run() {
    co_await CheckVersion();
    co_await LoadBlueprints();
    co_await LoadBootstrapData();
    co_await FindUserId();
    co_await LogIn();
    co_await LoadServerSettings();
    Enter(States::PATCHING);
    co_await LoadLocalizations();
    co_await LoadLevels();
    co_await LoadVariants();
    co_await LoadData();
    co_await LoadPlayer();
    Enter(States::GET_CURRENCY);
    ReportReady();
    Enter(States::READY);
    if (const Ref<RealtimeManager> live = RealtimeManager::Instance()) live->StartDelivery();
}

void SessionManager::Enter(States next) {
    // The exchange returns the state that is being left, and that is the name reported. Entering
    // the current state again, as Fetch does on a further try, reports nothing.
    if (next != state) Analytics::ReportStartupTime(GetEnumName(std::exchange(state, next)));
}

// Suspends the caller until something outside this routine sets `failure` back to None. Several
// features may wait here at once; they share that one field, so OnUserLoginFail is raised for the
// first and not again for those that join it. A later reason still overwrites the earlier one.
Routine SessionManager::WaitForRetry(Failure reason, std::string details) {
    QelDebug::LogCriticalError(fmt::format("The start-up has stopped in {}. {}", GetEnumName(state), details));
    const bool isPlayerTold = failure != Failure::None;  // of another feature that did not load
    failure = reason;
    if (!isPlayerTold) OnUserLoginFail.Raise();
    while (failure != Failure::None) co_await NextFrame();
}

// The dispatcher sends a request until it is answered. What is left to do here is an answer that says no.
Routine SessionManager::Insist(std::function<ServerOp()> build) {
    while (true) {
        // A new operation is built for every try. Its own notice of a refusal is turned off
        // because WaitForRetry tells the player.
        const ServerOp op = build();
        op->tellsRefusal = false;
        co_await op->Send();
        if (op->succeeded) co_return;
        co_await WaitForRetry(Failure::Connection, fmt::format("{} was refused with {}", op->path, op->errorCode));
    }
}

Routine SessionManager::CheckVersion() {
    Enter(States::START_VERSION_CHECK);
    Enter(States::WAITING_FOR_VERSION_CHECK);
    while (true) {
        OpOf<GetClientVersionRequest> check;
        co_await Insist([&check] { return check = JVServer::GetClientVersion(); });
        // The loop has no other way out: a client of 1.9 with a minimum of 1.10 is offered the
        // update again after each alert.
        if (ParseVersion(GetClientVersionString()) >= ParseVersion(check->reply.minVersion)) break;
        co_await OfferUpdate(check->reply.downloadUrl);
    }
    co_await Insist(JVServer::GetServerTime);
}

Routine SessionManager::LoadBootstrapData() {
    Enter(States::LOAD_BOOTSTRAP_DATA);
    // This one table is loaded ahead of the rest, from the blueprints alone, because no variant
    // has been fetched yet.
    co_await Answer([this](Completion loaded) {
        LoadingManager::Instance()->LoadOneDirect(GameSegmentationDataManager::Instance(), archives, loaded);
    });
}

Routine SessionManager::FindUserId() {
    Enter(States::WAITING_FOR_USERID);
    co_await InitSocialClient();
    const Ref<PlayerInfoScript> owner = PlayerInfoScript::Instance();
    // No name means that this device has no account so far. One is made up only after the player
    // has agreed to it.
    if (owner->SaveData.PlayerData.PlayerName.empty()) {
        co_await AskForNewAccount();
        owner->SaveData.PlayerData.PlayerName = LoginIdentity::GenerateNewPlayerName();
    }
    co_await Until([owner] { return owner->IsStartupPlatformIDReady(); });
    owner->DoLogin();
    // Login, further down, fills in `login`. LogIn dereferences it without a check, so this wait
    // must come before it.
    co_await Until([this] { return login != nullptr; });
}

void SessionManager::Login(std::string deviceId, std::string aliasId, std::string platformId, std::string adId) {
    // Variants `a` and `b` are sent as "a,b".
    const std::string variants = fmt::to_string(fmt::join(GameSegmentationManager::Instance().BlueprintVariants, ","));
    login = std::make_unique<LoginRequest>(
        LoginRequest{std::move(deviceId), std::move(aliasId), std::move(platformId), std::move(adId), variants});
}

Routine SessionManager::LogIn() {
    Enter(States::LOGGING_IN);
    while (true) {
        // A further try sends the same request again, as `login` is not rebuilt.
        co_await session->Login(*login);
        if (session->PlayerIsLoggedIn()) break;
        co_await WaitForRetry(Failure::Connection, "The log-in was refused");
    }
    // The server may have lost the account, or be another one than last time.
    if (session->player.isNew && !LoginIdentity::LoadPlayedName().empty()) co_await PlayersAnswer(TellOfNewAccount);
    // The method "fb" means that the server went by the alias. Only a log-in without it keeps the
    // device's id as the played name, and if an alias was offered but not used, the platform
    // identity is logged out.
    const bool isByAlias = session->authMethod == "fb";
    if (!isByAlias) LoginIdentity::KeepPlayedName(login->deviceId);
    if (!login->aliasId.empty() && !isByAlias) Neighbour<IPlatformIdentity>().Logout();
    if (const auto title = LoadingAnimPanelController::Instance()) title->UpdateTextWithID(PlayerID());
    GRAnalyticsManager::Instance()->SetProfileUserId(PlayerID());
    // LoadVariants reads the list of variants later and does not wait for it itself.
    co_await Until([] { return GameSegmentationManager::Instance().IsReady(); });
    Analytics::TrackLevelLoad("after_segmentation");
}

Routine SessionManager::LoadServerSettings() {
    Enter(States::LOAD_SERVER_SETTINGS);
    while (true) {
        co_await session->LoadServerSettings();
        if (session->serverSettingsLoaded) co_return;
        co_await WaitForRetry(Failure::Connection, "The server's settings were refused");
    }
}

Routine SessionManager::LoadData() {
    Enter(States::LOAD_DATA);
    const Ref<LoadingManager> loader = LoadingManager::Instance();
    co_await Answer([&](Completion loaded) { loader->LoadAll(archives, loaded); });
    // The features bring tables of their own. They are loaded one at a time after the common ones,
    // each awaited before the next begins.
    for (const Ref<GameFeature> feature : GameFeatureManager::Instance()->GetFeatures()) {
        for (DataManagerCore* table : feature->GetDataManagers()) {
            co_await Answer([&](Completion loaded) { loader->LoadOneDirect(*table, archives, loaded); });
        }
    }
    loadingDataFinished = true;
    Analytics::TrackStartupBPProcessing("populate");
    Analytics::TrackKeptCrashReports();
}

void SessionManager::OnFeatureGatesLoaded() {
    GameFeatureManager::Instance()->Initialize();
}

// Tables that are half loaded are no use, so this is the one failure after which everything starts over.
void SessionManager::OnDataFailed(const DataError& error) {
    // Stopped first, so that Run cannot go on to the player with incomplete tables while the alert
    // is up.
    running.Stop();
    // The next start has to download the blueprints anew instead of reading the same copy again.
    // The other cached archives stay.
    ArchiveCache("blueprints").Delete();
    // The outcome is ignored, so the game is reloaded however the alert ends.
    Neighbour<IAlertService>().ShowAlert(error.title, error.body, error.button,
                                         Completion(this, [this](Outcome) { ReloadGame(); }));
}

Routine SessionManager::LoadPlayer() {
    Enter(States::LOADING);
    co_await playerLoader->Run();
    // No feature waits for another, so their requests leave in a row.
    std::vector<RoutineHandle> loads;
    for (const Ref<GameFeature> feature : GameFeatureManager::Instance()->GetFeatures())
        loads.push_back(StartRoutine(LoadFeature(feature)));
    // All loads are under way before the first is awaited, so the wait is as long as the slowest:
    // loads of 2, 3 and 5 seconds take about 5, not 10.
    for (const RoutineHandle& load : loads) co_await EndOf(load);
}

// What the server refuses twice, it would refuse for ever. The player then goes on without it.
Routine SessionManager::LoadFeature(Ref<GameFeature> feature) {
    // The routine keeps its own list, so that `step` stays valid across the waits.
    const std::vector<GameFeature::LoadStep> steps = feature->GetServerLoadSteps();
    for (const GameFeature::LoadStep& step : steps) {
        Outcome outcome = Outcome::Dropped;
        co_await Answer([&step](Completion done) { step(done); }, &outcome);
        if (outcome == Outcome::Done) continue;
        co_await WaitForRetry(Failure::Connection, fmt::format("{} did not load", feature->GetFeatureId()));
        // The step runs once more after the player's retry. If it fails again, a warning is logged
        // and the loop still goes on to the feature's next step.
        co_await Answer([&step](Completion done) { step(done); }, &outcome);
        if (outcome != Outcome::Done) Log::Warning("The game goes on without a part of {}", feature->GetFeatureId());
    }
}
