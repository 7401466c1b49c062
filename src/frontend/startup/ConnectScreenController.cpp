/*
 * Takes the player from the first frame of the connect scene to the next scene. The first frame
 * begins the session and starts a routine that polls it, first for its tables, then until session,
 * character bundles and logo are all done. A failure does not end that routine: it goes on waiting
 * while the alert lets the player retry the session. The hand-over then checks in a fixed order
 * for a ban, a fight or board to try out, the age question and the first battle, and otherwise
 * loads the front end.
 */
#include "frontend/startup/ConnectScreenController.h"

#include "app/session/SessionEvents.h"
#include "app/session/SessionManager.h"
#include "battle/fight/controller/QuestShortcut.h"
#include "battle/level/PracticeBoard.h"
#include "core/gates/FeatureSwitches.h"
#include "core/loading/LoadingManager.h"
#include "core/params/MiscParams.h"
#include "core/text/QelLocalization.h"
#include "devtools/editor/PZLevelEditor.h"
#include "downloads/GRAssetBundleDownloader.h"
#include "engine/canvas/Image.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "frontend/links/DeepLinkManager.h"
#include "frontend/loading/SlideShowController.h"
#include "net/api/YKWaitIndicator.h"
#include "net/protocol/ProfileRecords.h"
#include "net/protocol/RosterRecords.h"
#include "net/transport/QZServerOp.h"
#include "profile/FirstTimeBootstrap.h"
#include "profile/PlayerInfoScript.h"
#include "profile/account/UserSuspensionManager.h"
#include "resources/audio/QelSoundPlayer.h"
#include "resources/bundles/ODLMiscData.h"
#include "resources/loading/IAlertService.h"
#include "resources/loading/ShowPicture.h"
#include "services/analytics/GRAnalyticsManager.h"
#include "services/analytics/TechnicalEvents.h"
#include "services/platform/IAgeGate.h"
#include "services/segmentation/GameSegmentationManager.h"
#include "tutorial/PopupTipsController.h"
#include "tutorial/tables/TipsData.h"
#include "ui/framework/scenes/SceneFlowManager.h"
#include "ui/framework/screens/ITutorial.h"

COMPONENT(ConnectScreenController);

namespace {

void OfferRetry(SessionManager::Failure failure, Completion retry) {
    const bool isDownload = failure == SessionManager::Failure::Download;
    std::string title = QelLocalization::Get(isDownload ? "!!ERROR_LOADING_ASSETS_TITLE" : "!!WARNING_CONNECTIONERROR");
    std::string body =
        QelLocalization::Get(isDownload ? "!!ERROR_LOADING_ASSETS_BODY" : "!!WARNING_CONNECTIONERROR_DESC");
    // Tracking comes before the alert, because the alert takes both texts by move and would leave
    // nothing to report.
    Analytics::TrackErrorNotification("no_connection", "", title, body);
    Neighbour<IAlertService>().ShowAlert(std::move(title), std::move(body), QelLocalization::Get("!!BUTTON_RETRY"),
                                         std::move(retry));
}

void ApplySavedVolumes() {
    // The saved effect volume is linear and has to be converted, while the music setting is passed
    // on as it is.
    QelMusicController::SetSfxVolume(QelMusicController::LinearToDecibel(QelSoundPlayer::GetVolumeInSetting()));
    QelMusicController::SetMusicVolume(QelMusicController::GetVolumeInSetting());
}

/// While it is held, a long wait does not dim the title.
Hold ClearWaitIndicatorBackground() {
    const Ref<YKWaitIndicator> indicator = YKWaitIndicator::Instance();
    // The exchange saves the old colour and clears it in one step, at the moment the hold is made.
    // The indicator is tested again on release, since it may be gone by then.
    return Hold([indicator, savedColor = std::exchange(indicator->defaultBGColor, Color::Clear())] {
        if (indicator) indicator->defaultBGColor = savedColor;
    });
}

/// The first battle does not depend on the answer, so a refusal keeps nobody out of the game.
Routine SendOnce(std::shared_ptr<QZServerOp> request) {
    request->tellsRefusal = false;
    co_await request->Send();
    if (!request->succeeded) Log::Warning("The first battle begins without {}", request->path);
}

// Until a limit has arrived, the segmentation manager holds a marker value in its place.
bool IsAgeLimitKnown() {
    return GameSegmentationManager::Instance().AgeGate != GameSegmentationManager::uninitializedAgeGate;
}

}  // namespace

