#include "battle/fight/scene/RingShows.h"

#include "superstars/WeaponBundles.h"
#include "superstars/WrestlerDisplay.h"
#include "superstars/rules/WeaponItem.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/stage/CharacterModelScript.h"
#include "superstars/stage/SkinBundles.h"
#include "superstars/tables/lineups/RequiredWrestlerData.h"

Entrant Entrant::Of(std::shared_ptr<const WrestlerItem> wrestler) {
    const SSGroupData& group = *wrestler->Form->SSGroup;
    return {CharacterModelScript::GetModelName(wrestler->Look()), group.Name, group.Title,
            WrestlerDisplay::GetClassColor(*wrestler), wrestler};
}

void Entrant::UnloadPackages() const {
    if (!wrestler || RequiredWrestlerDataManager::Instance().IsRequiredWrestler(*wrestler->Form)) return;
    using enum ODBPackageType;
    for (const ODBPackageType type : {CHARACTER, SKIN_VARIANT, ALLINONE}) SkinBundles::Unload(wrestler->Look(), type);
    if (const WeaponPtr weapon = wrestler->GetEquippedWeapon(true)) WeaponBundles::Unload(*weapon->Weapon);
}
