#include "battle/level/controller/LevelReporter.h"

#include "engine/base/Log.h"
#include "engine/routines/Waits.h"
#include "engine/scene/ComponentClass.h"
#include "modes/events/IWinStreak.h"
#include "net/api/MessageHandlers.h"
#include "net/api/YKMultiplayer.h"
#include "profile/PlayerInfoScript.h"
#include "profile/account/KeptRequest.h"

GAME_FEATURE(LevelReporter);

namespace {

constexpr double secondsPerFailure = 2;
constexpr double longestPause = 30;

constexpr KeptRequest<EndLevelRequest> levelReport("LevelReport");

void OnLevelProgress(const LevelProgressMessage& message) {
    if (std::exchange(GRPlayerData::Current().currentLevel, message.currentLevel) != message.currentLevel)
        PlayerInfoScript::SaveGR();
}
MESSAGE_HANDLER(OnLevelProgress);

}  // namespace

Ref<LevelReporter> LevelReporter::Instance() {
    return GameFeatureManager::Find<LevelReporter>();
}

std::vector<GameFeature::LoadStep> LevelReporter::GetServerLoadSteps() {
    return {Callback<Completion>(this, &LevelReporter::Deliver), FetchLevel};
}

void LevelReporter::Keep(const EndLevelRequest& report) {
    levelReport.Keep(report);
    if (const Ref<LevelReporter> reporter = Instance()) reporter->unanswered = nullptr;
}

bool LevelReporter::HasReport() {
    return levelReport.Exists();
}

void LevelReporter::Forget() {
    levelReport.Forget();
}

void LevelReporter::FetchLevel(Completion done) {
    const auto op = MakeOp(GetLevelProgressRequest(), std::move(done));
    op->tellsRefusal = false;
    op->isOptional = true;  // The save has the level, too.
    op->Execute();
}

void LevelReporter::Deliver(Completion done) {
    if (!sending.IsActive()) {
        std::optional<EndLevelRequest> report = levelReport.Find();
        if (!report) return done.Done();
        retrying.Stop();
        sending = StartRoutine(Send(std::move(*report)));
    }
    StartRoutine(TellWhenSent(std::move(done)));
}

Routine LevelReporter::TellWhenSent(Completion done) {
    co_await EndOf(sending);
    failures == 0 ? done.Done() : done.Fail();
}

Routine LevelReporter::Send(EndLevelRequest report) {
    if (!unanswered) unanswered = MakeOp(report);
    const auto op = unanswered;
    co_await op->SendQuietly();
    if (!op->succeeded && op->errorCode == 0) {
        ++failures;
        retrying = StartRoutine(RetryLater());
        co_return;
    }

    failures = 0;
    unanswered = nullptr;
    Forget();
    if (op->succeeded) {
        Neighbour<IWinStreak>().LoadWinStreak(op->reply.streak);
        answered.Raise(op->reply);
    } else {
        Log::Warning("The server has refused the report of {} with the code {}", report.levelId, op->errorCode);
        // The level is taken back, which the player must hear of even if he has left its battle by now.
        if (report.win == 1 && op->errorCode != ErrorCode::TrialRefused) YKMultiplayer::ShowRefusal(op->errorCode);
        FetchLevel();
        refused.Raise(op->errorCode);
    }
}

Routine LevelReporter::RetryLater() {
    co_await RealSeconds(std::min(failures * secondsPerFailure, longestPause));
    retrying = {};
    Deliver();
}
