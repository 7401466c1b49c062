#include "loot/bags/GrabBagPopup.h"

#include "frontend/navigation/MenuScreens.h"

void GrabBagPopup::ShowOffer(const GrabBagData& bag) {
    Show(GrabBag(&bag, false), GrabBagMode::Store);
}

void GrabBagPopup::ShowHeld(const GrabBag& bag) {
    Show(bag, GrabBagMode::Store);
}

void GrabBagPopup::Show(const GrabBag& bag, GrabBagMode mode, std::string customDescription) {
    MenuScreens::Open("frontEnd_grabBag", ScreenInfo()
                                              .Add("grabbag", bag)
                                              .Add("grabbag_mode", mode)
                                              .Add("custom_desc_bottom", std::move(customDescription)));
}
