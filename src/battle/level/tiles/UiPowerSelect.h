#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "engine/templates/TemplateRef.h"

class Image;
class Label;
class LevelData;

/// One booster that can be taken into a level, on a plate that is gold while it is chosen.
class UiPowerSelectItem : public Component {
public:
    /// That of a consumable, or while those are switched off, of a power-up.
    std::string PowerId;

    void Describe(Fields& f) override;
    /// A negative `count` is that of a locked booster.
    void Show(int count, bool isSelected, bool isUseful = true);

private:
    Ref<Image> powerIcon;
    Ref<Label> powerCount;
    Ref<Label> unlockLevelText;
    Ref<SceneObject> countBadge, plusBadge, check, lock;
};

/// The boosters that the next level starts with. The choice is kept in the profile, or for the power-ups that are
/// counted on the device, in `TempPlayer`.
class UiPowerSelect : public Component {
public:
    void Describe(Fields& f) override;
    void OnEnable() override { Build(); }

    /// A booster that would do nothing there cannot be chosen.
    void SetLevel(const LevelData& next);
    /// Also takes out of the choice what the player no longer has, or what the level has no use for.
    void UpdatePowerupCounts();

private:
    void Build();
    bool IsUseful(const std::string& boosterId) const;
    void OnSelectPower(Ref<UiPowerSelectItem> item);
    Routine BuyAndSelect(Ref<UiPowerSelectItem> item, std::string currencyId);
    void Explain(const std::string& boosterId);

    Ref<SceneObject> row;
    TemplateRef<UiPowerSelectItem> itemTemplate;
    /// It says what the booster that was tapped last does.
    Ref<Label> explanation;

    std::vector<Ref<UiPowerSelectItem>> items;
    const LevelData* level = nullptr;
};
