#include "core/platform/Platform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"

namespace {

/// Shows how many frames the last second had, how long its longest took, and the memory in use.
class FrameReadout : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, readout);
    }

    void OnEnable() override {
        frames = 0;
        seconds = longest = 0;
    }

    void OnFrame() override {
        const float frameTime = World::GetClock().GetRealFrameTime();
        ++frames;
        seconds += frameTime;
        longest = std::max(longest, frameTime);
        if (seconds < 1) return;
        readout->SetText(fmt::format("{:.2f}fps  longest {:.0f} ms  {} MB", frames / seconds, longest * 1000,
                                     Platform::GetMemoryInUse() >> 20));
        OnEnable();
    }

private:
    Ref<Label> readout;
    int frames = 0;
    float seconds = 0;
    float longest = 0;
};
COMPONENT(FrameReadout);

}  // namespace
