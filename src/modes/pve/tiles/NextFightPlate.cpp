/*
 * Puts the campaign's next match on a plate for the home screen, with the match name and the
 * opponent's portrait. Both are filled on the first frame and again each time home raises its
 * focus event. Without a home controller there is no such event, and the plate is filled just
 * once.
 */
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "frontend/home/MainMenuController.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/QuestScreens.h"
#include "modes/pve/tables/QuestData.h"
#include "modes/pve/tables/QuestLoadoutData.h"
#include "roster/tiles/Portraits.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

/// The way to the campaign from home. It shows who waits for the player in his next fight.
class NextFightPlate : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, portrait, fightName);
    }

    void OnFirstFrame() override {
        if (const auto home = MainMenuController::Instance())
            home->OnFocusChangeToMainMenu.Connect(this, &NextFightPlate::ShowNextFight);
        ShowNextFight();
    }

private:
    void ShowNextFight() {
        const QuestData* quest = Campaign::FindNextMatch();
        // With no next match the plate keeps what it last showed.
        if (!quest) return;
        fightName->SetText(QuestScreens::GetMatchNameWithDifficulty(*quest));
        // A quest without a set loadout changes the name but leaves the portrait as it was.
        if (const QuestLoadoutData* opponent = quest->GetSetLoadout())
            ShowPortrait(portrait, *opponent->BuildOpponentWrestler());
    }

    Ref<Image> portrait;
    Ref<Label> fightName;
};
COMPONENT(NextFightPlate);

}  // namespace
