#include "core/text/QelLocalization.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/templates/TemplateRef.h"
#include "engine/text/Label.h"
#include "frontend/settings/tables/CreditsData.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

constexpr float lineSpacing = 10;

/// Rolls the credits from the bottom to the top, over and over.
class CreditsScreen : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, view, roll, lineTemplate, scrollSpeed, position);
    }

    void Setup() override {
        for (const CreditsData* row : CreditsDataManager::Instance().GetDatabase()) {
            const Ref<Label> line = lineTemplate.Instantiate(roll->GetObject());
            line->SetText(QelLocalization::Get(row->Credit));
            line->SetFontSize(static_cast<float>(row->FontSize));
            line->SetColor(row->TextColor);
            line->SetInkColor(row->OutlineColor);
            line->GetRect().SetSizeDelta({0, static_cast<float>(row->FontSize) + lineSpacing});
        }
    }

    void OnFrame() override {
        position += scrollSpeed * World::GetClock().GetFrameTime();
        if (roll->GetSize().y > 0 && position > view->GetSize().y + roll->GetSize().y) position = 0;
        roll->SetAnchoredPosition({0, position});
    }

private:
    Ref<RectTransform> view;
    Ref<RectTransform> roll;
    TemplateRef<Label> lineTemplate;
    /// It is given in units a second.
    float scrollSpeed = 100;
    /// How far the first line has risen above the bottom of the view.
    float position = 0;
};

}  // namespace

SCREEN("frontEnd_credits", CreditsScreen);
