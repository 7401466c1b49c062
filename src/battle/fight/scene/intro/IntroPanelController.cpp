#include "battle/fight/scene/intro/IntroPanelController.h"

#include "battle/fight/scene/WrestlerQuip.h"
#include "battle/fight/scene/intro/WrestlerIntroController.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "resources/audio/SoundEffect.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/EraAndStableData.h"
#include "superstars/tables/lineups/WrestlerLinksData.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

/// A pair that is joined by a link of its own goes by its name. Any other team has none.
std::string FindTeamName(std::span<const Entrant> team) {
    if (team.size() != 2 || !team[0].wrestler || !team[1].wrestler) return {};
    const std::string& leader = team[0].wrestler->Form->SSGroupID;
    const std::string& partner = team[1].wrestler->Form->SSGroupID;
    const WrestlerLinksData* link = WrestlerLinksDataManager::Instance().Find(
        [&](const WrestlerLinksData& row) { return leader != partner && row.Names(leader) && row.Names(partner); });
    const EraAndStableData* row = link ? EraAndStableDataManager::Instance().GetData(link->LinkID, AllowNull) : nullptr;
    return row ? row->Name : "";
}

}  // namespace

/// One side's half of the intro panel.
class IntroNamePlate : public Component {
public:
    Ref<WrestlerIntroController> stage;
    Ref<UITweenController> showTween;

    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, stage, showTween, wrestlerName, title, partners, quip, glow);
    }

    void Setup(PlayerType side, std::span<const Entrant> team) {
        if (team.empty()) return;
        stage->Init(side, team);
        wrestlerName->SetText(team.front().name);
        glow->SetColor(team.front().color);
        if (const auto& leader = team.front().wrestler) quip->Say(leader->Form->SSGroup->dialogueIntro);
        std::string names;
        for (const Entrant& partner : team.subspan(1))
            names += fmt::format("{}& {}", names.empty() ? "" : " ", partner.name);
        const std::string teamName = FindTeamName(team);
        title->SetText(teamName.empty() ? team.front().title : teamName);
        partners->SetText(names);
        partners->GetObject().SetActive(!names.empty());
    }

private:
    Ref<Label> wrestlerName;
    Ref<Label> title;
    Ref<Label> partners;
    Ref<WrestlerQuip> quip;
    /// It takes the first wrestler's class colour.
    Ref<Graphic> glow;
};
COMPONENT(IntroNamePlate);
COMPONENT(IntroPanelController);

void IntroPanelController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, plates, versusTween, hideTween, CrowdStartSound, ForceInterval);
}

Routine IntroPanelController::PlayWrestlerEntranceSequence(Teams teams) {
    for (size_t side = 0; side < plates.size(); ++side) plates[side]->Setup(ToPlayerType(side), teams[side]);
    show = StartRoutine(IntroSequence());
    co_await EndOf(show);
    co_await hideTween->PlayAndWait();
}

Routine IntroPanelController::IntroSequence() {
    co_await Until([this] { return plates[0]->stage->IsReady() && plates[1]->stage->IsReady(); });
    for (const Ref<IntroNamePlate> plate : plates) {
        if (plate != plates.front()) co_await versusTween->PlayAndWait();
        PlaySoundEffect(CrowdStartSound);
        plate->showTween->Play();
        co_await plate->stage->PlayWrestlerAnims();
    }
    co_await Seconds(ForceInterval);
}
