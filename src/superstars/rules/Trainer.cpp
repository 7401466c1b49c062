/*
 * Resolves a trainer's stored id into a form, a wrestler and a talent. With an owner, the id only
 * leads to a group, and the owner's present wrestler of that group gives the answers. Without one,
 * the named form and the stored talent do.
 */
#include "superstars/rules/Trainer.h"

#include "superstars/rules/WrestlerItem.h"

namespace {

const WrestlerData* FindNamedForm(std::string_view id) {
    const WrestlerDataManager& forms = WrestlerDataManager::Instance();
    // The id is tried as a form's first and as a group's second.
    const WrestlerData* form = forms.GetData(id, AllowNull);
    return form ? form : forms.GetLowestForm(id);
}

}  // namespace

std::string Trainer::groupID() const {
    const WrestlerData* named = FindNamedForm(WrestlerID);
    return named ? named->SSGroupID : "";
}

const WrestlerData* Trainer::form() const {
    if (!owner) return FindNamedForm(WrestlerID);
    const WrestlerPtr owned = wrestler();
    return owned ? owned->Form : nullptr;
}

WrestlerPtr Trainer::wrestler() const {
    // This must not call form, which calls back here when there is an owner.
    const WrestlerData* named = FindNamedForm(WrestlerID);
    if (!named) return nullptr;
    // Without an owner, each call makes a separate wrestler, so changes to one do not carry over.
    return owner ? owner->FindWrestlerOfGroup(named->SSGroupID) : std::make_shared<WrestlerItem>(*named);
}

std::string Trainer::wrestlerID() const {
    if (!owner) return WrestlerID;
    const WrestlerData* present = form();
    return present ? present->ID : "";
}

int Trainer::talent() const {
    if (!owner) return Talent;
    const WrestlerPtr owned = wrestler();
    return owned ? owned->Talent() : 0;
}
