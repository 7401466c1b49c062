#include "core/text/FillText.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "icons/SharedSpritesHolder.h"
#include "superstars/rules/WrestlerClass.h"
#include "superstars/tables/EraAndStableData.h"
#include "superstars/tables/RPSData.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// Shows the six classes in a ring, each followed by the one that it beats.
class ClassWheelPopup : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, pieces, names, bonus);
    }

    void Setup() override {
        std::string classId = "Color_Black";
        bonus->SetText(FillText("!!CLASS_WHEEL_BONUS", {std::lround(RPSDataManager::Instance().GetRPSBonus(classId))}));
        for (size_t place = 0; place < pieces.size(); ++place) {
            const GemType color = EraAndStableDataManager::GetGemTypeForClass(classId);
            pieces[place]->SetSprite(SharedSpritesHolder::Instance()->GetClassIcon(color));
            names.at(place)->SetText(WrestlerClass::GetClassName(color));
            classId = RPS::GetStrongAgainstColor(classId);
        }
    }

private:
    std::vector<Ref<Image>> pieces;
    std::vector<Ref<Label>> names;
    Ref<Label> bonus;
};

}  // namespace

SCREEN("all_rps_popup", ClassWheelPopup);
