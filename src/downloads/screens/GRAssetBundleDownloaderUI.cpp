/*
 * Turns the current phase of the start-up and its step counts into the fill of one bar and its
 * percent text. `OnFrame` takes the phase from the current scene, or from the session in the
 * `Connect` scene. `CountSteps` then fetches the steps, and `GetProgress` maps them to the phase's
 * share of the bar.
 */
#include "downloads/screens/GRAssetBundleDownloaderUI.h"

#include <numeric>

#include "app/session/SessionManager.h"
#include "core/loading/LoadingManager.h"
#include "core/text/FillText.h"
#include "downloads/GRAssetBundleDownloader.h"
#include "engine/canvas/Image.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "ui/framework/scenes/SceneFlowManager.h"

COMPONENT(GRAssetBundleDownloaderUI);

namespace {

using Steps = GRAssetBundleDownloaderUI::Steps;

/// The percent of the bar that each `ABLoadingPhase` takes.
constexpr int segmentPercent[] = {0, 10, 10, 60, 10, 10, 0};
// An empty bar needs at least a quarter of a second to fill, however fast the phases pass.
constexpr float fullBarsPerSecond = 4;

ABLoadingPhase GetPhaseOfSession() {
    const Ref<SessionManager> session = SessionManager::Instance();
    if (!session || !session->IsVersionCheckStarted()) return ABLoadingPhase::InitialAB;
    // From here on the later stages are asked first, so the furthest one reached wins.
    if (SessionManager::IsReady()) return ABLoadingPhase::CharacterODB;
    if (session->loadingDataFinished) return ABLoadingPhase::UserLoading;
    return session->IsDataLoadingStarted() ? ABLoadingPhase::DataLoading : ABLoadingPhase::VersionCheck;
}

Steps CountSteps(ABLoadingPhase phase) {
    const auto downloader = GRAssetBundleDownloader::Instance();
    const auto session = SessionManager::Instance();
    const auto tables = LoadingManager::Instance();
    using enum ABLoadingPhase;
    if (phase == InitialAB && downloader) return {downloader->currentLoadProgress, downloader->totalLoadProgress};
    // The session is not checked here, because `GetPhaseOfSession` gives this phase only when
    // there is one.
    if (phase == VersionCheck) return {session->GetInitProgress(), session->totalInitProgress};
    if (phase == DataLoading && tables) return {tables->GetLoadProgress(), tables->GetTotalLoadProgress()};
    if (phase == UserLoading) return {session->GetUserLoadProgress(), session->totalUserLoadProgress};
    if (phase == CharacterODB && downloader) return {downloader->charLoadProgress, downloader->totalCharLoadProgress};
    // Zero steps put the progress at the start of the phase's share.
    return {};
}

}  // namespace

void GRAssetBundleDownloaderUI::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, progressBarFill, percentLabel);
}

void GRAssetBundleDownloaderUI::OnFrame() {
    const ABLoadingPhase phase = GetCurrentLoadingPhase();
    const float reach = shownProgress + fullBarsPerSecond * World::GetClock().GetRealFrameTime();
    // The lower bound keeps the bar still when a phase yields less than is shown, such as `None`
    // with its progress of 0.
    shownProgress = std::clamp(GetProgress(phase, CountSteps(phase)), shownProgress, reach);
    progressBarFill->SetFillAmount(shownProgress);

    const int percent = static_cast<int>(std::lround(shownProgress * 100));
    // The label is written only when the whole percent changes; the initial -1 makes the first
    // frame write it.
    if (std::exchange(shownPercent, percent) != percent) percentLabel->SetText(FillText("!!PERCENT", {percent}));
}

void GRAssetBundleDownloaderUI::OnSceneLoaded() {
    const bool isInGame = SceneFlowManager::InFrontEnd() || SceneFlowManager::InBattleScene();
    if (isInGame) Destroy(GetObject());
}

ABLoadingPhase GRAssetBundleDownloaderUI::GetCurrentLoadingPhase() {
    switch (SceneFlowManager::GetCurrentScene()) {
        using enum SceneFlowManager::Scene;
    case AssetLoader:
    case StartUp: return ABLoadingPhase::InitialAB;
    case Connect: return GetPhaseOfSession();
    case Loading:
    case FrontEnd:
    case Battle: return ABLoadingPhase::SceneLoading;
    default: return ABLoadingPhase::None;
    }
}

float GRAssetBundleDownloaderUI::GetProgress(ABLoadingPhase phase, Steps steps) {
    const int* segment = segmentPercent + static_cast<int>(phase);
    const float fraction = steps.total > 0 ? std::min(static_cast<float>(steps.done) / steps.total, 1.f) : 0;
    // Adds the shares before this phase to the filled part of its own: `DataLoading` with 30 of 60
    // steps gives (20 + 60 * 0.5) / 100 = 0.5.
    return (static_cast<float>(std::accumulate(segmentPercent, segment, 0)) + *segment * fraction) / 100;
}
