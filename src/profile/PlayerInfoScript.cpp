/*
 * Carries the player through the start-up and then looks after recruits and notices. Creation
 * settles a name and the first frame asks for the platform's ids; DoLogin passes both to the
 * session. Recruiting and notices work on the save tree, which has its stored content only after a
 * load.
 */
#include "profile/PlayerInfoScript.h"

#include <set>

#include "app/session/SessionManager.h"
#include "battle/IBattle.h"
#include "engine/routines/Waits.h"
#include "engine/scene/ComponentClass.h"
#include "loot/rules/ShardUnlocks.h"
#include "net/api/YKMultiplayer.h"
#include "profile/PlayerLoader.h"
#include "profile/inventory/ActivationOffers.h"
#include "services/platform/IPlatformIdentity.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/PosterData.h"
#include "ui/framework/scenes/SceneFlowManager.h"

COMPONENT(PlayerInfoScript);

namespace {

constexpr double platformWaitSeconds = 2;

}  // namespace

// The queue decides when a save leaves and calls back here to write and send it. The bare `this`
// lasts as long as the queue, since the queue is a member.
PlayerInfoScript::PlayerInfoScript()
    : saves([this](bool isAwaited, Completion stored) { DoSaveGR(isAwaited, std::move(stored)); }) {}

void PlayerInfoScript::OnCreate() {
    Singleton::OnCreate();
    // A reference, so the name lands in the save tree, where DoLogin reads it.
    std::string& deviceName = SaveData.PlayerData.PlayerName;
    deviceName = LoginIdentity::LoadPlayerName();
    // A player whose name has gone is asked before the log-in.
    if (deviceName.empty() && !PlayerLoader::HasLoadedHere()) deviceName = LoginIdentity::GenerateNewPlayerName();
}

void PlayerInfoScript::OnFirstFrame() {
    Identity.StartAdIDRequest();
    StartRoutine(Identity.PlatformIDWait_Process(platformWaitSeconds));
}

// The notices that were kept from the last start get their turn in the first front end.
void PlayerInfoScript::OnSceneLoaded() {
    const auto queue = GameNoticeManager::Instance();
    // The exchange stands last on purpose: a scene that loads too early returns before it, and the
    // single restore is not used up.
    if (!IsInitialized || !queue || !SceneFlowManager::InFrontEnd() || std::exchange(areNoticesRestored, true)) return;
    // Walks over a copy, because AddNotice and RemoveNotice change the stored list and would break
    // the loop if the queue called them.
    for (const auto& notice : std::vector(SaveData.PlayerData.Notices)) queue->AddNoticeNodeToQueue(notice);
}

void PlayerInfoScript::DoLogin() {
    if (std::exchange(Identity.LoginAttempted, true)) return;
    const IPlatformIdentity& platform = Neighbour<IPlatformIdentity>();
    SessionManager::Instance()->Login(SaveData.PlayerData.PlayerName, platform.GetSocialIdToken(),
                                      platform.GetPlatformID(), Identity.AdID);
}

bool PlayerInfoScript::IsReady() {
    return SessionManager::IsReady();
}

RoutineHandle PlayerInfoScript::UnlockCharacters() {
    if (!unlockingPosters.IsActive()) unlockingPosters = StartRoutine(UnlockPosters());
    return unlockingPosters;
}

// The posters are listed anew for each recruit, because replies go on changing them meanwhile.
Routine PlayerInfoScript::UnlockPosters() {
    // Gives each poster one try per run. One that was merely offered, or whose recruit was
    // refused, may still be listed as recruitable, and without this set the loop would pick it
    // again without end. With A, who is only offered, and B, who recruits by itself, the first
    // pass offers A, the second recruits B and the third finds nothing left and ends.
    std::set<const PosterData*> tried;
    co_await NextFrame();
    while (true) {
        co_await Until([] { return !YKMultiplayer::Instance()->IsBlocked(); });
        std::vector<const PosterData*> posters = SaveData.ResourcesData.GetRecruitablePosters();
        std::erase_if(posters, [&](const PosterData* poster) { return tried.contains(poster); });
        if (posters.empty()) co_return;

        // The reference is to the poster's table entry, not to the list, which is gone after each
        // pass.
        const PosterData& poster = **tried.insert(posters.front()).first;
        // Nobody pays a fee without having been asked.
        if (!ShardUnlocks::RecruitsByItself(poster)) {
            ActivationOffers::CheckForVornActivateFromPoster(poster.WrestlerID);
            continue;
        }
        co_await Answer([&poster](Completion answered) { GRResourceData::RecruitWrestler(poster.ID, 0, answered); });
    }
}

float PlayerInfoScript::GetScoreMultiplier() {
    return Neighbour<IBattle>().GetScoreMultiplier();
}

float PlayerInfoScript::GetPowerBoostAmount() {
    return Neighbour<IBattle>().GetPowerBoostAmount();
}

void PlayerInfoScript::AddNotice(BasicNoticeNode::Pointer node) {
    if (!node->GetNoticeData().shouldNoticePersist) return;
    // A notice with the same ID is replaced and moves to the end, so the list holds no duplicates.
    // The ID is read before the node is moved away.
    SaveData.PlayerData.RemoveNotice(node->GetNoticeData().ID);
    SaveData.PlayerData.Notices.push_back(std::move(node));
    SaveGR();
}

void PlayerInfoScript::RemoveNotice(const BasicNoticeNode& node) {
    if (SaveData.PlayerData.RemoveNotice(node.GetNoticeData().ID)) SaveGR();
}
