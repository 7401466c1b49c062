/*
 * Lays out one side's cards, fills them from a line-up and opens the details of a tapped wrestler.
 * CreateBlades has to run first, since Show fills just the cards it left in `blades`, matching
 * them to the team by slot. Show also refreshes the talent, the boost count and, where the
 * template has one, the text for a lone wrestler. ShowSSInfo reads wrestlers and positions back
 * from the cards, so it offers what the last Show put there.
 */
#include "roster/tiles/cards/LineupRow.h"

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "inventory/BoostController.h"
#include "profile/inventory/GRResourceData.h"
#include "roster/tiles/cards/CharacterBladeScript.h"
#include "roster/tiles/info/BattleSuperstarInfoPopupController.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/EraAndStableData.h"
#include "superstars/tables/RPSData.h"
#include "ui/framework/menus/StackBubble.h"
#include "ui/framework/screens/OptionalFields.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/parts/CountUp.h"

COMPONENT(LineupRow);
// ShowLone runs only if `loneInfo` is there, and uses the two labels unchecked, so a template with
// `loneInfo` needs `loneName` and `loneClass` as well.
MAY_BE_LEFT_OUT(LineupRow, popupParent, loneInfo, loneName, loneClass);

namespace {

constexpr float revealSeconds = 0.25f;

std::string DescribeClass(const WrestlerItem& wrestler) {
    const EraAndStableData* data = wrestler.Form->GetClassData();
    return data ? QelLocalization::Get(data->Name) : "";
}

/// How the player's class gets on with the opponent's.
std::string DescribePairing(const WrestlerItem& own, const WrestlerItem& other) {
    // The stronger side comes first in the text, and the bonus is that of its class, cut to a
    // whole number. For the weaker player the opponent therefore leads.
    const auto describe = [](const char* key, const WrestlerItem& winner, const WrestlerItem& loser) {
        const auto bonus = static_cast<int>(RPSDataManager::Instance().GetRPSBonus(winner.Form->GetClassData()->ID));
        return FillText(key, {DescribeClass(winner), DescribeClass(loser), bonus});
    };
    if (RPS::IsStrongAgainst(*own.Form, *other.Form)) return describe("!!PRE_MATCH_STRONGER", own, other);
    if (RPS::IsStrongAgainst(*other.Form, *own.Form)) return describe("!!PRE_MATCH_WEAKER", other, own);
    return DescribeClass(own);
}

}  // namespace

void LineupRow::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, isOpponent, placement, cardGap, cardsAnswerTaps, grid, bladeTemplate, talent, boostBadge, popupParent,
           loneInfo, loneName, loneClass);
    ACTIONS(f, ShowSSInfo);
}

void LineupRow::CreateBlades(int count, WrestlerSlotMode slotMode) {
    grid->GetObject().DestroyChildren();
    blades.clear();
    for (int slot = 0; slot < count; ++slot) {
        const Ref<CharacterBladeScript> blade = blades.emplace_back(bladeTemplate.Instantiate(grid->GetObject()));
        const Vec2 size = blade->GetRect().GetSize();
        const float step = size.x + cardGap;
        // There is one gap fewer than cards. Three cards 200 wide with a gap of 18 have a step of
        // 218 and take 3 * 218 - 18 = 636; in a grid 318 wide that gives a scale of 0.5, if the
        // height allows it.
        const float width = count * step - cardGap;
        const float scale = std::min(grid->GetSize().x / width, grid->GetSize().y / size.y);
        // Only the width left over is shared out. With 100 units free, a placement of 0 shifts the
        // cards by -50, 0.5 leaves them centred and 1 shifts them by 50.
        const float shift = (grid->GetSize().x - width * scale) * (placement - 0.5f);
        blade->GetTransform().SetLocalScale(Vec3(scale));
        // Slots are counted from the middle of the row, so three cards stand at -1, 0 and 1 steps
        // before the shift.
        blade->GetRect().SetAnchoredPosition({(slot - (count - 1) / 2.0f) * step * scale + shift, 0});
        blade->SlotMode = slotMode;
        blade->SetButtonsInteractable(cardsAnswerTaps);
        blade->onClickRPS = {blade.Get(), &CharacterBladeScript::ShowRPSPopup};
        if (isOpponent) blade->onClickBlade = {this, [this, slot] { ShowSSInfo(slot); }};
    }
}

