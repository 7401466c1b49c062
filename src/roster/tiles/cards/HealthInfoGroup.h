#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "engine/sound/AudioClip.h"
#include "roster/LineupHost.h"

class Button;
class HealthBarScript;
class Label;
class UITweenController;
struct BuffedHealth;
struct PointerEvent;

/// A hurt wrestler's health, and the plate that heals him with one pack or with as many as he needs. For an injured
/// one it can ask the faction instead. A healthy wrestler shows nothing.
///
/// `{"use": "screens/frontEnd_health_info"}` is 400 x 104, with the plate under the bar. On a card, a tap on the bar
/// opens a small popup with the plate.
class HealthInfoGroup : public Component {
public:
    enum class HealthInfoState { SINGLE_HEAL, MAX_HEAL, INJURED, REQUEST_HELP };

    /// An opponent's health is only shown.
    bool isOpponent = false;
    /// Raised each time that the health has been drawn, and when a heal begins to fill the bar.
    Event<> healthShown;

    static void CloseAllHealthPopups();

    void Describe(Fields& f) override;
    void OnEnable() override { Refresh(); }
    void OnFrame() override;

    /// The wrestler may be null.
    void Populate(WrestlerPtr newWrestler) { PopulateInSlot(std::move(newWrestler), WrestlerSlotMode::PrepScreen); }
    /// A defender's health does not matter, so it is not shown.
    void PopulateInSlot(WrestlerPtr newWrestler, WrestlerSlotMode mode, int newSlot = 0);
    /// It does nothing while the bar fills.
    void Refresh();
    /// While this is off, the widget stays hidden whatever the health.
    void SetHealActive(bool active);

    void SetState(HealthInfoState newState);
    bool IsAnimating() const { return filling.IsActive(); }
    /// Fills the bar from that health up to the present one.
    void AnimateHealthChange(int startingHP);
    Ref<SceneObject> GetHealButtonRoot() const;

    void OnClickHeal();
    void OnClickToggleHealButton();
    void OpenHealthPopup();
    void CloseHealthPopup();

private:
    BuffedHealth GetHealth() const;
    bool CanBeHealed() const;
    std::string DescribeInjury() const;
    int CountUsablePacks() const;
    int GetPackCost() const;
    void ShowControls();
    void ShowHelpRequest();
    void RequestHelp();
    void OfferPacks(int missing);
    /// Heals with so many packs, through the server.
    void Heal(int packs, int startingHP);
    Routine Fill(int startingHP);
    void OnPress(const PointerEvent& event);

    Ref<SceneObject> healthRootObject, HealButtonGroup, toggleButtonGroup, HealthPopupRoot;
    Ref<HealthBarScript> healthBarScript;
    Ref<Button> healButton;
    Ref<Label> descriptionLabel, costLabel;
    Ref<UITweenController> showDescriptionTween, ShowPopupTween, HidePopupTween;
    AudioClip healthBarFill, healthBarFull;

    WrestlerPtr wrestler;
    WrestlerSlotMode slotMode = WrestlerSlotMode::PrepScreen;
    int slot = 0;
    HealthInfoState state = HealthInfoState::SINGLE_HEAL;
    bool isHealActive = true;
    bool isHealthPopupOpen = false;
    /// A heal is on its way, so the bar waits to be filled and does not jump.
    bool awaitsHeal = false;
    /// The server's second for which the health was drawn.
    int64_t shownAt = 0;
    RoutineHandle filling;
};
