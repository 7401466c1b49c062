#pragma once

#include "loot/rules/PullOffers.h"
#include "loot/tables/GachaEventData.h"
#include "ui/framework/screens/UIScreen.h"

class Countdown;
class GachaBonusItems;
class GachaLootTableNestedScript;
class GachaPullButton;
class Image;
class Label;
class SSPreviewController;

/// The screen of one gacha event, the "eventStatus": what a pull can give, and the plates that pull.
/// `GachaManager::OpenGachaDetailMenu` leads here.
class GachaDetailController : public UIScreen {
public:
    void Describe(Fields& f) override;

    Routine PushRoutine(ScreenInfo info) override;

private:
    void Populate();
    /// Shows what a pull or the time may have changed.
    void Refresh();
    void OnTimeIsUp();
    void ShowStock();
    void ShowPullButtons();

    void OnClickInfoButton();
    void OnClickMacGuffinButton();

    // GachaDetailController.Pull.cpp
    void OnCurrencyGachaGetClicked(int index);
    /// Says why a grey plate does not pull.
    void OnPullRefused(int index);
    /// From the tap until the player has seen what he got.
    Routine Pull(PullOffer offer);

    Ref<SSPreviewController> preview;
    /// It is shown for an event that features nobody.
    Ref<Image> illustration;
    Ref<Countdown> countdown;
    Ref<Label> rarityRange;
    Ref<GachaBonusItems> bonusItems;
    /// What the player holds of the event's currency, where a pull takes several units.
    Ref<SceneObject> stock;
    Ref<Image> stockIcon;
    Ref<Label> stockText;
    std::vector<Ref<GachaPullButton>> pullButtons;
    Ref<GachaLootTableNestedScript> lootTable;

    GachaEventStatus status;
    /// One for each plate that is shown.
    std::vector<PullOffer> offers;
    RoutineHandle pulling;
};
