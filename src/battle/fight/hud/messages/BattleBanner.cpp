/*
 * Plays a banner's whole motion from two numbers, its age and the age at which it leaves. `Show`
 * resets both and switches the body on, `OnFrame` derives opacity and place from them, and the
 * body's active state tells whether the banner is still there.
 */
#include "battle/fight/hud/messages/BattleBanner.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "ui/framework/screens/OptionalFields.h"

COMPONENT(BattleBanner);
MAY_BE_LEFT_OUT(BattleBanner, detail, picture);

namespace {

constexpr float introSeconds = 0.18f;
constexpr float outroSeconds = 0.14f;

}  // namespace

void BattleBanner::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, body, ground, title, detail, picture, playerGround, opponentGround, slide);
}

void BattleBanner::Show(const Content& content, bool isForPlayer, float seconds) {
    title->SetText(content.title);
    if (detail) {
        detail->SetText(content.detail);
        detail->GetObject().SetActive(!content.detail.empty());
    }
    if (picture) {
        picture->SetSprite(content.picture);
        picture->GetObject().SetActive(content.picture != nullptr);
    }
    ground->SetSprite(isForPlayer ? playerGround : opponentGround);
    direction = isForPlayer ? 1 : -1;
    age = 0;
    stay = seconds;
    body->SetAlpha(0);
    body->GetObject().SetActive(true);
}

void BattleBanner::Hide() {
    // The minimum keeps a fade that is under way from starting again.
    stay = std::min(stay, age);
}

bool BattleBanner::IsGone() const {
    return !body->GetObject().IsActiveSelf();
}

void BattleBanner::OnFrame() {
    if (IsGone()) return;
    age += World::GetClock().GetFrameTime();
    const float toCome = 1 - std::min(age / introSeconds, 1.f);
    // An infinite `stay` makes this minus infinity, which clamps to 0, so the banner remains until
    // `Hide`.
    const float gone = std::clamp((age - stay) / outroSeconds, 0.f, 1.f);
    body->SetAlpha((1 - toCome * toCome * toCome) * (1 - gone));
    // For the player's side it runs from `-slide` to 0, then drifts on to a third of `slide` on
    // the right.
    body->GetRect().SetAnchoredPosition({direction * slide * (gone * gone / 3 - toCome * toCome), 0});
    if (gone == 1) body->GetObject().SetActive(false);
}
