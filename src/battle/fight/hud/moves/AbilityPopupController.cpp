#include "battle/fight/hud/moves/AbilityTrayScript.h"
#include "battle/fight/hud/moves/HUDAbilityFlyoutScript.h"
#include "battle/fight/hud/moves/MuffledSound.h"
#include "battle/fight/hud/moves/SampleFight.h"
#include "battle/fight/rules/FightDirector.h"
#include "battle/fight/rules/combat/FightState.h"
#include "core/text/FillText.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "roster/tiles/Portraits.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/WrestlerData.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

constexpr float popupMusicCutoff = 4000;
constexpr float popupEffectsCutoff = 3000;

/// The portrait with which a combatant's moves are chosen.
class CombatantChoice : public Component {
public:
    int allPlayersIndex = 0;

    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, portrait, rim, selectedMark, ownColor, rivalColor);
    }

    void Show(const PlayerState& player) {
        allPlayersIndex = player.allPlayersIndex;
        ShowPortrait(portrait, *player.Wrestler);
        portrait->SetEffect(player.Eliminated() ? PictureEffect::Grey : PictureEffect::None);
        rim->SetColor(player.Type == PlayerType::User ? ownColor : rivalColor);
    }

    void Select(bool isSelected) { selectedMark->SetActive(isSelected); }

private:
    Ref<Image> portrait, rim;
    Ref<SceneObject> selectedMark;
    Color ownColor, rivalColor;
};

/// Shows the moves of any combatant of its parameter "Fight", and lets the player use one of his wrestler in the ring.
/// It begins with the combatant "allPlayersIndex", or else with the one in the ring for the side "playerType".
class AbilityPopupController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, choiceGrid, choiceTemplate, charNameText, charTaglineText, charHealthText, plates, card, noMovesText);
        ACTIONS(f, OnClickCombatant, OnClickAbility, OnClickUseButton);
    }

    Routine PushRoutine(ScreenInfo info) override {
        fight = info.Get<std::shared_ptr<FightDirector>>("Fight");
        muffled = MuffleSound(popupMusicCutoff, popupEffectsCutoff);
        const int inRing = fight->GetActive(info.TryGet<PlayerType>("playerType")).allPlayersIndex;
        ListCombatants();
        Populate(info.KeyExists("allPlayersIndex") ? info.Get<int>("allPlayersIndex") : inRing);
        co_await PopupContentScreen::PushRoutine(info);
    }

    /// The fight may go on behind the popup, and what it shows would then be out of date.
    void OnFrame() override {
        if (fight && (fight->GetWave().wave != wave || fight->GetState().isMatchOver))
            PopupContentScreen::CloseScreen();
    }

    void OnDisable() override { muffled.Release(); }

    void Back() override { PopupContentScreen::CloseScreen(); }

    void CloseScreen() override {
        if (!Neighbour<ITutorial>().IsRestrictingTaps()) PopupContentScreen::CloseScreen();
    }

private:
    const PlayerState* FindPlayer() const {
        const std::vector<PlayerState*>& players = fight->GetState().teams.AllPlayers;
        return fight->GetWave().wave == wave && shownPlayer < std::ssize(players) ? players[shownPlayer] : nullptr;
    }

    void ListCombatants() {
        wave = fight->GetWave().wave;
        for (const PlayerState* player : fight->GetState().teams.AllPlayers) {
            choices.emplace_back(choiceTemplate.Instantiate(choiceGrid))->Show(*player);
        }
    }

    void Populate(int allPlayersIndex) {
        shownPlayer = allPlayersIndex;
        const PlayerState* player = FindPlayer();
        if (!player) return;
        for (const Ref<CombatantChoice> choice : choices) choice->Select(choice->allPlayersIndex == shownPlayer);
        charNameText->SetText(player->Wrestler->Form->Name());
        charTaglineText->SetText(player->Wrestler->Form->SSGroup->Title);
        charHealthText->SetText(player->Eliminated() ? FillText("!!BATTLE_ELIMINATED", {})
                                                     : FillText("{0}/{1}", {player->HP, player->MaxHP}));
        plates->Populate(*player);
        const auto tiles = plates->GetTiles();
        for (const Ref<AbilityFillTileScript> tile : tiles) {
            tile->SetBlocked(!player->IsAbilityEligible(*player->AbilitySet[tile->GetSlot()]));
            tile->ShowMoveLevel();
            tile->PlayIntro();
        }
        card->GetObject().SetActive(!tiles.empty());
        noMovesText->SetActive(tiles.empty());
        const auto getCharge = [](Ref<AbilityFillTileScript> tile) {
            return tile->GetMeter().size > 0 ? tile->GetMeter().GetFraction() : 0;
        };
        if (!tiles.empty()) OnClickAbility(*std::ranges::max_element(tiles, {}, getCharge));
    }

    void OnClickCombatant(Ref<CombatantChoice> choice) { Populate(choice->allPlayersIndex); }

    void OnClickAbility(Ref<AbilityFillTileScript> tile) {
        const PlayerState* player = FindPlayer();
        if (!player || IsClosing()) return;
        selectedSlot = tile->GetSlot();
        plates->Select(selectedSlot);
        card->Populate(*fight, *player, selectedSlot, tile->GetMeter());
    }

    void OnClickUseButton() {
        if (IsClosing() || FindPlayer() != &fight->GetActive(PlayerType::User)) return;
        if (fight->UseMove(selectedSlot) == FightRefusal::None) PopupContentScreen::CloseScreen();
    }

    Ref<SceneObject> choiceGrid, noMovesText;
    TemplateRef<CombatantChoice> choiceTemplate;
    Ref<Label> charNameText, charTaglineText, charHealthText;
    Ref<AbilityTrayScript> plates;
    Ref<HUDAbilityFlyoutScript> card;

    std::shared_ptr<FightDirector> fight;
    std::vector<Ref<CombatantChoice>> choices;
    int wave = 0;
    int shownPlayer = 0;
    int selectedSlot = -1;
    Hold muffled;
};

ScreenInfo MakeAbilitySample() {
    return ScreenInfo().Add("Fight", MakeSampleFight()).Add("playerType", PlayerType::User);
}

}  // namespace

COMPONENT(CombatantChoice);
SCREEN("battle_ability_popup", AbilityPopupController, MakeAbilitySample);