void LineupRow::Show(std::span<const WrestlerPtr> team, std::span<const WrestlerPtr> otherSide) {
    const PlayerType side = isOpponent ? PlayerType::Opponent : PlayerType::User;
    // The first place of the other side may be empty, so its first present wrestler counts as the
    // one who begins. With none present, the player's cards skip the comparison.
    const auto beginner = std::ranges::find_if(otherSide, [](const WrestlerPtr& other) { return other != nullptr; });
    int boosts = 0;
    for (int slot = 0; slot < std::ssize(blades); ++slot) {
        // The server may have shortened a line-up since its cards were made.
        const WrestlerPtr member = slot < std::ssize(team) ? team[slot] : nullptr;
        CharacterBladeScript& blade = *blades[slot];
        // This has to be read before Populate hands the card its new wrestler. A card that keeps
        // its wrestler is not revealed again when Show is repeated.
        const bool isNew = blade.Wrestler != member;
        blade.Populate(member, isOpponent, slot);
        if (!isOpponent && beginner != otherSide.end()) blade.ShowRPSBuffAndNerf(std::array{*beginner});
        if (isNew) blade.StaggerReveal(0, revealSeconds, slot, blades.size());
        if (member) boosts += BoostController::Instance()->GetBoostCountOfWrestler(side, *member);
    }
    if (loneInfo) ShowLone(team, otherSide);
    talent->CountTo(GRResourceData::SumTalent(team));
    boostBadge->SetCount(isOpponent ? 0 : boosts);
}

void LineupRow::ShowLone(std::span<const WrestlerPtr> team, std::span<const WrestlerPtr> otherSide) {
    const WrestlerPtr lone = team.size() == 1 ? team.front() : nullptr;
    loneInfo->SetActive(lone != nullptr);
    if (!lone) return;
    // The classes are compared only for one against one, and only on the player's row. Otherwise
    // the label has the lone wrestler's class alone.
    const bool isDuel = !isOpponent && otherSide.size() == 1 && otherSide.front();
    loneName->SetText(lone->Form->Name());
    loneClass->SetText(isDuel ? DescribePairing(*lone, *otherSide.front()) : DescribeClass(*lone));
}

void LineupRow::ShowSSInfo(int slot) {
    std::vector<WrestlerPtr> wrestlers;
    std::vector<Vec3> positions;
    for (const Ref<CharacterBladeScript>& blade : blades) {
        // Empty cards are passed on too, so that an index means the same slot in both lists and in
        // the popup.
        wrestlers.push_back(blade->Wrestler);
        positions.push_back(blade->GetTransform().GetPosition());
    }
    while (slot < std::ssize(wrestlers) && !wrestlers[slot]) ++slot;
    // The search does not wrap round. With wrestlers in slots 0 and 2 of three, slot 1 opens on 2;
    // with only slot 0 filled, slot 1 opens nothing.
    if (slot == std::ssize(wrestlers)) return;
    auto& popup = UITemplates::RequireTemplateComponent<BattleSuperstarInfoPopupController>("frontEnd_ssinfopopup");
    Instantiate(popup, popupParent)->ShowList(wrestlers, positions, isOpponent, slot, false);
}

bool LineupRow::CloseSSInfo() {
    // The popup is looked up in the scene and not remembered by the row, which is why one that
    // another row opened is found as well.
    const auto popup = popupParent->GetComponentInChildren<BattleSuperstarInfoPopupController>();
    if (popup) popup->HideAndDestroy();
    return popup != nullptr;
}
