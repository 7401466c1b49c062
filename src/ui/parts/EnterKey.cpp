#include "engine/input/Input.h"
#include "engine/input/Things.h"
#include "engine/scene/ComponentClass.h"
#include "engine/scene/LiveComponents.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Plate.h"
#include "ui/framework/input/BackButtonManager.h"
#include "ui/parts/PricePlate.h"

namespace {

constexpr Input::Contact enterContact = -2;

bool IsNextStep(const Plate& plate) {
    return plate.IsActiveAndEnabled() && plate.GetDress().sprite == Sprite::Load("shapes/plate-gold") &&
           plate.GetComponentInParents<Button>() && !plate.GetComponentInParents<PricePlate>();
}

/// Lets the Enter key tap the golden plate, which is the next step. It spends nothing: plates with a price are left
/// out. With several golden plates in reach it does nothing.
class EnterKey : public Component {
public:
    void OnFrame() override {
        Input& input = GetInput();
        if (!input.WasKeyPressed(Key::Enter) || !BackButtonManager::CanProcess()) return;
        std::vector<Vec2> places;
        for (const Ref<Plate> plate : FindAll<Plate>()) {
            if (!IsNextStep(*plate)) continue;
            if (const std::optional<Vec2> place = FindReach(plate->GetObject()).point) places.push_back(*place);
        }
        if (places.size() != 1) return;
        input.ReportTouch(enterContact, TouchPhase::Began, places.front());
        input.ReportTouch(enterContact, TouchPhase::Ended, places.front());
    }
};
COMPONENT(EnterKey);

}  // namespace
