#include "core/tables/ContentFolder.h"
#include "core/tables/Tables.h"
#include "engine/templates/Fields.h"
#include "gallery/Gallery.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/preview/ScreenPreview.h"

/// A page that is one whole screen between the bars, as `--screen` shows it. Closing the screen leads to the menu.
class PreviewPage : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, screen);
    }

    void OnCreate() override {
        Tables::LoadAll(ContentFolder::Demo());
        preview = ScreenPreview::Open(screen)->GetObject();
        UIManager::Instance()->onScreenPopped.Connect(this, [this](UIScreen&) {
            Destroy(preview);
            GetComponentInParents<Gallery>()->OpenMenu();
        });
    }

private:
    std::string screen;
    Ref<SceneObject> preview;
};
COMPONENT(PreviewPage);
