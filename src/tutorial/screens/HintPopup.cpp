#include "core/text/QelLocalization.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// Shows the words "text" of whoever opens it.
class HintPopup : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, hintText);
        ACTIONS(f, OnCloseClick);
    }

    Routine PushRoutine(ScreenInfo info) override {
        hintText->SetText(QelLocalization::Get(info.TryGet<std::string>("text")));
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    void OnCloseClick() { CloseScreen(); }

    Ref<Label> hintText;
};

ScreenInfo MakeHintSample() {
    return ScreenInfo().Add("text", std::string("!!TIP_STARS_DESC"));
}

}  // namespace

SCREEN("battle_hint_popup", HintPopup, MakeHintSample);
