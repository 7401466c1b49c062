#include "engine/templates/Fields.h"
#include "social/feud/FactionFeudManager.h"
#include "social/feud/tiles/FeudScoreTiles.h"

namespace {

/// How the brawl stands, side by side. The victory in one of its fights shows it.
class FeudBrawlScore : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, sides, ownSide, rivalSide);
    }

    void OnEnable() override {
        FactionFeudManager::Instance()->changed.Connect(this, &FeudBrawlScore::Refresh);
        Refresh();
    }

private:
    /// After the end of the brawl, the last score stays.
    void Refresh() {
        const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
        if (!feuds->GetTeam() || !feuds->GetOpponentTeam()) return;
        sides->SetActive(true);
        ownSide->Show(*feuds->GetTeam());
        rivalSide->Show(*feuds->GetOpponentTeam());
    }

    Ref<SceneObject> sides;
    Ref<FeudSideScore> ownSide, rivalSide;
};

}  // namespace

COMPONENT(FeudBrawlScore);
