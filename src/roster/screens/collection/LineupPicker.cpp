/*
 * Reads what an opener asks for, shows the two line-ups as cards and passes on the wrestler whom
 * the player picks. Begin comes first, because it fills the rules, the selection and the receiver
 * that the other methods use. A choice goes to the opener's callback if there is one, and
 * otherwise to the line-up host or the player's resource data. The host is looked up anew at each
 * use instead of being stored, so it may be missing at any of them.
 */
#include "roster/screens/collection/LineupPicker.h"

#include "engine/scene/RectTransform.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "profile/PlayerInfoScript.h"
#include "roster/LineupHost.h"
#include "roster/tiles/WrestlerTileScript.h"
#include "roster/tiles/cards/CharacterBladeScript.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/overlays/ToastController.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/ScreenInfo.h"

COMPONENT(LineupPicker);

namespace {

using Mode = RosterMenuMode;
using Wrestlers = std::vector<WrestlerPtr>;

/// So many cards fit side by side at their full size, with the "vs" between them.
constexpr float cardsAtFullSize = 4.3f;

// Tells a missing parameter from one with a plain value, such as no slot from slot 0.
template <class T>
std::optional<T> Find(const ScreenInfo& info, std::string_view key) {
    return info.KeyExists(key) ? std::optional(info.Get<T>(key)) : std::nullopt;
}

void Refuse(const WrestlerItem& wrestler) {
    SimplePopupController::PlayErrorSound();
    if (wrestler.InFightCard) ToastController::ShowRosterLockFC();
}

}  // namespace

void LineupPicker::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, cards, ownCards, opponentCards, cardTemplate);
}

void LineupPicker::Begin(const ScreenInfo& info) {
    using Ids = std::vector<std::string>;
    const LineupHost* host = LineupHost::Find();
    // A missing or unknown mode falls back to Inventory.
    rules = {.mode = ParseEnum<Mode>(info.TryGet<std::string>("Mode")).value_or(Mode::Inventory),
             .isFeudOpen = host && host->GetMatchMode() == MatchMode::FF};
    if (rules.IsPicking()) {
        const bool hasSeveral = info.KeyExists("RequiredSSMulti");
        rules.SetRequirements(hasSeveral ? info.Get<Ids>("RequiredSSMulti")
                                         : Ids{info.TryGet<std::string>("RequiredSS")});
    }
    onlyThese = info.TryGet<Wrestlers>("wrestlers");
    assigned = info.TryGet<Wrestlers>("AssignedSS");
    const auto currentId = info.TryGet<std::string>("Current");
    rules.teamMates = assigned;
    // The current wrestler is no team mate of the one who is picked, but he stays in `assigned`,
    // so Mark still checks his tile.
    std::erase_if(rules.teamMates, [&](const WrestlerPtr& member) { return member->Form->ID == currentId; });
    selectedIds = info.TryGet<Ids>("currentList");
    selectedIds.push_back(currentId);
    selector = Find<Callback<WrestlerPtr>>(info, "wrestlerSelector");
    slotIndex = Find<int>(info, "SlotIndex");
    ownCardCount = info.TryGet<int>("PlayerWrestlerCount");
    isForFightCard = info.KeyExists("fightCard");
}

bool LineupPicker::IsTagTeamMatch() const {
    return rules.IsPicking() && ownCardCount > 1;
}

void LineupPicker::ShowLineups() {
    const LineupHost* host = LineupHost::Find();
    const GameStateData& battle = GameStateData::Current();
    Wrestlers own, opponents;
    if (rules.mode == Mode::PVP_OffenseSelect && host) {
        own = host->GetLineup();
        opponents = host->GetOpponents();
    } else if (rules.mode == Mode::WrestlerSelect && !isForFightCard && !(host && host->IsFightCardHub())) {
        own.assign(battle.PlayerWrestlers.begin(), battle.PlayerWrestlers.end());
        opponents.assign(battle.OpponentWrestlers.begin(), battle.OpponentWrestlers.end());
    }
    // Only the opponents lose their empty slots; a null among the player's own still gets a card.
    std::erase(opponents, nullptr);
    GetObject().SetActive(!opponents.empty());
    if (opponents.empty()) return;

    // Fills the line-up up with null, or cuts it, so that there is a card for each slot that the
    // opener announced.
    own.resize(std::max(ownCardCount, 0));
    ownCards->DestroyChildren();
    opponentCards->DestroyChildren();
    for (int slot = 0; slot < std::ssize(own); ++slot) AddCard(own[slot], false, slot);
    for (int slot = 0; slot < std::ssize(opponents); ++slot) AddCard(opponents[slot], true, slot);
    // Three against three makes 4.3 / 6, a scale of about 0.72, while two against two would give
    // 1.075 and is held at 1. There is at least one opponent here, so the divisor is never 0.
    const float scale = std::min(cardsAtFullSize / (own.size() + opponents.size()), 1.0f);
    cards->GetTransform().SetLocalScale({scale, scale, 1});
    GetRect().SetSizeDelta({0, cards->GetRect().GetSize().y * scale});
}

void LineupPicker::AddCard(const WrestlerPtr& wrestler, bool isOpponent, int slot) {
    const Ref<CharacterBladeScript> card = cardTemplate.Instantiate(isOpponent ? opponentCards : ownCards);
    card->Populate(wrestler, isOpponent, slot);
    card->onClickRPS = {card.Get(), &CharacterBladeScript::ShowRPSPopup};
    if (!isOpponent) card->RecolorFrame(card->heroColor);
}

void LineupPicker::Mark(WrestlerTileScript& tile) const {
    tile.SetSelected(selectedIds);
    tile.SetChecked(std::ranges::count(assigned, tile.Wrestler) > 0);
}

bool LineupPicker::Pick(const WrestlerPtr& wrestler, bool isLocked) {
    LineupHost* host = LineupHost::Find();
    // With a selector, only that must still be callable and the host may be missing; without one,
    // the host is needed.
    if (selector ? !*selector : !host) {
        SimplePopupController::PlayErrorSound();
        return true;
    }
    if (isLocked) {
        Refuse(*wrestler);
        return false;
    }
    if (selector) {
        (*selector)(wrestler);
        return true;
    }
    const int slot = slotIndex.value_or(host->GetSelectedSlot());
    // In these two modes the host gets the wrestler without a check of the slot's requirement
    // here; in the others he must meet it first.
    if (rules.mode == Mode::PVP_DefenseSelect || rules.mode == Mode::PVP_OffenseSelect) {
        host->Place(wrestler, slot);
    } else if (CanHeFightThisMatch(*wrestler, host->GetSlotRequirement(slot))) {
        GRResourceData::Current().SetCurrentWrestler(wrestler, slot);
    } else {
        Refuse(*wrestler);
        // False tells the caller that the picker isn't done, so the player can choose someone
        // else.
        return false;
    }
    host->OnLineupChanged();
    return true;
}
