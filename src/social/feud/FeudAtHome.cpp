#include "core/time/ServerClock.h"
#include "frontend/carousel/LimitedTimeEventList.h"
#include "frontend/home/HomeSteps.h"
#include "social/feud/FactionFeudManager.h"
#include "ui/framework/notices/UIScreenNoticeNode.h"

namespace {

// They come by themselves, so whoever has had no part in the feud is spared them.
void PresentUnseenPrizes() {
    const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
    if (feuds && feuds->HasUnseenResult() && feuds->GetLastResult().playerScore > 0)
        UIScreenNoticeNode::CreateUIScreenNotice("frontEnd_factionFeud_warAnims",
                                                 ScreenInfo().Add("show", FactionFeudManager::Show::FeudEnd));
}
AT_HOME(News, 10, PresentUnseenPrizes);

// A feud that is being prepared has a row of its own, and counts down to its start. Some servers tell of one earlier.
void AddFeudCard(LimitedTimeEventList& list) {
    const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
    if (!feuds || !feuds->HasFeud()) return;
    const FactionFeudData* feud = feuds->GetFeud().get();
    if (QZUtils::ServerTimeUtc() < feud->priorTime) return;
    list.Add(feud->GetEventCarouselID(),
             {.link = "dat.action.factionwar", .end = feud->IsBeforeStart() ? feud->startTime : feud->endTime});
}
CAROUSEL(60, AddFeudCard);

}  // namespace
