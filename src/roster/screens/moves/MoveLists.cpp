// A wrestler's moves as a list, on a screen and on a tab, and the popup about one of them.

#include <algorithm>

#include "battle/rules/tables/AbilityData.h"
#include "core/params/MiscParams.h"
#include "core/text/FillText.h"
#include "engine/canvas/Image.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Plate.h"
#include "icons/SharedSpritesHolder.h"
#include "icons/SharedSpritesHolderDW.h"
#include "loot/bags/GrabBagPopup.h"
#include "loot/tables/GrabBagData.h"
#include "profile/SamplePlayer.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/rules/MoveSlots.h"
#include "resources/loading/ShowPicture.h"
#include "roster/UpgradeRequests.h"
#include "roster/rules/MoveRules.h"
#include "roster/screens/WrestlerTab.h"
#include "roster/tiles/WrestlerTileScript.h"
#include "roster/tiles/moves/MoveInfoTileScript.h"
#include "superstars/rules/moves/AbilityItem.h"
#include "superstars/tables/PosterData.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/overlays/ToolTip.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// The full screen lists the moves of all promotions up to this rarity.
constexpr int listedRarity = 5;

// A click on a locked move does nothing. Otherwise the whole cell travels under "moveTile", the
// key that the popup's PushRoutine tries first.
void OpenDetails(const MoveTileCell& cell) {
    if (cell.unlocked)
        UIManager::Instance()->QueuePush("frontEnd_roster_move_upgrade", ScreenInfo().Add("moveTile", cell));
}

// Splits the moves into two sections of the same list: first the filled slots of the wrestler's
// set, then what MoveRules returns up to the given rarity. Every cell carries the wrestler and the
// click handler, so a tile needs nothing else to open the popup.
void ListMoves(TileList& list, const WrestlerPtr& wrestler, int upToRarity) {
    const Callback<const MoveTileCell&> onClick(&list, OpenDetails);
    std::vector<MoveTileCell> equipped;
    std::vector<MoveTileCell> others;
    for (const AbilityPtr& move : wrestler->moves.AbilitySet) {
        // A slot of the set may be empty, and such a slot gets no tile.
        if (move) equipped.push_back({.wrestler = wrestler, .ability = move, .onClick = onClick});
    }
    for (const auto& other : MoveRules::GetOtherMoves(*wrestler, upToRarity)) {
        // Locked moves are listed too. The cell takes along whether the move is unlocked and at
        // which rarity that happens, and OpenDetails relies on the first of these.
        others.push_back({.wrestler = wrestler,
                          .ability = other.ability,
                          .unlocked = other.unlocked,
                          .ability_unlock_level = other.unlock_rarity,
                          .onClick = onClick});
    }
    const auto fill = [](MoveInfoTileScript& tile, const MoveTileCell& cell) { tile.Populate(cell); };
    list.Show<MoveInfoTileScript>(equipped, fill, {.title = "!!MOVES_EQUIPPED"});
    list.Add<MoveInfoTileScript>(others, fill, {.title = "!!MOVES_LIST"});
}

/// All moves of the wrestler "wrestler", below his portrait.
class RosterSuperstarMoveController : public UIScreen {
public:
    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, list, wrestlerTile, wrestlerName, subtitle);
    }

    Routine PushRoutine(ScreenInfo info) override {
        wrestler = info.Get<WrestlerPtr>("wrestler");
        // The wrestler must be set before this call, and the tiles are filled before the base
        // class begins its own push.
        Populate();
        co_await UIScreen::PushRoutine(info);
    }

    // Lists the moves again each time the screen gets the focus, because the popup opened from
    // here can swap one of them and close.
    void OnFocus() override {
        Populate();
        UIScreen::OnFocus();
    }

private:
    void Populate() {
        // The mode is set first, so that it already applies when the tile is populated.
        wrestlerTile->TileMode = WrestlerTileMode::MoveMain;
        wrestlerTile->Populate(wrestler);
        wrestlerName->SetText(wrestler->Form->Name());
        subtitle->SetText(wrestler->Form->SSGroup->Title);
        subtitle->SetColor(GetGemColorForText(wrestler->Form->GetCharacterClass()));
        ListMoves(*list, wrestler, listedRarity);
    }

    Ref<TileList> list;
    Ref<WrestlerTileScript> wrestlerTile;
    Ref<Label> wrestlerName, subtitle;
    WrestlerPtr wrestler;
};

/// The same list as a page for the hub.
class RosterSuperstarMoveController_TabScreen : public WrestlerTab {
public:
    void Describe(Fields& f) override {
        WrestlerTab::Describe(f);
        FIELDS(f, list);
    }

private:
    // Shares ListMoves with the full screen but takes its rarity limit from the parameters instead
    // of listedRarity.
    void Refresh() override { ListMoves(*list, wrestler, MiscParams::AbilityRevealRarityMax()); }

    Ref<TileList> list;
};

