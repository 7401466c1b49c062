#include "engine/scene/LiveComponents.h"
#include "engine/templates/Fields.h"
#include "frontend/startup/ConnectScreenController.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

/// Plays the last flourish of the title, and tells the connect screen when the player has had time to see it.
class CompanyLogoTweenController : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, ShowQelTween);
    }

    void OnFirstFrame() override {
        ShowQelTween->PlayWithCallback({this, &CompanyLogoTweenController::OnTweenComplete});
    }

private:
    void OnTweenComplete() {
        if (const auto screen = FindFirst<ConnectScreenController>()) screen->IsLogoTweenCompleted = true;
    }

    Ref<UITweenController> ShowQelTween;
};
COMPONENT(CompanyLogoTweenController);

}  // namespace
