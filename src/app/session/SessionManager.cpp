/*
 * Answers how far the start-up has come and keeps the times of the play session once the player is
 * in. IsReady, IsLoggedIn and PlayerID go through the singleton and its session, so they answer
 * false or empty until both exist and the player is logged in. ReportReady stamps the start of a
 * play session and OnProgramPaused the moment of leaving. OnProgramResumed uses both to close a
 * play session that was left for too long, and then asks for fresh currency.
 */
#include "app/session/SessionManager.h"

#include "app/session/ContentArchives.h"
#include "app/session/SessionEvents.h"
#include "core/time/ServerClock.h"
#include "engine/templates/Fields.h"
#include "mail/notifications/IReminders.h"
#include "net/api/YKMultiplayer.h"
#include "net/protocol/AccountRecords.h"
#include "net/transport/JVSettings.h"
#include "net/transport/Session.h"
#include "profile/CurrencyManager.h"
#include "profile/PlayerLoader.h"
#include "profile/account/GRPlayerData.h"
#include "services/analytics/CommonEvents.h"
#include "services/analytics/TechnicalEvents.h"
#include "ui/framework/scenes/SceneFlowManager.h"

COMPONENT(SessionManager);

namespace {

/// After so long in the background, a return begins a new play session.
constexpr std::chrono::minutes playSessionTimeOut{5};

void TrackAppOpen() {
    Analytics::TrackAppOpen(std::to_string(GRPlayerData::Current().GetPlayerRank()));
}

}  // namespace

SessionManager::SessionManager()
    : archives(std::make_shared<ContentArchives>()), playerLoader(std::make_unique<PlayerLoader>()) {}

// The header only declares PlayerLoader and LoginRequest, and the unique_ptr members need the full
// types here to delete them.
SessionManager::~SessionManager() = default;

// These are for plays.
void SessionManager::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, state, downloadCount);
    ACTIONS(f, ReloadGame);
}

void SessionManager::ReloadGame() {
    SceneFlowManager::ReloadGame();
}

bool SessionManager::IsReady() {
    // IsLoggedIn comes first because it also rules out a null instance, which the second half
    // dereferences.
    return IsLoggedIn() && Instance()->state == States::READY;
}

bool SessionManager::IsLoggedIn() {
    const Ref<SessionManager> manager = Instance();
    return manager && manager->session && manager->session->PlayerIsLoggedIn();
}

std::string SessionManager::PlayerID() {
    return IsLoggedIn() ? Instance()->session->player.playerId : "";
}

std::string SessionManager::GetClientVersionString() {
    return JVSettings::clientVersion;
}

int SessionManager::GetInitProgress() const {
    // States beyond LOAD_DATA count as LOAD_DATA, so the result stops at totalInitProgress.
    // LOGGING_IN is 7 and LOAD_DATA is 16, so logging in gives 7 * 10 / 16 = 4.
    const int statesPassed = static_cast<int>(std::min(state, States::LOAD_DATA));
    return statesPassed * totalInitProgress / static_cast<int>(States::LOAD_DATA);
}

int SessionManager::GetUserLoadProgress() const {
    return playerLoader->GetStep() * totalUserLoadProgress / PlayerLoader::stepCount;
}

void SessionManager::ReportReady() {
    Analytics::ReportStartupTime("END");
    Analytics::SetCrashReportingCustomMetaData(GRPlayerData::Current().ID, blueprintVariantId, JVSettings::SERVER_URL);
    sessionStartTime = QZUtils::ServerTimeUtc();
    TrackAppOpen();
}

void SessionManager::ReportTimeFromReadyToPopulate() const {
    Analytics::ReportStartupTime(GetEnumName(state));
}

void SessionManager::OnProgramPaused() {
    if (!IsReady()) return;
    pauseTime = QZUtils::ServerTimeUtc();
    Neighbour<IReminders>().ScheduleLocalNotifications();
}

void SessionManager::OnProgramResumed() {
    // The time is taken out before the early returns, so a pause that is not counted here cannot
    // be measured by a later resume.
    const std::optional<DateTime> leftAt = std::exchange(pauseTime, std::nullopt);
    if (!IsReady()) return;
    Neighbour<IReminders>().CancelLocalNotifications();
    if (!useResumeAnalytics) return;

    const DateTime now = QZUtils::ServerTimeUtc();
    // Exactly five minutes still continue the play session. Leaving at 12:00 and returning at
    // 12:06 ends it as of 12:00 and starts the next at 12:06.
    if (leftAt && now - *leftAt > playSessionTimeOut) {
        Analytics::TrackSessionEnds(std::exchange(sessionStartTime, now), *leftAt, false);
    }
    TrackAppOpen();
    RequestCurrencyUpdate();
}

void SessionManager::RequestCurrencyUpdate() {
    // A request made while another is still running is dropped, not queued.
    if (currencyUpdate.IsActive() || !(SceneFlowManager::InFrontEnd() || SceneFlowManager::InBattleScene())) return;
    currencyUpdate = StartRoutine(RefreshCurrencyWhenFree());
}

Routine SessionManager::RefreshCurrencyWhenFree() {
    co_await Until([] { return !YKMultiplayer::Instance()->IsBlocked(); });
    CurrencyManager::RefreshCurrency();
}
