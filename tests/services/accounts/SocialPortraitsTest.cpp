#include "services/accounts/SocialPortraits.h"

#include "resources/loading/QelResourceManager.h"
#include "support/SceneTest.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct Viewer : Component {
    void Ask(const std::string& name) {
        SocialPortraits::Instance()->Load(name, {this, [this, name](SpritePtr) { seen.push_back(name); }});
    }

    std::vector<std::string> seen;
};
COMPONENT(Viewer);

class SocialPortraitsTest : public SceneTest {};

TEST_F(SocialPortraitsTest, StoppedLoadsLeaveTheirPlacesToOthers) {
    Viewer& viewer = *SceneObject::Create("Viewer")->AddComponent<Viewer>();
    for (const char* name : {"doris", "marvin", "lou"}) viewer.Ask(name);
    QelResourceManager::Instance()->ForceStopAllResourceRoutines(false);
    RunSeconds(1);
    EXPECT_THAT(viewer.seen, IsEmpty());

    viewer.Ask("computer");
    EXPECT_TRUE(RunUntil([&] { return !viewer.seen.empty(); }));
    viewer.Ask("computer");
    EXPECT_THAT(viewer.seen, ElementsAre("computer", "computer")) << "a portrait that is kept comes at once";
}

}  // namespace
