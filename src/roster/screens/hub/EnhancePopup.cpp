#include "roster/screens/hub/EnhancePopup.h"

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/templates/Fields.h"
#include "engine/templates/TemplateRef.h"
#include "engine/text/Label.h"
#include "roster/tiles/EnhanceRewardItemScript.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

std::string DescribeLimit(const WrestlerItem& wrestler) {
    const std::string next =
        QelLocalization::Get(wrestler.CanPromote() ? "!!ROSTER_ENHANCE_INFO_EVO" : "!!ROSTER_ENHANCE_INFO_MAX");
    return FillText("!!ROSTER_ENHANCE_INFO_DESC", {{"ss_name", wrestler.Form->Name()},
                                                   {"ss_title", wrestler.Form->SSGroup->Title},
                                                   {"level", DescribeMaxLevel(wrestler, wrestler.Owner())},
                                                   {"enhance", next}});
}

class RosterSuperstarEnhancePopupController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, description, rows, rowTemplate);
    }

    Routine PushRoutine(ScreenInfo info) override {
        const WrestlerPtr wrestler = info.TryGet<WrestlerPtr>("current_wrestler");
        description->SetText(wrestler ? DescribeLimit(*wrestler) : "");
        for (const EnhanceInfo& gain : info.TryGet<std::vector<EnhanceInfo>>("enhance_elm_list"))
            rowTemplate.Instantiate(rows)->Show(gain);
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    Ref<Label> description;
    Ref<SceneObject> rows;
    TemplateRef<EnhanceRewardItemScript> rowTemplate;
};

ScreenInfo MakeInfo(WrestlerPtr wrestler, std::vector<EnhanceInfo> gains) {
    return ScreenInfo().Add("current_wrestler", std::move(wrestler)).Add("enhance_elm_list", std::move(gains));
}

ScreenInfo MakeRosterSuperstarEnhanceSample() {
    const auto wrestler = std::make_shared<WrestlerItem>("CH_oma");
    return MakeInfo(wrestler, GetSSEnhanceInfoAtNextRarity(*wrestler));
}

}  // namespace

SCREEN("frontEnd_ss_enhance_info", RosterSuperstarEnhancePopupController, MakeRosterSuperstarEnhanceSample);

void OpenEnhancePopup(WrestlerPtr wrestler, std::vector<EnhanceInfo> gains) {
    UIManager::Instance()->QueuePush("frontEnd_ss_enhance_info", MakeInfo(std::move(wrestler), std::move(gains)));
}