void ConnectScreenController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, LoadingText, spinningIcon);
}

void ConnectScreenController::OnCreate() {
    origLoadingText = QelLocalization::Get("!!LOADING");
    ApplySavedVolumes();
    // With a downloader the label and the icon are removed, after which `OnFrame` has no label to
    // fill. The steps above are needed in both cases and so stand before this return.
    if (!GRAssetBundleDownloader::Instance()) return;
    Destroy(LoadingText->GetObject());
    Destroy(spinningIcon);
}

void ConnectScreenController::OnFirstFrame() {
    clearWaitIndicator = ClearWaitIndicatorBackground();
    const Ref<SessionManager> session = SessionManager::Instance();
    // The handler is connected before `Begin`, so that a failure during that call is heard.
    session->OnUserLoginFail.Connect(this, &ConnectScreenController::OnConnectionError);
    // A login that failed before the handler was connected sends no further event, so it has to be
    // asked for.
    if (session->UserLoginFailed()) OnConnectionError();
    session->Begin();
    StartRoutine(Run());
}

void ConnectScreenController::OnFrame() {
    if (LoadingText) LoadingText->SetText(GetLoadingText());
}

// Shows nothing while the user id is awaited, and the plain text outside the loading of tables.
// During it the first two characters of the table's name are added: "Loading" and "db_Items.json"
// give "Loading db .".
std::string ConnectScreenController::GetLoadingText() const {
    const SessionManager::States state = SessionManager::Instance()->state;
    if (state == SessionManager::States::WAITING_FOR_USERID) return "";
    const std::string& table = LoadingManager::Instance()->GetCurrentLoadingJson();
    if (state != SessionManager::States::LOAD_DATA || table.empty()) return origLoadingText;
    return fmt::format("{} {:.2} .", origLoadingText, table);
}

void ConnectScreenController::OnConnectionError() {
    const Ref<SessionManager> session = SessionManager::Instance();
    // The failure is read now, to choose the texts. The retry ignores the outcome of the alert, so
    // however it ends, the session tries again.
    OfferRetry(session->GetFailure(), Completion(this, [session](Outcome) { session->Retry(); }));
}

// These waits are not `Until`: the session and the downloader say themselves what keeps them.
Routine ConnectScreenController::Run() {
    while (!SessionManager::Instance()->loadingDataFinished) co_await NextFrame();
    // The list of pictures is itself a table, so this has to wait until the data is loaded.
    StartODLPreload();
    const Ref<GRAssetBundleDownloader> downloader = GRAssetBundleDownloader::Instance();
    // The bundles are requested before the loop below asks whether the downloader is busy; the
    // other way round it could pass before any work had begun. Without a downloader only the
    // session is waited for.
    if (downloader) downloader->LoadCharacterAssetBundles();

    while (!SessionManager::IsReady() || (downloader && downloader->IsBusyDownloadingCharacterAssetBundles()))
        co_await NextFrame();
    // The logo may have finished long ago, in which case the flag is already set and this goes
    // straight on.
    co_await Until([this] { return IsLogoTweenCompleted; });
    co_await HandOver();
}

// Each picture gets an image of its own, because a newer request for an image stops the older one.
void ConnectScreenController::StartODLPreload() {
    for (const ODLMiscData* picture : ODLMiscDataManager::Instance().GetDatabase()) {
        if (!picture->Preload) continue;
        const Ref<SceneObject> holder = SceneObject::Create("Preload " + picture->ID, GetObject());
        // The holder is switched off before it gets its image, since the picture is only to be
        // loaded here and not to be seen.
        holder->SetActive(false);
        ShowPicture(picture->TexturePath, holder->AddComponent<Image>());
    }
}

