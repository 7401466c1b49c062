#include "battle/board/tables/LevelData.h"
#include "battle/rules/tables/TriggerScriptData.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/base/Clock.h"
#include "engine/canvas/Image.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "inventory/tables/ConsumableData.h"
#include "profile/tables/CurrencyData.h"
#include "resources/loading/ShowPicture.h"
#include "tutorial/TipEvents.h"
#include "tutorial/tables/PopupTipsData.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// Shows the popup tip "TIP_ID", or explains the booster with the trigger script "BOOST_TRIGGER_ID", which the player
/// has not unlocked yet.
class UIGeneralPopupTipScreen : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, bodyText, bodyImg);
    }

    Routine PushRoutine(ScreenInfo info) override {
        startTime = World::GetClock().GetRealTime();
        tipId = info.TryGet<std::string>("TIP_ID");
        if (tipId.empty()) {
            tipId = info.TryGet<std::string>("BOOST_TRIGGER_ID");
            ShowLockedBooster();
        } else {
            ShowTip();
        }
        co_await PopupContentScreen::PushRoutine(info);
    }

    // A player who was tapping away when the tip came up should not lose it unread.
    void PostPush() override {
        PopupContentScreen::PostPush();
        Analytics::TrackTipsPopup(tipId);
        popupFrame->disableBackgroundClose = true;
        CallLater(1, [this] { popupFrame->disableBackgroundClose = false; });
    }

    void CloseScreen() override {
        if (!IsClosing()) {
            const double seconds = World::GetClock().GetRealTime() - startTime;
            Analytics::TrackTipsPopup(tipId, static_cast<int>(seconds * 1000));
        }
        PopupContentScreen::CloseScreen();
    }

private:
    void ShowTip() {
        const PopupTipsData* tip = PopupTipsDataManager::Instance().GetData(tipId, AllowNull);
        if (!tip) return;
        SetTitle(tip->Title);
        bodyText->SetText(QelLocalization::Get(tip->Description));
        ShowPicture(tip->TipImage);
    }

    void ShowLockedBooster() {
        const TriggerScriptData* script = ConsumableTriggerScriptDataManager::Instance().GetData(tipId, AllowNull);
        const ConsumableData* booster =
            script ? ConsumableDataManager::Instance().GetData(script->ConsumableID(), AllowNull) : nullptr;
        if (!booster) return;
        std::string text = QelLocalization::Get(script->Description);
        if (!script->Instructions.empty()) text += "\n" + QelLocalization::Get(script->Instructions);
        const int unlocking = LevelDataManager::Instance().GetLevelToUnlock(booster->ID);
        if (unlocking != std::numeric_limits<int>::max())
            text =
                FillText("!!NAMED_VALUE", {QelLocalization::Get("!!BOOST_UNLOCK_LEVEL"), unlocking + 1}) + "\n" + text;
        bodyText->SetText(text);
        SetTitle(booster->ConsumableCurrency->CurrencyName());
        ShowPicture(booster->ConsumableCurrency->IconTexture);
    }

    void ShowPicture(const std::string& path) {
        bodyImg->GetObject().SetActive(!path.empty());
        if (!path.empty()) ::ShowPicture(path, bodyImg);
    }

    Ref<Label> bodyText;
    Ref<Image> bodyImg;

    /// Of the tip, or of the booster's trigger script.
    std::string tipId;
    double startTime = 0;
};

ScreenInfo MakePopupTipSample() {
    return ScreenInfo().Add("BOOST_TRIGGER_ID", std::string("ConsumableTrigger_InMatch_RowDestroy"));
}

}  // namespace

SCREEN("general_popuptip", UIGeneralPopupTipScreen, MakePopupTipSample);
