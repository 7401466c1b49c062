#include "engine/routines/Waits.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "loot/box/GachaBoxScript.h"
#include "loot/screens/PresentationScreen.h"
#include "superstars/stage/FrontEndWrestlerController.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/Ramp.h"

namespace {

constexpr float riseSeconds = 0.3f;
constexpr float riseHeight = 260;
constexpr float approachSeconds = 0.3f;

/// The stage of the loot machines without a pull. Each tap throws a card out of the open trunk at the player, and the
/// back key leaves.
class GachaRoomScreen : public PresentationScreen {
public:
    void Describe(Fields& f) override {
        PresentationScreen::Describe(f);
        FIELDS(f, box, flyingCard);
    }

    void Back() override { Leave(); }

private:
    Routine Perform() override {
        stage->ConvertToClassColor();
        co_await box->Show();
        co_await box->Open();
        isOpen = true;
        while (true) co_await NextFrame();
    }

    void Skip() override {
        if (isOpen) StartRoutine(CardFlyToCam());
    }

    void ShowEnd() override {}

    /// The card rises out of the trunk, and then grows as it flies past the player.
    Routine CardFlyToCam() {
        box->PopItem();
        const Ref<SceneObject> card = flyingCard.Instantiate(flyingRoot);
        // The cards before it are nearer to the player.
        card->SetAsFirstSibling();
        // Stepping by the golden angle sends successive cards to different sides.
        const float angle = 2.4f * static_cast<float>(++thrown);
        const Vec3 mouth = box->GetMouth().GetTransform().GetPosition();
        const Vec3 top = mouth + Vec3(0, riseHeight, 0);
        const Vec3 aside = Vec3(std::cos(angle), std::sin(angle), 0) * 240.0f;
        co_await Ramp(0, 1, riseSeconds, Callback<float>(this, [=](float time) {
                          card->GetTransform().SetPosition(glm::mix(top, mouth, std::pow(1 - time, 3.0f)));
                          card->GetTransform().SetLocalScale(Vec3(0.15f + 0.25f * time));
                      }));
        co_await Ramp(0, 1, approachSeconds, Callback<float>(this, [=](float time) {
                          card->GetTransform().SetPosition(top + aside * time);
                          card->GetTransform().SetLocalScale(Vec3(0.4f + 5 * time * time));
                          card->GetTransform().SetLocalEulerAngles({0, 0, 45 * std::cos(angle) * time});
                      }));
        Destroy(*card);
    }

    Ref<GachaBoxScript> box;
    TemplateRef<> flyingCard;

    bool isOpen = false;
    int thrown = 0;
};

}  // namespace

SCREEN("frontEnd_gacha_room", GachaRoomScreen);
