#include "social/feud/tiles/FactionFeudLiveFeedTileScript.h"

#include "core/text/FillText.h"
#include "engine/canvas/Image.h"
#include "engine/routines/Waits.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "resources/loading/ShowPicture.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(FactionFeudLiveFeedTileScript);

namespace {

constexpr double secondsOfMeeting = 2;
constexpr double secondsOfVerdict = 4;

}  // namespace

void FactionFeudLiveFeedTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, ticker, val_AllyName, val_OppName, verdict, AllyPortraitImg, OppPortraitImg, ShowTween, TickerShowTween);
}

void FactionFeudLiveFeedTileScript::OnEnable() {
    ticker->SetActive(!LiveFeedDataList.empty());
    if (!LiveFeedDataList.empty()) running = StartRoutine(LiveFeedCo());
}

void FactionFeudLiveFeedTileScript::AddToLiveFeed(LiveFeedData result) {
    LiveFeedDataList.push_back(std::move(result));
    if (!running.IsActive()) OnEnable();
}

Routine FactionFeudLiveFeedTileScript::LiveFeedCo() {
    for (size_t i = 0;; i = (i + 1) % LiveFeedDataList.size()) {
        Show(LiveFeedDataList[i]);
        co_await Seconds(secondsOfMeeting);
        const bool isWon = LiveFeedDataList[i].isAllyWinner;
        (isWon ? OppPortraitImg : AllyPortraitImg)->SetEffect(PictureEffect::Grey);
        verdict->SetTemplateText(isWon ? "!!ENDMATCH_VICTORY" : "!!ENDMATCH_DEFEATED");
        TickerShowTween->Play();
        co_await Seconds(secondsOfVerdict);
        if (LiveFeedDataList[i].warScorePlus <= 0) continue;
        verdict->SetText(FillText("+ {0}", {LiveFeedDataList[i].warScorePlus}));
        TickerShowTween->Play();
        co_await Seconds(secondsOfVerdict);
    }
}

void FactionFeudLiveFeedTileScript::Show(const LiveFeedData& result) {
    val_AllyName->SetText(result.allyName);
    val_OppName->SetText(result.oppName);
    ShowPicture(result.allyPortraitPath, AllyPortraitImg);
    ShowPicture(result.oppPortraitPath, OppPortraitImg);
    AllyPortraitImg->SetEffect(PictureEffect::None);
    OppPortraitImg->SetEffect(PictureEffect::None);
    verdict->SetText("VS");
    ShowTween->Play();
}
