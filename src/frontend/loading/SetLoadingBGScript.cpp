#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "resources/loading/QelResourceManager.h"

namespace {

/// Puts a loading screen's background into the image on its object. Unlike a picture that the template names itself,
/// this one is the low-end variant on a device that needs it.
class SetLoadingBGScript : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, backgroundTextureResourceName);
    }

    void OnCreate() override {
        if (const Ref<Image> background = GetComponent<Image>())
            background->SetSprite(QelResourceManager::LoadResource<SpritePtr>(backgroundTextureResourceName));
    }

private:
    std::string backgroundTextureResourceName;
};
COMPONENT(SetLoadingBGScript);

}  // namespace