/// About one move, which is given as the cell "moveTile" or as "wrestler" and "ability". A move that is not equipped
/// can take the place of another from here.
class RosterSuperstarMoveUpgradeController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, moveInfoTile, poster, colorIcon, btnEquip, bagButton);
        ACTIONS(f, OnClickPoster, OnClickColor, OnClickUpgradeInfo, OnClickEquip, OnClickBag);
    }

    Routine PushRoutine(ScreenInfo info) override {
        cell = info.TryGet<MoveTileCell>("moveTile");
        // A cell without an ability means that none was passed, so both single values are read
        // instead. The other members of the new cell keep their defaults until the lines below.
        if (!cell.ability)
            cell = {.wrestler = info.Get<WrestlerPtr>("wrestler"), .ability = info.Get<AbilityPtr>("ability")};
        cell.showMaxLevel = true;
        // A cell from the list still carries OpenDetails. Without this, a click on the tile inside
        // the popup would queue the same popup again.
        cell.onClick = {};
        Populate();
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    void Populate() {
        moveInfoTile->Populate(cell);
        colorIcon->SetSprite(SharedSpritesHolderDW::Instance()->GetGemSprite(cell.ability->Form->CostType));
        // Without a poster row for this wrestler the picture is left as it is.
        if (const PosterData* row = PosterDataManager::Instance().GetPosterBySSGroupId(cell.wrestler->Form->SSGroupID))
            ShowPicture(row->PortraitTexture, poster);

        const bool isEquipped = MoveSlots::IsCardEquiped(cell.wrestler->moves, cell.ability);
        // Ownership decides whether the button is seen at all. Whether it can be pressed is a
        // separate matter: the move must not be equipped yet and the wrestler must have unlocked
        // it. The caption tells only whether the move is equipped, so a locked move reads like one
        // that could be equipped.
        btnEquip->GetObject().SetActive(cell.wrestler->IsPlayerOwned());
        btnEquip->SetInteractable(!isEquipped && cell.wrestler->IsInnateCardUnlocked(*cell.ability));
        btnEquip->GetComponentInChildren<Plate>()->SetCaption(isEquipped ? "!!BTN_EQUIPPED" : "!!BTN_EQUIP");
        // Uses the same search as OnClickBag, so the button is there only when a click has a bag
        // to offer.
        bagButton->SetActive(FindTokenBag() != nullptr);
    }

    /// The bag with tokens for the move's colour, or null.
    const GrabBagData* FindTokenBag() const {
        const auto& bagIds = MiscParams::GrabBagID_TP_Upsell();
        const int color = SharedSpritesHolder::GetGemTypeIndex(cell.ability->Form->CostType);
        // Colours beyond the end of the list share one fallback id. With four ids, index 3 takes
        // the last of them and index 4 takes the fallback. The size is compared as a signed
        // number, like the index.
        const std::string id = color < std::ssize(bagIds) ? bagIds[color] : MiscParams::NoTP_SellItem_ID();
        // An id without data gives null here, which callers take to mean that there is nothing to
        // offer.
        return GrabBagDataManager::Instance().GetData(id, AllowNull);
    }

    void OnClickPoster(Ref<SceneObject> tile) { ToolTip::Explain(*tile, "!!MOVE_POSTER_TIP"); }
    void OnClickColor(Ref<SceneObject> tile) { ToolTip::Explain(*tile, "!!MOVE_COLOR_POSTER_TIP"); }

    void OnClickUpgradeInfo(Ref<SceneObject> tile) {
        // Below the highest level the click only explains upgrading. At the highest level the
        // player gets a message with the move's name and the error sound.
        if (!cell.ability->IsAtMaxLevel()) return ToolTip::Explain(*tile, "!!MOVE_UPGRADE_TIP");
        SimplePopupController::Instance()->ShowMessage("!!Err_Ability_Max_Level_Title",
                                                       FillText("!!ERR_CARD_MAX_LEVEL", {cell.ability->Form->Name}));
        SimplePopupController::PlayErrorSound();
    }

    void OnClickBag() {
        if (const GrabBagData* bag = FindTokenBag()) GrabBagPopup::ShowOffer(*bag);
    }

    // Offers one menu entry for each filled slot, and choosing one gives up that move for the one
    // in the popup.
    void OnClickEquip() {
        std::vector<NewButtonContext> entries;
        for (const AbilityPtr& move : cell.wrestler->moves.AbilitySet) {
            // The entry keeps its own copy of the pointer, since it is used long after the loop
            // has ended.
            if (move)
                entries.push_back({move->Form->Name, Callback<>(this, [this, move] { StartRoutine(Replace(move)); })});
        }
        SimplePopupController::Instance()->ShowNewContext(btnEquip->GetTransform().GetPosition(), std::move(entries));
    }

    // The move is taken by value, so it stays valid while the routine waits for the server.
    Routine Replace(AbilityPtr replaced) {
        const ServerOp op = UpgradeRequests::SwapMove(*cell.wrestler, *replaced, *cell.ability);
        co_await op->SendAndBlock();
        // After a failure the popup stays open with the same move.
        if (op->succeeded) CloseScreen();
    }

    Ref<MoveInfoTileScript> moveInfoTile;
    Ref<Image> poster, colorIcon;
    Ref<Button> btnEquip;
    Ref<SceneObject> bagButton;
    MoveTileCell cell;
};

ScreenInfo MakeListSample() {
    return ScreenInfo().Add("wrestler", MakeSamplePlayer().GetWrestler("CH_oma"));
}

// Passes the wrestler and the ability singly, so this sample takes the path in PushRoutine that
// builds the cell itself.
ScreenInfo MakeDetailsSample() {
    return MakeListSample().Add("ability", MakeSamplePlayer().GetWrestler("CH_oma")->moves.GetAbility("Move_oma_3"));
}

}  // namespace

SCREEN("frontEnd_roster_move_default", RosterSuperstarMoveController, MakeListSample);
SCREEN("frontEnd_roster_move_list_tab", RosterSuperstarMoveController_TabScreen, MakeListSample);
SCREEN("frontEnd_roster_move_upgrade", RosterSuperstarMoveUpgradeController, MakeDetailsSample);
