#include "superstars/LinkBonusController.h"

#include "engine/canvas/Sprite.h"
#include "engine/templates/Fields.h"
#include "inventory/rules/BoostLists.h"
#include "modes/pve/Campaign.h"
#include "ui/framework/scenes/SceneFlowManager.h"

COMPONENT(LinkBonusController);

void LinkBonusController::UpdateLinkBonuses(std::span<const WrestlerPtr> p1_team,
                                            std::span<const WrestlerPtr> p2_team) {
    if (SceneFlowManager::InBattleScene()) return;
    const bool hasLinks = !Campaign::IsActiveQuestOneOnOne();
    if (!hasLinks) p1_team = p2_team = {};

    p1_link_bonuses = LinkBonuses::MatchWrestlerLinks(p1_team);
    p2_link_bonuses = LinkBonuses::MatchWrestlerLinks(p2_team);
    p1_active_link = LinkBonuses::DefaultActiveLink(p1_link_bonuses);
    p2_active_link = LinkBonuses::DefaultActiveLink(p2_link_bonuses);
    if (hasLinks) onActiveLinkUpdate.Raise(p1_active_link, p2_active_link);
}

std::optional<Boost> LinkBonusController::GetLinkBoost(bool isOpponent) const {
    const ActiveLink& link = isOpponent ? p2_active_link : p1_active_link;
    if (!link || !Sprite::Find(link->link_logo)) return std::nullopt;
    return Boost{link->link_logo, link->link_description};
}
