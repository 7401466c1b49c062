#pragma once

#include <array>

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/overlays/UIToolTipController.h"

class OffersData;
class CharacterSelect;
class CharacterSlotTile;
class LevelData;
class PosterData;

/// The three places of the pre-battle popup from which the player picks who plays the level. The first two hold whom
/// the level suggests, owned or not, and the third an owned superstar of the player's choice.
class CharacterSlots : public Component {
public:
    struct Slot {
        /// It is null while the slot is empty.
        const WrestlerData* form = nullptr;
        bool isRecommended = false;
        std::shared_ptr<OffersData> offer = {};

        /// The player's own copy, at any rarity.
        WrestlerPtr FindOwned() const;
        const PosterData* FindPoster() const;
    };

    /// Raised when another slot is selected, and when the selected superstar has joined or left the roster.
    Event<> changed;

    void Describe(Fields& f) override;

    /// Fills the slots, and selects the player's current superstar. If the level blocks him, or none of these colours
    /// of its pieces charges his power, the first suggestion takes his place.
    void Show(const LevelData& newLevel, std::span<const GemType> colors);
    /// Returns null while no slot is selected.
    const Slot* GetSelected() const { return currentSlotID ? &slots[*currentSlotID] : nullptr; }

private:
    static constexpr size_t freeSlot = 2;

    void OnClickCharacterSlot(int index);
    void OnCharSelectClick();
    void OnCharRemoveClick();
    void OnCharSelected(const WrestlerPtr& wrestler);
    void OnRosterChanged(const WrestlerPtr& wrestler);
    Slot Suggest(size_t index, const std::string& fallbackId) const;
    std::optional<size_t> FindSlotOf(const WrestlerItem& wrestler) const;
    void Select(std::optional<size_t> index);
    std::vector<WrestlerPtr> GetSelectableCharacters() const;

    std::array<Ref<CharacterSlotTile>, 3> tiles;
    Ref<SceneObject> charReselectRoot;
    Ref<CharacterSelect> charSelector;
    UIToolTipController::Config charSlotTipConfig;

    const LevelData* level = nullptr;
    std::array<Slot, 3> slots;
    std::optional<size_t> currentSlotID;
};
