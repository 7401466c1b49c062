#include "battle/fight/hud/moves/GemInfoPanel.h"

#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/tables/GemData.h"
#include "battle/board/tables/GemModifierData.h"
#include "battle/board/view/BoardView.h"
#include "battle/board/view/marks/PZGameGemModifierIcon.h"
#include "battle/board/view/marks/TargetSelection.h"
#include "battle/fight/hud/moves/MuffledSound.h"
#include "battle/fight/rules/FightDirector.h"
#include "battle/fight/rules/combat/FightState.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/input/HitTest.h"
#include "engine/input/PointerEvent.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "resources/audio/SoundEffect.h"
#include "superstars/rules/moves/GemModifierText.h"

namespace {

constexpr float panelMusicCutoff = 5500;
constexpr float panelEffectsCutoff = 4500;
constexpr int userIndex = 0;

/// Stands beside the `BoardInput` of a fight, and hears the same finger.
class GemInfoTouch : public Component, public IPressHandler, public IHoldHandler {
public:
    Callback<CellIndex> pressed;
    Callback<CellIndex> held;

    void OnPointerDown(PointerEvent& event) override { pressed(FindCell(event)); }
    void OnPointerHold(PointerEvent& event) override { held(FindCell(event)); }

private:
    CellIndex FindCell(const PointerEvent& event) const {
        return GetComponent<BoardView>()->GetGeometry().FindCell(ScreenToLocalPoint(GetObject(), event.position));
    }
};

/// Null for a gem without a mark, and for a trap that the opponent has hidden.
const AppliedModifier* FindVisibleMark(const PZGameBlock& gem) {
    const AppliedModifier* mark = gem.GetModifier().get();
    return mark && mark->data && PZGameGemModifierIcon::IsShownOn(gem.GetLook()) ? mark : nullptr;
}

std::string DescribeMark(const PZGameBlock& gem, const AppliedModifier& mark) {
    const GemModifierData& row = *mark.data;
    const bool actsOnUser = row.AffectsPlayer(userIndex, gem.ownerPlayerIndex);
    const std::string& text = actsOnUser ? row.Description_AffectsSelf : row.Description_AffectsOpponent;
    return text.empty() ? "" : DescribeGemModifier(gem, QelLocalization::Get(text), mark.move.get());
}

void AddLine(std::string& text, std::string_view line) {
    if (!text.empty() && !line.empty()) text += '\n';
    text += line;
}

}  // namespace

COMPONENT(GemInfoPanel);
COMPONENT(GemInfoTouch);

void GemInfoPanel::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, gemInfoRoot, gemInfoTitle, ownerText, gemInfoText, gemImage, mark, ownColor, rivalColor,
           GemInfoHideSound);
    ACTIONS(f, Hide);
}

void GemInfoPanel::Begin(std::shared_ptr<FightDirector> director, Ref<BoardView> board) {
    fight = std::move(director);
    view = board;
    const Ref<GemInfoTouch> touch = view->GetObject().GetOrAddComponent<GemInfoTouch>();
    touch->pressed = {this, &GemInfoPanel::OnPressed};
    touch->held = {this, &GemInfoPanel::ShowGemInfo};
    finger = touch;
    SetAllowed(true);
}

void GemInfoPanel::SetAllowed(bool allowed) {
    if (finger) finger->SetEnabled(allowed);
    if (!allowed) Hide();
}

const PZGameBlock* GemInfoPanel::FindGem(CellIndex cell) const {
    return cell != noCell && view->HasGame() ? view->GetGame().GetBoard().GetBlock(cell) : nullptr;
}

bool GemInfoPanel::CanBePlayed(CellIndex cell) const {
    const PZGame& game = view->GetGame();
    return game.CanAcceptUserInput() && std::ranges::any_of(game.GetPossibleMoves(), [cell](const PossibleMove& move) {
               return move.cells.Contains(cell);
           });
}

void GemInfoPanel::OnPressed(CellIndex cell) {
    const PZGameBlock* gem = FindGem(cell);
    const bool opens = gem && FindVisibleMark(*gem) && cell != shownCell && !CanBePlayed(cell);
    opens ? ShowGemInfo(cell) : Hide();
}

void GemInfoPanel::OnFrame() {
    if (shownCell == noCell) return;
    const PZGameBlock* gem = FindGem(shownCell);
    if (!gem || gem->GetSerial() != shownSerial) Hide();
}

void GemInfoPanel::ShowGemInfo(CellIndex cell) {
    const PZGameBlock* gem = FindGem(cell);
    const GemData* row = gem ? GemDataManager::Instance().GetDataByGemType(gem->GetGemType()) : nullptr;
    if (!row) return;
    const BoardLook look = gem->GetLook();
    const AppliedModifier* visibleMark = FindVisibleMark(*gem);
    gemImage->SetSprite(Sprite::Load(look.boardTemplate->GetPicture(look)));
    mark->GetObject().SetActive(visibleMark != nullptr);
    if (visibleMark) mark->Show(look);
    gemInfoTitle->SetText(QelLocalization::Get(visibleMark ? visibleMark->data->DisplayName : row->DisplayName));

    const bool isOwn = look.modifierOwner == userIndex;
    ownerText->GetObject().SetActive(visibleMark && look.modifierOwner >= 0);
    ownerText->SetTemplateText(isOwn ? "!!GEM_MARK_OWN" : "!!GEM_MARK_RIVAL");
    ownerText->SetColor(isOwn ? ownColor : rivalColor);

    std::string text = visibleMark ? DescribeMark(*gem, *visibleMark) : "";
    AddLine(text, QelLocalization::Get(row->Description));
    AddLine(text, DescribeDamage(*gem));
    gemInfoText->SetText(std::move(text));

    shownCell = cell;
    shownSerial = gem->GetSerial();
    view->GetComponent<TargetSelection>()->Outline(CellSet::Of(cell));
    gemInfoRoot->SetActive(true);
    if (!muffled) muffled = MuffleSound(panelMusicCutoff, panelEffectsCutoff);
}

std::string GemInfoPanel::DescribeDamage(const PZGameBlock& gem) const {
    if (!IsColoredGem(gem.GetGemType())) return "";
    std::string sum;
    for (const std::unique_ptr<PlayerState>& player : fight->GetState().teams.Get(PlayerType::User).players) {
        if (player->Eliminated()) continue;
        sum += (sum.empty() ? "" : " + ") + QelLocalization::GetFormattedNumber(fight->GetGemDamage(*player, gem));
    }
    return fmt::format("{} {}", QelLocalization::Get("!!DAMAGE_FOR_GEM_DESC"), sum);
}

void GemInfoPanel::Hide() {
    if (std::exchange(shownCell, noCell) == noCell) return;
    if (view) view->GetComponent<TargetSelection>()->Outline({});
    gemInfoRoot->SetActive(false);
    muffled.Release();
    PlaySoundEffect(GemInfoHideSound);
}
