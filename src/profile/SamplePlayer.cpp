#include "profile/SamplePlayer.h"

#include "engine/scene/SceneObject.h"
#include "inventory/BoostController.h"
#include "profile/PlayerInfoScript.h"
#include "profile/StackCountManager.h"
#include "profile/inventory/NewSkinsStackManager.h"
#include "profile/tables/CurrencyData.h"
#include "superstars/LinkBonusController.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/WrestlerData.h"

GRResourceData& MakeSamplePlayer() {
    if (PlayerInfoScript::Instance()) return GRResourceData::Current();
    const Ref<SceneObject> managers = SceneObject::Create("SamplePlayer");
    managers->AddComponent<PlayerInfoScript>();
    managers->AddComponent<StackCountManager>();
    managers->AddComponent<NewSkinsStackManager>();
    managers->AddComponent<BoostController>();
    managers->AddComponent<LinkBonusController>();
    GRPlayerData::Current().currentLevel = 12;

    GRResourceData::Amounts amounts{{"SoftCurrency", 12450}, {"HardCurrency", 320}, {"HealthPack", 4}};
    for (const CurrencyData* currency : CurrencyDataManager::Instance().GetDatabase())
        amounts.try_emplace(currency->ID, 7);
    GRResourceData& inventory = GRResourceData::Current();
    inventory.ReplaceCurrencyInventory(std::move(amounts));

    JsonArray records;
    for (const char* id :
         {"CH_comet", "CH_diva", "CH_chef", "CH_mothwing", "CH_oma", "CH_lobster", "CH_owl", "CH_boogie"}) {
        WrestlerItem wrestler(id);
        wrestler.AssignUniqueId();
        records.push_back(wrestler.ToServerRecord());
    }
    inventory.DeserializeWrestlers(records);
    return inventory;
}
