#pragma once

#include "core/Singleton.h"
#include "frontend/navigation/CurrencyGains.h"
#include "ui/framework/overlays/UIToolTipController.h"
#include "ui/framework/screens/ScreenNeighbours.h"

class Canvas;
class CurrencyCounter;
class UIScreen;

/// The bar across the top of the front end: the player's rank, hearts with the time to the next one, coins and
/// diamonds. It keeps them current by itself, and whatever the player gains flies to its counter. It also keeps all
/// three bars above the screen that they frame, and hides them for a screen that asks for it.
class TopMenuController : public Singleton<TopMenuController>, public ITopBar {
public:
    Ref<CurrencyGains> gains;
    Ref<CurrencyCounter> hardCounter;

    void Describe(Fields& f) override;
    void OnFirstFrame() override;
    void OnEnable() override;
    void OnLateFrame() override;

    /// These two may be asked in any scene.
    static bool IsInfiniteHeartsActive();
    static bool IsCurrencyUpdating();

    /// The counters stand still while this is held, so that a reveal is not given away. The gains fly afterwards, or on
    /// the next screen that the player opens before that.
    Hold HoldCounters();
    /// The next gains fly from this point of the world.
    void SetOverrideFromTransform(Vec3 position) { gains->startOverride = position; }
    /// A heart flies from this point of the world into its counter.
    void GetHeartTweenStart(Vec3 from);

    Hold HideTopBar() override;
    void OnClickHome() override;
    void OnClickSettings();
    /// Returns false while screens are changing. The tab is one of the store's, by name.
    bool ShowStore(std::string storeTab);

private:
    Ref<UIScreen> FindFramedScreen() const;
    void StayAboveScreen(const Ref<UIScreen>& framed);
    bool AreCountersHeld(const Ref<UIScreen>& framed);
    void UpdateCurrencies();
    void UpdateHeartsTimer();
    void OnLanded(CurrencyGains::Kind kind, bool isOver);
    void ShowTip(CurrencyCounter& counter, std::string text);

    void OnClickShowStore(std::string storeTab) { ShowStore(std::move(storeTab)); }
    void OnClickXPBar();
    void OnClickLivesBar();
    void OnClickTotalSC();
    void OnClickTotalHC();

    /// This is the canvas of all three bars.
    Ref<Canvas> bars;
    Ref<CurrencyCounter> rankCounter;
    Ref<CurrencyCounter> lifeCounter;
    Ref<CurrencyCounter> softCounter;
    UIToolTipController::Config tipConfig;

    int ownSortingOrder = 0;
    int hiders = 0;
    int counterHolds = 0;
    /// The screen on which the counters are held.
    Ref<UIScreen> heldOn;
    /// The timer was written for this second of the server's clock and this many hearts.
    std::pair<int64_t, int> timerState{};
};
