#include "core/params/MiscParams.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/templates/TemplateRef.h"
#include "engine/text/Label.h"
#include "inventory/BoostController.h"
#include "inventory/ConsumableSelectionManager.h"
#include "inventory/tables/ConsumableData.h"
#include "inventory/tiles/ConsumableTileScript.h"
#include "inventory/tiles/ItemTileScript.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/GRPVEProgressionData.h"
#include "modes/pve/QuestScreens.h"
#include "modes/pve/screens/prematch/QuestPrepScreen.h"
#include "modes/pve/tables/QuestData.h"
#include "modes/pve/tiles/DifficultyStrip.h"
#include "modes/pve/tiles/FaceOff.h"
#include "profile/inventory/GRResourceData.h"
#include "roster/tiles/cards/CharacterBladeScript.h"
#include "roster/tiles/info/BattleSuperstarInfoPopupController.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/EraAndStableData.h"
#include "superstars/tables/RPSData.h"
#include "ui/framework/menus/StackBubble.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/parts/CountUp.h"

namespace {

constexpr float cardGap = 18;
constexpr float revealSeconds = 0.25f;
constexpr float earnedAlpha = 0.5f;

std::string DescribeClass(const WrestlerItem& wrestler) {
    const EraAndStableData* data = wrestler.Form->GetClassData();
    return data ? QelLocalization::Get(data->Name) : "";
}

/// How the player's class gets on with the opponent's.
std::string DescribePairing(const WrestlerItem& own, const WrestlerItem& other) {
    const auto describe = [](const char* key, const WrestlerItem& winner, const WrestlerItem& loser) {
        const auto bonus = static_cast<int>(RPSDataManager::Instance().GetRPSBonus(winner.Form->GetClassData()->ID));
        return FillText(key, {DescribeClass(winner), DescribeClass(loser), bonus});
    };
    if (RPS::IsStrongAgainst(*own.Form, *other.Form)) return describe("!!PRE_MATCH_STRONGER", own, other);
    if (RPS::IsStrongAgainst(*other.Form, *own.Form)) return describe("!!PRE_MATCH_WEAKER", other, own);
    return DescribeClass(own);
}

/// One side's cards, its talent and its boosts. The cards shrink until they fit. A lone wrestler leaves room for his
/// name, and for what his class means in this fight.
class LineupRow : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, isOpponent, grid, bladeTemplate, talent, boostBadge, popupParent, loneInfo, loneName, loneClass);
        ACTIONS(f, ShowSSInfo);
    }

    void CreateBlades(int count) {
        grid->GetObject().DestroyChildren();
        blades.clear();
        for (int slot = 0; slot < count; ++slot) {
            const Ref<CharacterBladeScript> blade = blades.emplace_back(bladeTemplate.Instantiate(grid->GetObject()));
            const Vec2 size = blade->GetRect().GetSize();
            const float step = size.x + cardGap;
            const float width = count * step - cardGap;
            const float scale = std::min(grid->GetSize().x / width, grid->GetSize().y / size.y);
            // The player's cards begin at the left end of their panel, and the opponents' finish at the right end.
            const float shift = (grid->GetSize().x - width * scale) / (isOpponent ? 2 : -2);
            blade->GetTransform().SetLocalScale(Vec3(scale));
            blade->GetRect().SetAnchoredPosition({(slot - (count - 1) / 2.0f) * step * scale + shift, 0});
            blade->onClickRPS = {blade.Get(), &CharacterBladeScript::ShowRPSPopup};
            if (isOpponent) blade->onClickBlade = {this, [this, slot] { ShowSSInfo(slot); }};
        }
    }

    void Show(std::span<const WrestlerPtr> team, std::span<const WrestlerPtr> otherSide) {
        const PlayerType side = isOpponent ? PlayerType::Opponent : PlayerType::User;
        int boosts = 0;
        for (int slot = 0; slot < std::ssize(blades); ++slot) {
            CharacterBladeScript& blade = *blades[slot];
            const bool isNew = blade.Wrestler != team[slot];
            blade.Populate(team[slot], isOpponent, slot);
            if (!isOpponent) blade.ShowRPSBuffAndNerf(otherSide);
            if (isNew) blade.StaggerReveal(0, revealSeconds, slot, blades.size());
            if (team[slot]) boosts += BoostController::Instance()->GetBoostCountOfWrestler(side, *team[slot]);
        }
        ShowLone(team, otherSide);
        talent->CountTo(GRResourceData::SumTalent(team));
        boostBadge->SetCount(isOpponent ? 0 : boosts);
    }

private:
    void ShowLone(std::span<const WrestlerPtr> team, std::span<const WrestlerPtr> otherSide) {
        const WrestlerPtr lone = team.size() == 1 ? team.front() : nullptr;
        loneInfo->SetActive(lone != nullptr);
        if (!lone) return;
        const bool isDuel = !isOpponent && otherSide.size() == 1 && otherSide.front();
        loneName->SetText(lone->Form->Name());
        loneClass->SetText(isDuel ? DescribePairing(*lone, *otherSide.front()) : DescribeClass(*lone));
    }

    /// Starts at the first wrestler from that slot on.
    void ShowSSInfo(int slot) {
        std::vector<WrestlerPtr> wrestlers;
        std::vector<Vec3> positions;
        for (const Ref<CharacterBladeScript>& blade : blades) {
            wrestlers.push_back(blade->Wrestler);
            positions.push_back(blade->GetTransform().GetPosition());
        }
        while (slot < std::ssize(wrestlers) && !wrestlers[slot]) ++slot;
        if (slot == std::ssize(wrestlers)) return;
        auto& popup = UITemplates::RequireTemplateComponent<BattleSuperstarInfoPopupController>("frontEnd_ssinfopopup");
        Instantiate(popup, popupParent)->ShowList(wrestlers, positions, isOpponent, slot, false);
    }

    bool isOpponent = false;
    Ref<RectTransform> grid;
    TemplateRef<CharacterBladeScript> bladeTemplate;
    Ref<CountUp> talent;
    Ref<StackBubbleSpawner> boostBadge;
    Ref<SceneObject> popupParent, loneInfo;
    Ref<Label> loneName, loneClass;
    std::vector<Ref<CharacterBladeScript>> blades;
};