// Ends in one of three ways: at once if the gate is off or the player's status is set, after the
// player's answer if an age limit is known, or with the default age if none came in time.
Routine ConnectScreenController::CheckAgeGate() {
    if (!FeatureSwitches::AgeGate_Active() || Neighbour<IAgeGate>().PlayerAgeStatusSetYet()) co_return;
    // The deadline is a point in real time. Begun at 100 with a timeout of 5, the wait ends when
    // the limit arrives or the clock has passed 105.
    const double deadline = World::GetClock().GetRealTime() + MiscParams::AgeGateTimeout();
    co_await Until([deadline] { return IsAgeLimitKnown() || World::GetClock().GetRealTime() > deadline; });

    if (IsAgeLimitKnown()) {
        // The timeout covers only the arrival of the limit. Once the question is shown, the player
        // has as long as he likes.
        Neighbour<IAgeGate>().ShowAgeGatePopup(false);
        while (!Neighbour<IAgeGate>().PlayerAgeStatusSetYet()) co_await NextFrame();
        co_return;
    }
    Log::Warning("No age limit has come, so the default age decides");
    Neighbour<IAgeGate>().MarkPlayerByAge(MiscParams::AgeGateTimeoutDefaultAge());
    // No popup appears on this path, so a tutorial that stands at the age step is moved on from
    // here. In any other state it must not be advanced.
    if (Neighbour<ITutorial>().IsStateActive("Fight1_v2_AgeGate")) Neighbour<ITutorial>().AdvanceTutorialState();
}

// Leads to exactly one next scene, or to none for a banned player. The early returns matter,
// because a second scene must not be requested after the first.
Routine ConnectScreenController::HandOver() {
    clearWaitIndicator.Release();
    if (const auto downloader = GRAssetBundleDownloader::Instance()) downloader->HideProgress();
    // If this returns false, the routine ends without loading a scene and the player stays where
    // he is.
    if (!UserSuspensionManager::BlockOnlyIfPermaBanned()) co_return;
    // Both steps stand before the branches, so that a fight or board being tried out gets the
    // characters and the cached level as well.
    co_await FirstTimeBootstrap::AddDefaultCharacters();
    GRPlayerData::Current().CacheLastLevel();

    // Whoever tries out one fight or board is not kept by a question.
    if (QuestShortcut::StartIfChosen() || PZLevelEditor::StartIfChosen()) co_return;
    if (PracticeBoard::IsChosen()) {
        SceneFlowManager::Instance()->LoadBattleScene(false, false);
        co_return;
    }
    co_await CheckAgeGate();
    // A link comes first. The battle then follows at the next start.
    const bool startsWithBattle = (FeatureSwitches::UseQelCoreTutorial() || FeatureSwitches::UseTutorialTips()) &&
                                  DeepLinkManager::CachedTargetURI().empty();
    // The tag is marked in `LaunchFirstBattle` and not on the way of a link, so a player led off
    // by a link is still new at his next start.
    if (startsWithBattle && !PopupTipsController::IsViewed(PopupTipsController::FIRST_TIME_TAG)) {
        co_await LaunchFirstBattle();
    } else {
        SceneFlowManager::Instance()->LoadFrontEndScene();
    }
}

Routine ConnectScreenController::LaunchFirstBattle() {
    Analytics::TrackLevelLoad("launch_tutorial_v3_start");
    GRAnalyticsManager::Instance()->StoreFirstPlayTime();
    const OpOf<ResetUserFromTutorialRequest> reset = MakeOp(ResetUserFromTutorialRequest());
    co_await SendOnce(reset);
    Analytics::TrackLevelLoad("launch_tutorial_v3_end");

    Analytics::TrackLevelLoad("refresh_characters_start");
    // The roster is requested only after the reset has been answered, so that it does not show the
    // state from before. If either request fails, the battle starts all the same.
    const OpOf<GetWrestlersRequest> roster = MakeOp(GetWrestlersRequest());
    co_await SendOnce(roster);
    Analytics::TrackLevelLoad("refresh_characters_end");

    // The battle takes the title away, so the tips have to cover it first.
    SlideShowController::Start(TipsType::Common);
    co_await RealSeconds(SlideShowController::coverSeconds);
    Analytics::TrackLevelLoad("load_battlescene_start");
    // The level has to be set before the battle scene is requested.
    GameStateData::Current().SetCurrentLevelData(GRPlayerData::Current().currentLevel);
    SceneFlowManager::Instance()->LoadBattleScene(true, false);
    // `HandOver` reads this mark. It is set only here at the end, so a player who quits during the
    // requests above is sent to the first battle again.
    PopupTipsController::ViewPopupTip(PopupTipsController::FIRST_TIME_TAG);
    // With the tips alone there is no tutorial scene to load.
    if (FeatureSwitches::UseQelCoreTutorial()) Neighbour<ITutorial>().LoadScene();
}
