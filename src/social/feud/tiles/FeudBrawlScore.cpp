#include "battle/GameStateData.h"
#include "engine/templates/Fields.h"
#include "social/feud/FactionFeudManager.h"
#include "social/feud/FeudMatch.h"
#include "social/feud/tiles/FeudScoreTiles.h"

namespace {

/// How the brawl stands, side by side. The victory in one of its fights shows it, unless that came too late.
class FeudBrawlScore : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, sides, ownSide, rivalSide, tooLate);
    }

    void OnEnable() override {
        FactionFeudManager::Instance()->changed.Connect(this, &FeudBrawlScore::Refresh);
        Refresh();
    }

private:
    /// After the end of the brawl, the last score stays.
    void Refresh() {
        const auto* match = dynamic_cast<const FeudMatch*>(&GameStateData::Current().GetKind());
        tooLate->SetActive(match && match->IsTooLate());
        if (tooLate->IsActiveSelf()) return sides->SetActive(false);
        const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
        if (!feuds->GetTeam() || !feuds->GetOpponentTeam()) return;
        sides->SetActive(true);
        ownSide->Show(*feuds->GetTeam());
        rivalSide->Show(*feuds->GetOpponentTeam());
    }

    Ref<SceneObject> sides, tooLate;
    Ref<FeudSideScore> ownSide, rivalSide;
};

}  // namespace

COMPONENT(FeudBrawlScore);
