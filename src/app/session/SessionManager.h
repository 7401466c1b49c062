#pragma once

#include <memory>

#include "core/Singleton.h"
#include "core/time/DateTime.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Event.h"

class ContentArchives;
class GameFeature;
class PlayerLoader;
class QZServerOp;
class Session;
class ZipArchive;
struct DataError;
struct LoginRequest;

/// Brings the client from the connect scene to a loaded player: version check, content archives, log-in, tables and
/// the player's state, in the order of `States`. A step that fails waits for `Retry` and is then run again.
/// It stands in "singletons/session-services" and lives until the app reloads.
class SessionManager : public Singleton<SessionManager> {
public:
    enum class States {
        NONE,
        START_VERSION_CHECK,
        WAITING_FOR_VERSION_CHECK,
        LOAD_BLUEPRINTS_DICT_URL,
        LOAD_BLUEPRINTS_DICT,
        LOAD_BOOTSTRAP_DATA,
        WAITING_FOR_USERID,
        LOGGING_IN,
        LOAD_SERVER_SETTINGS,
        PATCHING,
        LOAD_LOCALIZATIONS_URL,
        LOAD_LOCALIZATIONS,
        LOAD_LEVELS_ZIP_URL,
        DOWNLOAD_LEVELS_ZIP,
        LOAD_VARIANT_DICT_URL,
        LOAD_VARIANT_DICT,
        LOAD_DATA,
        LOADING,
        GET_CURRENCY,
        READY,
    };
    /// Why the start-up is waiting for `Retry`.
    enum class Failure { None, Connection, Download };

    static constexpr int totalInitProgress = 10;
    static constexpr int totalUserLoadProgress = 3;

    /// Adverts and purchases clear this while they send the player out of the app, so that the return is no resume.
    static inline bool useResumeAnalytics = true;

    States state = States::NONE;
    /// Empty until the start-up has begun.
    Ref<Session> session;
    /// The ids of the data variants that were loaded, between commas.
    std::string blueprintVariantId = "Default";
    /// All tables are in.
    bool loadingDataFinished = false;
    /// Raised whenever a step of the start-up has failed, not only the log-in.
    Event<> OnUserLoginFail;

    SessionManager();
    ~SessionManager() override;
    void Describe(Fields& f) override;
    void OnProgramPaused() override;
    void OnProgramResumed() override;

    // These may be asked while there is no session manager.
    static bool IsReady();
    static bool IsLoggedIn();
    /// Empty before the log-in.
    static std::string PlayerID();
    static std::string GetClientVersionString();

    /// Called by the connect screen. Only the first call does anything.
    void Begin();
    /// Says who is playing. The start-up waits for this in `WAITING_FOR_USERID`.
    void Login(std::string deviceId, std::string aliasId, std::string platformId, std::string adId);
    Failure GetFailure() const { return failure; }
    bool UserLoginFailed() const { return failure != Failure::None; }
    /// Goes on with the step that failed.
    void Retry() { failure = Failure::None; }
    /// Sends a request without which the start-up cannot go on. A refusal is a failure that waits for `Retry`;
    /// the request is then built anew, because the server would give the old one the old answer.
    Routine Insist(std::function<std::shared_ptr<QZServerOp>()> build);

    bool IsVersionCheckStarted() const { return state >= States::START_VERSION_CHECK; }
    bool IsDataLoadingStarted() const { return state >= States::LOAD_DATA; }
    /// The steps that are done before the tables load, out of `totalInitProgress`.
    int GetInitProgress() const;
    /// The steps of loading the player that are done, out of `totalUserLoadProgress`.
    int GetUserLoadProgress() const;

    /// The tables and levels that were downloaded.
    std::shared_ptr<const ContentArchives> GetArchives() const { return archives; }
    /// The text of a downloaded file such as "Blueprints/db_Gems.json". None if there is no such file.
    std::optional<std::string> GetJsonStringFromZip(std::string_view filePath) const;
    /// The same, parsed. None also for a text that is no JSON.
    std::optional<JsonValue> GetJsonAssetFromZip(std::string_view filePath) const;

    /// In the front end and in a battle, asks for all amounts as soon as no other request is awaited.
    void RequestCurrencyUpdate();
    /// Called by each home screen when it has been filled for the first time.
    void ReportTimeFromReadyToPopulate() const;

private:
    using Archive = std::optional<ZipArchive>;

    void ReloadGame();
    void ReportReady();
    Routine RefreshCurrencyWhenFree();

    // SessionManager.StartUp.cpp
    void Enter(States next);
    Routine Run();
    Routine WaitForRetry(Failure reason, std::string details);
    Routine CheckVersion();
    Routine LoadBootstrapData();
    Routine FindUserId();
    Routine LogIn();
    Routine LoadServerSettings();
    Routine LoadData();
    Routine LoadPlayer();
    Routine LoadFeature(Ref<GameFeature> feature);
    void OnFeatureGatesLoaded();
    void OnDataFailed(const DataError& error);

    // SessionManager.Archives.cpp
    Routine LoadBlueprints();
    Routine LoadLocalizations();
    Routine LoadLevels();
    Routine LoadVariants();
    Routine FetchRequired(States urlState, std::string assetName, Archive* archive);
    Routine Fetch(States urlState, std::string assetName, Archive* archive);
    Routine Download(std::string assetName, std::string url, Archive* archive);

    std::shared_ptr<ContentArchives> archives;
    /// The number of archives that this session did not find in the cache.
    int downloadCount = 0;
    std::unique_ptr<LoginRequest> login;
    std::unique_ptr<PlayerLoader> playerLoader;
    Failure failure = Failure::None;
    RoutineHandle running;
    RoutineHandle currencyUpdate;
    DateTime sessionStartTime;
    std::optional<DateTime> pauseTime;
};
ENUM_NAMES(SessionManager::States, NONE, START_VERSION_CHECK, WAITING_FOR_VERSION_CHECK, LOAD_BLUEPRINTS_DICT_URL,
           LOAD_BLUEPRINTS_DICT, LOAD_BOOTSTRAP_DATA, WAITING_FOR_USERID, LOGGING_IN, LOAD_SERVER_SETTINGS, PATCHING,
           LOAD_LOCALIZATIONS_URL, LOAD_LOCALIZATIONS, LOAD_LEVELS_ZIP_URL, DOWNLOAD_LEVELS_ZIP, LOAD_VARIANT_DICT_URL,
           LOAD_VARIANT_DICT, LOAD_DATA, LOADING, GET_CURRENCY, READY);
