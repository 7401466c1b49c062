#include "battle/level/hud/BoosterIcons.h"

#include "battle/level/rules/Booster.h"
#include "battle/level/rules/tables/PowerupData.h"
#include "icons/SharedSpritesHolder.h"
#include "inventory/tables/ConsumableData.h"
#include "profile/tables/CurrencyData.h"

SpritePtr BoosterIcons::Get(std::string_view boosterId) {
    if (SpritePtr own = SharedSpritesHolder::Instance()->GetPowerupIcon(boosterId)) return own;
    const PowerupData* powerup = PowerupDataManager::Instance().GetData(boosterId, AllowNull);
    const ConsumableData* consumable =
        ConsumableDataManager::Instance().GetData(powerup ? powerup->ConsumableID : boosterId, AllowNull);
    return consumable ? Sprite::Find(consumable->ConsumableCurrency->IconTexture) : nullptr;
}

std::string_view BoosterIcons::GetId(const Booster& booster) {
    return booster.consumableId.empty() ? booster.id : booster.consumableId;
}

SpritePtr BoosterIcons::Get(const Booster& booster) {
    return Get(GetId(booster));
}
