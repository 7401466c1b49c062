/*
 * A popup that shows three cards for a wrestler: his own class and style, the class he is strong
 * against and the class he is weak against. PushRoutine fills them from the "wrestler" parameter
 * before the popup's own push runs. The colours of the two opposing cards are looked up from the
 * id of his class, and their style comes from his group.
 */
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "icons/SharedSpritesHolder.h"
#include "superstars/rules/WrestlerClass.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/EraAndStableData.h"
#include "superstars/tables/RPSData.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// A class with a style, as a logo and two names.
struct ClassCard {
    Ref<SceneObject> root;
    Ref<Image> icon;
    Ref<Label> className;
    Ref<Label> styleName;

    void Describe(Fields& f) { FIELDS(f, root, icon, className, styleName); }

    /// What is no class hides the card.
    void Show(GemType color, std::string_view style) const {
        root->SetActive(color != GemType::None);
        // The hidden card keeps its old picture and names, which the next Show with a class
        // replaces.
        if (color == GemType::None) return;
        SharedSpritesHolder::SetClassGemSpriteODL(icon, SharedSpritesHolder::GetGemTypeIndex(color), style);
        className->SetText(WrestlerClass::GetClassName(color));
        styleName->SetText(WrestlerClass::GetSubclassName(style));
    }
};

/// Explains the class and the style of its parameter "wrestler", and whom he beats and fears.
class RosterSuperstarClassStyleInfoScript : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, own, strong, weak, description);
        ACTIONS(f, OnClickAllClasses);
    }

    Routine PushRoutine(ScreenInfo info) override {
        // The parameter is dereferenced at once, so whoever opens this popup has to pass a
        // wrestler.
        Show(*info.Get<WrestlerPtr>("wrestler"));
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    void Show(const WrestlerItem& wrestler) {
        const SSGroupData& group = *wrestler.Form->SSGroup;
        const GemType color = wrestler.GetMainGemType();
        own.Show(color, group.SuperstarStyle);
        // The text of a style begins with that of the class.
        const std::string styleInfo = WrestlerClass::GetClassAndStyleInfo(color, group.SuperstarStyle);
        // A style without a text of its own falls back to the text of the class, so the
        // description is not left blank for it.
        description->SetText(styleInfo.empty() ? WrestlerClass::GetClassInfo(color) : styleInfo);

        // A wrestler may have no class data, hence the test before its id is read.
        const std::string classId = wrestler.GetClassData() ? wrestler.GetClassData()->ID : "";
        // Both opposing cards show this one style; they differ in colour alone.
        const std::string_view opposingStyle = GetEnumName(group.GetAgainstStyle());
        strong.Show(EraAndStableDataManager::GetGemTypeForClass(RPS::GetStrongAgainstColor(classId)), opposingStyle);
        weak.Show(EraAndStableDataManager::GetGemTypeForClass(RPS::GetWeakAgainstColor(classId)), opposingStyle);
    }

    void OnClickAllClasses() { UIManager::Instance()->QueuePush("all_rps_popup"); }

    ClassCard own;
    ClassCard strong;
    ClassCard weak;
    Ref<Label> description;
};

ScreenInfo MakeRosterSuperstarClassStyleInfoSample() {
    return ScreenInfo().Add("wrestler", std::make_shared<WrestlerItem>("CH_oma"));
}

}  // namespace

SCREEN("frontEnd_ss_class_info", RosterSuperstarClassStyleInfoScript, MakeRosterSuperstarClassStyleInfoSample);
