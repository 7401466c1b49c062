#include "core/tables/ContentFolder.h"
#include "core/tables/Tables.h"
#include "engine/templates/Fields.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Plate.h"
#include "ui/framework/layout/SampleScreens.h"
#include "ui/framework/screens/UIScreen.h"

/// A plate for every registered short name, which opens it: screens in one list, widgets in another.
class ScreensPage : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, screens, widgets, plate);
    }

    void OnCreate() override {
        Tables::LoadAll(ContentFolder::Demo());
        for (const UITemplates::Registration& registration : UITemplates::GetRegistrations()) {
            const bool isScreen =
                static_cast<bool>(UITemplates::GetTemplateComponent<UIScreen>(registration.shortName));
            const Ref<Button> button = plate.Instantiate(isScreen ? screens : widgets);
            button->GetObject().SetName(fmt::format("open-{}", registration.shortName));
            button->GetComponentInChildren<Plate>()->SetCaption(registration.shortName);
            button->onClick.Connect(this, [registration] { OpenSample(registration); });
        }
    }

private:
    Ref<SceneObject> screens, widgets;
    TemplateRef<Button> plate;
};
COMPONENT(ScreensPage);
