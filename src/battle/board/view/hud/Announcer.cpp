#include "battle/board/view/hud/Announcer.h"

#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "resources/audio/QelSoundPlayer.h"

COMPONENT(Announcer);

namespace {

constexpr float slideSeconds = 0.2f;

/// From 1 at the edge of its time to 0 when it stands.
float GetWayOut(float secondsFromEdge) {
    return std::pow(std::max(1 - secondsFromEdge / slideSeconds, 0.f), 3.f);
}

}  // namespace

void Announcer::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, strap, words, sound);
}

void Announcer::Announce(std::string_view textKey, float seconds) {
    Hide();
    words->SetTemplateText(textKey);
    if (const auto player = QelSoundPlayer::Instance()) player->PlayOneShot(sound);
    StartRoutine(Sweep(seconds));
}

void Announcer::Hide() {
    StopAllRoutines();
    strap->GetObject().SetActive(false);
}

Routine Announcer::Sweep(float seconds) {
    strap->GetObject().SetActive(true);
    for (float time = 0; time < seconds; time += World::GetClock().GetFrameTime()) {
        strap->SetAnchoredPosition({(GetWayOut(time) - GetWayOut(seconds - time)) * strap->GetSize().x, 0});
        co_await NextFrame();
    }
    strap->GetObject().SetActive(false);
}
