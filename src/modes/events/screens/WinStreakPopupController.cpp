/*
 * Fills a popup with one tile for each tier it finds in the running win streak event, a picture
 * for the player's present level and a countdown to the end. PushRoutine connects Show to the
 * manager's streak signal and then calls it once, so the first fill and later redraws take the
 * same path. Show reads everything afresh from WinStreakManager and keeps no state besides the
 * widgets.
 */
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "modes/events/WinStreakManager.h"
#include "modes/events/tiles/WinStreakTiles.h"
#include "resources/loading/ShowPicture.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/parts/Countdown.h"

namespace {

/// Lists the tiers of the running win streak event, with what each puts on the board, and marks the player's own.
class WinStreakPopupController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, CharPotraitImage, TimeLeftTextArea, tiles);
    }

    Routine PushRoutine(ScreenInfo info) override {
        WinStreakManager::Instance()->OnCurrentStreakChange.Connect(this, &WinStreakPopupController::Show);
        Show();
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    // Once the event is over, its tiers stay until the next one is known.
    void Show() {
        const Ref<WinStreakManager> streaks = WinStreakManager::Instance();
        const WinStreakEventsData* event = streaks->GetRunningEvent();
        if (!event) return;
        const int current = streaks->GetRunningWinStreakLevel();
        // Show runs again whenever the streak changes, so the old tiles must go first or the list
        // would grow with each call.
        tiles->DestroyChildren();
        // Tiers are numbered from 1 and added from the highest down: three tiers give tiles 3, 2,
        // 1.
        for (int level = static_cast<int>(std::ssize(event->StreakLevelIDs)); level > 0; --level) {
            const WinStreakLevelsData* tier = event->GetTier(level);
            if (!tier) continue;
            Instantiate(UITemplates::RequireTemplateComponent<WinStreakPopupTile>("frontEnd_win_streak_tile"), tiles)
                ->Populate(*tier, event->GetNumWinsToObtainStreakLevel(level), level == current);
        }
        const WinStreakLevelsData* tier = event->GetTier(current);
        // A level for which GetTier gives null still gets a picture, the plain flame.
        ShowPicture(tier ? tier->TierIcon : "UI/WinStreak/flame", CharPotraitImage);
        TimeLeftTextArea->Start(streaks->GetCurrentEndTime());
    }

    Ref<Image> CharPotraitImage;
    Ref<Countdown> TimeLeftTextArea;
    Ref<SceneObject> tiles;
};

ScreenInfo MakeWinStreakSample() {
    MakeSampleStreak();
    return {};
}

}  // namespace

SCREEN("frontEnd_WinStreaks", WinStreakPopupController, MakeWinStreakSample);
