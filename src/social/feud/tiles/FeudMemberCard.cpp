#include "social/feud/tiles/FeudMemberCard.h"

#include "core/text/FillText.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "roster/tiles/WrestlerTileScript.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/layout/PackCards.h"

COMPONENT(FeudMemberCard);

void FeudMemberCard::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, memberName, talent, superstars, wrestlerGrid, wrestlerItemTemplate);
}

void FeudMemberCard::Populate(const FactionFeudMember& member, Callback<Ref<WrestlerTileScript>> onClickWrestler) {
    memberName->SetText(member.name);
    talent->SetText(FillText("{0}", {member.GetTotalTalent()}));
    superstars->SetText(FillText("{0} / {1}", {member.GetUninjuredWrestlerCount(), member.GetTotalWrestlerCount()}));

    std::vector<WrestlerPtr> wrestlers = member.GetWrestlers();
    std::ranges::stable_sort(wrestlers, std::greater(), [](const WrestlerPtr& wrestler) { return wrestler->Talent(); });
    wrestlerGrid->DestroyChildren();
    for (const WrestlerPtr& wrestler : wrestlers) {
        const Ref<WrestlerTileScript> tile = wrestlerItemTemplate.Instantiate(wrestlerGrid);
        tile->TileMode = WrestlerTileMode::FeudOppSelect;
        tile->Populate(wrestler);
        tile->SetLockStatus(false);
        tile->OnClickCallback = onClickWrestler;
        if (!onClickWrestler) tile->SetButtonInteractability(false);
    }
    PackCards(*wrestlerGrid, 8, 0.5f);
}
