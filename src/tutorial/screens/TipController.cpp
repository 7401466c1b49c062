#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "resources/loading/ShowPicture.h"
#include "tutorial/rules/TipType.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

struct FixedTip {
    const char* picture;
    const char* text;
};

FixedTip GetFixedTip(TipType type) {
    switch (type) {
    case TipType::Hardcurrency: return {"UI/PopUpTips/Tip_GoalsComplete", "!!TIP_DIAMONDS_DESC"};
    case TipType::Lives: return {"currency/health", "!!TIP_HEARTS_DESC"};
    case TipType::Rewardbag: return {"loot/trunk", "!!TIP_REWARD_BAG_DESC"};
    case TipType::Ability: return {"icons/move-punch", "!!TIP_ABILITY_DESC"};
    }
    return {};
}

/// Explains the thing "tipType" with a picture.
class TipController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, TipImage, tipText);
    }

    Routine PushRoutine(ScreenInfo info) override {
        const FixedTip tip = GetFixedTip(info.TryGet<TipType>("tipType"));
        ShowPicture(tip.picture, TipImage);
        tipText->SetText(QelLocalization::Get(tip.text));
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    Ref<Image> TipImage;
    Ref<Label> tipText;
};

ScreenInfo MakeCurrencyTipSample() {
    return ScreenInfo().Add("tipType", TipType::Hardcurrency);
}

}  // namespace

SCREEN("frontend_currency_tip", TipController, MakeCurrencyTipSample);
