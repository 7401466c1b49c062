/*
 * Receives the values of the page's widgets through named actions and turns most of them into a
 * sentence on the status label, while the unlock switch makes another widget usable or not.
 */
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Selectable.h"

/// Every widget alive; a line at the foot tells what the last one said.
class WidgetsPage : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, status, lockedButton);
        ACTIONS(f, Say, OnUnlock, OnVolume, OnName, OnSort, OnSeat);
    }

private:
    void Say(std::string text) { status->SetText(text); }
    void OnUnlock(bool isOn) { lockedButton->SetInteractable(isOn); }
    void OnVolume(int volume) { Say(fmt::format("The crowd roars at {} %", volume)); }
    void OnName(std::string name) { Say(fmt::format("In the red corner: {}!", name)); }
    // The index counts from 0 and the text from 1, so index 0 reads "Order number 1".
    void OnSort(int index) { Say(fmt::format("Order number {}", index + 1)); }
    void OnSeat(int number) { Say(fmt::format("Seat {} is yours", number)); }

    Ref<Label> status;
    Ref<Selectable> lockedButton;
};
COMPONENT(WidgetsPage);
