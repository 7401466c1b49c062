#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "engine/templates/TemplateRef.h"
#include "roster/rules/LevelUp.h"
#include "superstars/rules/IWrestlerOwner.h"

class GrabBagData;
class Label;
class PricePlate;
class RosterSuperstarXPSpinner;
class ScrollView;
class Slider;

/// The lower part of the details tab, where the player picks experience items, one by one or by the level that they
/// are to bring, and spends them.
class LevelUpArea : public Component {
public:
    enum class LevelUpState { Available, NotEnoughXPCurrency, LevelCapReached, MaxLevelReached };

    /// Raised when the player has changed the items.
    Event<> choiceChanged;
    Event<> leveledUp;

    void Describe(Fields& f) override;

    /// Chooses the items for his next level.
    void Show(WrestlerPtr newWrestler);
    /// Reads the owned amounts again, and chooses anew if they have changed.
    void RefreshOwnedAmounts();
    int GetChosenXp() const { return LevelUp::GetUsedXp(items); }

private:
    LevelUpState GetState() const;
    /// How many stars the player still has to win before the wrestler can rise beyond the cap.
    int GetMissingStars() const;
    const GrabBagData* FindUpsellBag() const;
    void ShowChoice();
    void ShowSlider();
    void ShowButton(LevelUpState state);
    void Choose(int level, bool goesDown);
    void OnSliderMoved(float level);
    void OnClickLevelStep(int step);
    void OnSpinnerChanged(size_t index, int used);
    void OnClickLevelUp();
    void OnLevelUpRefused();
    void OnClickGetMore();
    void OnClickWhatNext();

    TemplateRef<RosterSuperstarXPSpinner> spinnerTemplate;
    Ref<ScrollView> spinnerList;
    /// The plate that opens the pickers shows the chosen items in small.
    TemplateRef<RosterSuperstarXPSpinner> chosenTemplate;
    Ref<SceneObject> chosenRow;
    Ref<SceneObject> nothingChosen;
    Ref<SceneObject> sliderRow;
    Ref<Slider> slider;
    Ref<Label> targetLevel;
    Ref<PricePlate> levelUpButton;
    Ref<SceneObject> getMoreButton;
    Ref<SceneObject> maxLevelButton;

    WrestlerPtr wrestler;
    std::vector<LevelUp::XpItem> items;
    std::vector<Ref<RosterSuperstarXPSpinner>> spinners;
    std::vector<Ref<RosterSuperstarXPSpinner>> chosenItems;
    bool isPlacingSlider = false;
};
