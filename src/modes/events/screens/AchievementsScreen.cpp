#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "modes/events/AchievementProgress.h"
#include "modes/events/tables/GameAchievementData.h"
#include "profile/SamplePlayer.h"
#include "profile/account/GRPlayerData.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// One achievement, and how far the player is.
class AchievementTile : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, icon, title, description, bar, progress, check);
    }

    void Show(const GameAchievementData* row) {
        const int done = GetAchievementProgress(*row);
        const bool isReached = done >= row->ConditionCount;
        icon->SetSprite(Sprite::Load(row->Icon));
        title->SetText(QelLocalization::Get(row->Title));
        description->SetText(FillText(row->Description, {row->ConditionCount}));
        bar->SetFillAmount(static_cast<float>(done) / static_cast<float>(row->ConditionCount));
        progress->SetText(FillText("{0} / {1}", {done, row->ConditionCount}));
        bar->GetObject().SetActive(!isReached);
        check->SetActive(isReached);
    }

private:
    Ref<Image> icon;
    Ref<Label> title;
    Ref<Label> description;
    Ref<Image> bar;
    Ref<Label> progress;
    Ref<SceneObject> check;
};

/// Lists the achievements of the games service.
class AchievementsScreen : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, list);
    }

    Routine PushRoutine(ScreenInfo info) override {
        ClearDailyAchievements();
        list->Show<AchievementTile>(GameAchievementDataDataManager::Instance().GetDatabase(), &AchievementTile::Show);
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    Ref<TileList> list;
};

ScreenInfo MakeAchievementsSample() {
    MakeSamplePlayer();
    GRPlayerData::Current().Trackers.SetExperience("HundredPins", 64);
    GRPlayerData::Current().Trackers.SetExperience("BigSpender", 387'500);
    GRPlayerData::Current().Trackers.SetExperience("GoodCompany");
    return {};
}

void FillAchievementSample(AchievementTile& tile) {
    MakeAchievementsSample();
    tile.Show(GameAchievementDataDataManager::Instance().GetData("BigSpender"));
}

}  // namespace

SCREEN("frontEnd_achievements", AchievementsScreen, MakeAchievementsSample);
SCREEN("frontEnd_achievement_tile", AchievementTile, FillAchievementSample);
