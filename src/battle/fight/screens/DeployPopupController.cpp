#include "battle/fight/hud/BattleHudController.h"
#include "battle/fight/hud/moves/AbilityFillTileScript.h"
#include "battle/fight/hud/moves/SampleFight.h"
#include "battle/fight/rules/FightDirector.h"
#include "battle/fight/rules/combat/FightState.h"
#include "core/text/FillText.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Plate.h"
#include "icons/SharedSpritesHolderDW.h"
#include "roster/tiles/Portraits.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

/// One wrestler on the team sheet. A tap goes to the sheet.
class DeployCharScript : public Component {
public:
    int teamIndex = 0;

    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, portrait, healthFill, classPiece, advantageMark, disadvantageMark, deployedMark, selectedMark,
               selectTween);
    }

    /// `rival` is the other side's wrestler in the ring.
    void Populate(const PlayerState& player, const PlayerState& rival, bool isDeployed) {
        teamIndex = player.teamIndex;
        ShowPortrait(portrait, *player.Wrestler);
        healthFill->SetFillAmount(static_cast<float>(player.HP) / static_cast<float>(std::max(player.MaxHP, 1)));
        classPiece->SetSprite(SharedSpritesHolderDW::Instance()->GetGemSprite(player.Wrestler->GetMainGemType()));
        const bool hasAdvantage = player.CalculateRPSMultiplier(rival) > 0;
        advantageMark->SetActive(hasAdvantage);
        disadvantageMark->SetActive(!hasAdvantage && rival.CalculateRPSMultiplier(player) > 0);
        deployedMark->SetActive(isDeployed);
    }

    void ShowSelected(bool isSelected) {
        selectedMark->SetActive(isSelected);
        if (isSelected) selectTween->Play();
    }

private:
    Ref<Image> portrait, healthFill, classPiece;
    Ref<SceneObject> advantageMark, disadvantageMark, deployedMark, selectedMark;
    Ref<UITweenController> selectTween;
};

/// The team sheet of the side "playerType" in the fight of the director "Fight": who still stands, with health and
/// moves. Its plate brings the selected wrestler into the ring, as a partner or as the player's target.
class DeployPopupController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, charTileScripts, charNameText, healthText, tileScripts, noteText, deployButton);
        ACTIONS(f, OnClickCharacter, OnClickDeploy);
    }

    Routine PushRoutine(ScreenInfo info) override {
        fight = info.Get<std::shared_ptr<FightDirector>>("Fight");
        side = info.Get<PlayerType>("playerType");
        SetTitle(IsUser() ? "!!DEPLOY_TITLE" : "!!DEPLOY_TITLE_OPPONENT");
        deployButton->GetComponentInChildren<Plate>()->SetCaption(IsUser() ? "!!DEPLOY_BUTTON" : "!!DEPLOY_CALL_OUT");
        Populate();
        co_await PopupContentScreen::PushRoutine(info);
    }

    void CloseScreen() override {
        if (hasDeployed || !Neighbour<ITutorial>().IsRestrictingTaps()) PopupContentScreen::CloseScreen();
    }

private:
    bool IsUser() const { return side == PlayerType::User; }
    const TeamInfo& GetTeam() const { return fight->GetState().teams.Get(side); }

    // The one in the ring comes last.
    void Populate() {
        const TeamInfo& team = GetTeam();
        std::vector<const PlayerState*> standing;
        for (const auto& player : team.players) {
            if (!player->Eliminated()) standing.push_back(player.get());
        }
        std::ranges::stable_partition(standing, [&](const PlayerState* player) { return player != &team.GetActive(); });
        for (size_t i = 0; i < charTileScripts.size(); ++i) {
            charTileScripts[i]->GetObject().SetActive(i < standing.size());
            if (i < standing.size())
                charTileScripts[i]->Populate(*standing[i], fight->GetActive(!side), standing[i] == &team.GetActive());
        }
        const int best = fight->GetBestTeammateIndex(side);
        SetSelectedCharacter(best >= 0 ? best : team.activeIndex);
    }

    void SetSelectedCharacter(int teamIndex) {
        selected = teamIndex;
        for (const Ref<DeployCharScript> tile : charTileScripts) {
            if (tile->GetObject().IsActiveSelf()) tile->ShowSelected(tile->teamIndex == selected);
        }
        const PlayerState& player = *GetTeam().players[selected];
        charNameText->SetText(player.Wrestler->Form->Name());
        healthText->SetText(FillText("{0}/{1}", {player.HP, player.MaxHP}));
        PopulateAbilityCards(player);

        const FightRefusal refusal = IsUser() ? fight->CanTag(selected) : fight->CanChooseTarget(selected);
        deployButton->SetInteractable(refusal == FightRefusal::None);
        noteText->SetTemplateText(Explain(refusal));
    }

    void PopulateAbilityCards(const PlayerState& player) {
        for (size_t slot = 0; slot < tileScripts.size(); ++slot) {
            const bool hasMove = slot < player.AbilitySet.size() && player.AbilitySet[slot];
            tileScripts[slot]->GetObject().SetActive(hasMove);
            if (!hasMove) continue;
            tileScripts[slot]->Init(*player.AbilitySet[slot], side, MoveMeter::Of(*player.AbilitySet[slot]));
            tileScripts[slot]->ToggleButton(false);
        }
    }

    std::string Explain(FightRefusal refusal) const {
        if (refusal == FightRefusal::None) return IsUser() ? "!!DEPLOY_NOTE" : "!!DEPLOY_NOTE_OPPONENT";
        if (refusal == FightRefusal::AlreadyInRing) return "!!DEPLOY_IN_RING";
        const std::string reason = BattleHudController::ExplainRefusedEntry(refusal, *fight);
        return reason.empty() ? "!!DEPLOY_NOT_NOW" : reason;
    }

    void OnClickCharacter(Ref<DeployCharScript> tile) { SetSelectedCharacter(tile->teamIndex); }

    void OnClickDeploy() {
        if (IsClosing()) return;
        IsUser() ? fight->Tag(selected) : fight->ChooseTarget(selected);
        hasDeployed = true;
        CloseScreen();
    }

    std::vector<Ref<DeployCharScript>> charTileScripts;
    Ref<Label> charNameText, healthText;
    std::vector<Ref<AbilityFillTileScript>> tileScripts;
    Ref<Label> noteText;
    Ref<Button> deployButton;

    std::shared_ptr<FightDirector> fight;
    PlayerType side = PlayerType::User;
    int selected = 0;
    bool hasDeployed = false;
};

ScreenInfo MakeDeploySample() {
    return ScreenInfo().Add("Fight", MakeSampleFight()).Add("playerType", PlayerType::User);
}

}  // namespace

COMPONENT(DeployCharScript);
SCREEN("battle_deploy", DeployPopupController, MakeDeploySample);
