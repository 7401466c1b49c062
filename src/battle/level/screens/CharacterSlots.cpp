#include "battle/level/screens/CharacterSlots.h"

#include "battle/board/tables/LevelData.h"
#include "battle/level/screens/CharacterSelect.h"
#include "battle/level/screens/LevelScreens.h"
#include "core/events/GlobalEvent.h"
#include "core/gates/FeatureSwitches.h"
#include "core/params/MiscParams.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "profile/inventory/GRResourceData.h"
#include "resources/loading/QelResourceManager.h"
#include "roster/tiles/Portraits.h"
#include "store/offers/OffersDataManager.h"
#include "superstars/tables/PosterData.h"
#include "superstars/tables/WrestlerData.h"
#include "ui/framework/menus/UiBadgeImage.h"

/// One slot: a portrait with its marks, or a plus while it is empty.
class CharacterSlotTile : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, portrait, plus, selection, lock, recommendedBadge, trialBadge);
    }

    void Show(const CharacterSlots::Slot& slot, bool isSelected) {
        const PosterData* poster = slot.FindPoster();
        const WrestlerPtr owned = slot.FindOwned();
        const bool isLocked = poster && !owned && !slot.offer;
        portrait->GetObject().SetActive(poster);
        plus->SetActive(!poster);
        selection->SetActive(isSelected);
        lock->SetActive(isLocked);
        recommendedBadge->SetActive(slot.isRecommended);
        trialBadge->SetActive(!owned && slot.offer && !slot.offer->TryBeforeYouBuyUsedDate);
        if (!poster) return;
        ShowPortrait(portrait, poster->PortraitTexture);
        portrait->SetEffect(isLocked ? PictureEffect::Grey : PictureEffect::None);
    }

private:
    Ref<Image> portrait;
    Ref<SceneObject> plus, selection, lock, recommendedBadge, trialBadge;
};

COMPONENT(CharacterSlotTile);
COMPONENT(CharacterSlots);

WrestlerPtr CharacterSlots::Slot::FindOwned() const {
    return form ? GRResourceData::Current().GetWrestlerBySSGroupID(form->SSGroupID) : nullptr;
}

const PosterData* CharacterSlots::Slot::FindPoster() const {
    return form ? PosterDataManager::Instance().GetPosterBySSGroupId(form->SSGroupID) : nullptr;
}

void CharacterSlots::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, tiles, charReselectRoot, charSelector, charSlotTipConfig);
    ACTIONS(f, OnClickCharacterSlot, OnCharSelectClick);
}

void CharacterSlots::Show(const LevelData& newLevel, std::span<const GemType> colors) {
    GRResourceData& inventory = GRResourceData::Current();
    inventory.Wrestlers.added.Connect(this, &CharacterSlots::OnRosterChanged);
    inventory.Wrestlers.removed.Connect(this, &CharacterSlots::OnRosterChanged);
    charSelector->chosen.Connect(this, &CharacterSlots::OnCharSelected);
    charSelector->cleared.Connect(this, &CharacterSlots::OnCharRemoveClick);

    level = &newLevel;
    slots = {Suggest(0, MiscParams::FtueCharacter1()), Suggest(1, ""), Slot()};
    const WrestlerPtr current = inventory.GetCurrentWrestler();
    if (!current || LevelScreens::IsBlocked(*level, *current)) return Select(0);
    if (!FindSlotOf(*current)) slots[freeSlot].form = current->Form;
    const bool isUseful = LevelScreens::CanCharge(*current->Form, colors) || !slots[0].FindOwned();
    Select(isUseful ? FindSlotOf(*current) : 0);
}

CharacterSlots::Slot CharacterSlots::Suggest(size_t index, const std::string& fallbackId) const {
    const std::vector<std::string>& suggested = level->CharacterSlots[index];
    // A level names a form or a group.
    const std::string& id = suggested.empty() ? fallbackId : suggested.front();
    const WrestlerDataManager& forms = WrestlerDataManager::Instance();
    Slot slot{forms.GetData(id, AllowNull) ? forms.GetData(id) : forms.GetLowestForm(id)};
    const PosterData* poster = slot.FindPoster();
    if (!poster) return {};
    slot.isRecommended = std::ranges::count(level->RecommendedSlots, static_cast<int>(index)) > 0;
    if (FeatureSwitches::PrematchCharacterUpsell() && !slot.FindOwned())
        slot.offer = OffersDataManager::Instance()->FindOfferOfPoster(poster->ID);
    return slot;
}

std::optional<size_t> CharacterSlots::FindSlotOf(const WrestlerItem& wrestler) const {
    for (size_t index = 0; index < slots.size(); ++index) {
        if (slots[index].form && slots[index].form->SSGroupID == wrestler.Form->SSGroupID) return index;
    }
    return {};
}

std::vector<WrestlerPtr> CharacterSlots::GetSelectableCharacters() const {
    std::vector<WrestlerPtr> selectable;
    for (const WrestlerPtr& wrestler : GRResourceData::Current().Wrestlers) {
        if (FindSlotOf(*wrestler).value_or(freeSlot) == freeSlot) selectable.push_back(wrestler);
    }
    std::ranges::stable_partition(selectable, [](const WrestlerPtr& wrestler) {
        return Neighbour<ICompendiumBadges>().HasNeverUsedFriendBadge(wrestler->Form->SSGroupID);
    });
    return selectable;
}

void CharacterSlots::Select(std::optional<size_t> index) {
    currentSlotID = index;
    // Looking at a superstar who is not owned leaves the player's current one as he is.
    const WrestlerPtr owned = index ? slots[*index].FindOwned() : nullptr;
    if (owned) GRResourceData::Current().SetCurrentWrestler(owned, 0);

    for (size_t i = 0; i < slots.size(); ++i) {
        tiles[i]->GetObject().SetActive(i == freeSlot ? !GetSelectableCharacters().empty() : slots[i].form != nullptr);
        tiles[i]->Show(slots[i], i == index);
    }
    charReselectRoot->SetActive(slots[freeSlot].form);
    changed.Raise();
    GlobalEvent::Invoke("CHAR_SELECT", index == freeSlot ? slots[freeSlot].form->ID : "");
}

void CharacterSlots::OnClickCharacterSlot(int index) {
    const auto slot = static_cast<size_t>(index);
    if (!slots[slot].form) return OnCharSelectClick();
    if (slot != currentSlotID) return Select(slot);
    UIToolTipController::Config config = charSlotTipConfig;
    UIToolTipController::Instance()->Show(tiles[slot]->GetObject(), config,
                                          QelLocalization::Get("!!PREBATTLE_RECOMMENDED_DESC"));
}

void CharacterSlots::OnCharSelectClick() {
    if (charSelector->IsOpen()) return charSelector->Close();
    charSelector->Open(GetSelectableCharacters(), *level, slots[freeSlot].FindOwned());
}

void CharacterSlots::OnCharSelected(const WrestlerPtr& wrestler) {
    slots[freeSlot].form = wrestler->Form;
    Select(freeSlot);
}

void CharacterSlots::OnCharRemoveClick() {
    slots[freeSlot] = {};
    Select(currentSlotID == freeSlot ? std::nullopt : currentSlotID);
}

void CharacterSlots::OnRosterChanged(const WrestlerPtr& wrestler) {
    if (FindSlotOf(*wrestler)) Select(currentSlotID);
}