/// The screen before a quest: the two leads face to face, both line-ups as cards, the prizes and the consumables.
class PVEPrepScreenController : public QuestPrepScreen {
public:
    void Describe(Fields& f) override {
        QuestPrepScreen::Describe(f);
        FIELDS(f, faceOff, strip, playerRow, opponentRow, opponentTitle, SSInfo_Attach, consumableTiles);
        FIELDS(f, Label_Reward, oneTimeSlot, oneTimeFade, oneTimeTile, earnedCheck, lootSlots, lootTiles);
        ACTIONS(f, OnClickShowRewards);
    }

    void Back() override {
        const auto popup = SSInfo_Attach->GetComponentInChildren<BattleSuperstarInfoPopupController>();
        popup ? popup->HideAndDestroy() : QuestPrepScreen::Back();
    }

private:
    void ShowQuest() override {
        faceOff->ShowArena(Quest->BattleBG);
        strip->ShowQuest(*Quest);
        const size_t waves = Quest->GetWaves().size();
        opponentTitle->SetText(FillText(waves > 1 ? "!!PRE_MATCH_FIRST_WAVE" : "!!PRE_MATCH_OPPONENTS", {waves}));
        playerRow->CreateBlades(rules.teamSize);
        opponentRow->CreateBlades(GetOpponents().size());
        ShowRewards();
    }

    int GetStars() const { return Campaign::Progress().GetQuestStarCount(Quest->Difficulty, Quest); }

    void ShowRewards() {
        Label_Reward->SetTemplateText(rules.mode == MatchMode::FC ? "!!FC_REWARD" : "!!PRE_MATCH_PRIZES");
        const std::optional<RewardEntry> prize = QuestScreens::GetGuaranteedReward(*Quest);
        oneTimeSlot->SetActive(prize.has_value());
        if (prize) oneTimeTile->Populate(*prize, ItemNumberOrientation::Overlapping);
        earnedCheck->SetActive(GetStars() > 0);
        oneTimeFade->SetAlpha(GetStars() > 0 ? earnedAlpha : 1);

        const std::vector<RewardEntry> loot = QuestScreens::GetTopLoot(*Quest);
        for (size_t slot = 0; slot < lootSlots.size(); ++slot) {
            lootSlots[slot]->SetActive(slot < loot.size());
            if (slot < loot.size()) lootTiles[slot]->Populate(loot[slot], ItemNumberOrientation::Overlapping);
        }
    }

    void ShowLineups() override {
        const std::vector<WrestlerPtr> opponents = GetOpponents();
        playerRow->Show(GetTeam(), opponents);
        opponentRow->Show(opponents, GetTeam());
        const auto lead = std::ranges::find_if(GetTeam(), [](const WrestlerPtr& member) { return member != nullptr; });
        faceOff->Show(lead != GetTeam().end() ? *lead : nullptr, opponents.empty() ? nullptr : opponents.front());
        for (size_t slot = 0; slot < consumableTiles.size(); ++slot) {
            const std::string id = ConsumableSelectionManager::GetSelectedId(slot);
            consumableTiles[slot]->Populate(ConsumableDataManager::Instance().GetData(id, AllowNull),
                                            ConsumableTileMode::PrepDisplay);
        }
        StartTutorials();
    }

    void StartTutorials() const {
        ITutorial& tutorial = Neighbour<ITutorial>();
        const bool knowsMatchInfo = tutorial.IsBlockComplete("Backstage1_2") && tutorial.IsBlockComplete("Backstage1");
        if (!tutorial.IsFTUEComplete() && !knowsMatchInfo)
            tutorial.StartTutorialIfPrevStateComplete("Backstage1_stadium");
        const bool needsRepair = std::ranges::any_of(GetTeam(), [](const WrestlerPtr& member) {
            return member &&
                   member->HP() - member->GetCurrentHP() > MiscParams::BattlePrepHealthWarning() * member->HP();
        });
        if (needsRepair && rules.mode == MatchMode::PVE && !tutorial.IsBlockComplete("Meta_v2_Repair"))
            tutorial.StartTutorialBlock("Meta_v2_Repair", false);
    }

    void OnClickShowRewards() { QuestScreens::OpenLootInfo(*Quest, LootInfoMode::LOOT); }

    Ref<FaceOff> faceOff;
    Ref<DifficultyStrip> strip;
    Ref<LineupRow> playerRow, opponentRow;
    Ref<Label> opponentTitle, Label_Reward;
    Ref<SceneObject> SSInfo_Attach, oneTimeSlot, earnedCheck;
    Ref<CanvasGroup> oneTimeFade;
    Ref<ItemTileScript> oneTimeTile;
    std::vector<Ref<SceneObject>> lootSlots;
    std::vector<Ref<ItemTileScript>> lootTiles;
    std::vector<Ref<ConsumableTileScript>> consumableTiles;
};

}  // namespace

COMPONENT(LineupRow);
SCREEN("frontEnd_event", PVEPrepScreenController, QuestPrepScreen::MakeSample);
