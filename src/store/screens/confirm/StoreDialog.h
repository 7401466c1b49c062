#pragma once

#include "store/Checkout.h"
#include "ui/framework/popups/PopupContentScreen.h"

class Label;
class PricePlate;

/// The base of the dialogs that sell something. It shows the price, pays once however often its plate is tapped, and
/// answers its caller after it has left the stack.
class StoreDialog : public PopupContentScreen {
public:
    /// `bought` fails at once if that dialog is open already.
    static void Open(std::string_view shortName, ScreenInfo info, Completion bought, const PurchaseOrigin& origin);

    void Describe(Fields& f) override;
    Routine PushRoutine(ScreenInfo info) override;
    Routine PopRoutine() override;
    void Back() override;

protected:
    /// Reads the parameters, fills the dialog and sets `orders`. Without any, there is no price.
    virtual void Populate(const ScreenInfo& info) = 0;
    /// Runs again whenever the player's amounts change, and when the product has been loaded.
    virtual void ShowPrice();
    /// Runs between the payment and the closing.
    virtual Routine Celebrate() { co_return; }

    void OnClickBuy();
    bool IsBuying() const { return buying.IsActive(); }

    /// Several of them are conversions that are paid in one currency.
    std::vector<StoreOrder> orders;
    PurchaseOrigin origin;
    Checkout::Sale sale;
    Completion bought;
    Ref<PricePlate> buyButton;

private:
    Routine Buy();
    void RefreshPrice();

    /// For money it is the price without the discount, and otherwise what the player holds.
    Ref<Label> priceNote;
    Ref<SceneObject> strikeLine;
    RoutineHandle buying;
};
