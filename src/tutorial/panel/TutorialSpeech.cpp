#include "tutorial/panel/TutorialSpeech.h"

#include "battle/fight/controller/FightController.h"
#include "core/gates/FeatureSwitches.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/base/Clock.h"
#include "engine/canvas/Image.h"
#include "engine/graphics/Display.h"
#include "engine/layout/Layout.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Plate.h"
#include "profile/account/GRPlayerData.h"
#include "resources/loading/ShowPicture.h"
#include "superstars/tables/SSGroupData.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(TutorialSpeech);

using enum TutorialState::PopupLocationEnum;

namespace {

// The paper keeps off the shared bars and the title strap.
constexpr float topMargin = 142;
constexpr float footMargin = 104;
/// In a battle, `Mid` lies over the strap between ring and board, and hides neither goals nor pieces.
constexpr float strapShare = 0.126f;
/// In a fight, `Low` begins so far above the middle of the screen's lower half, where the board stands. It covers the
/// board's upper rows, but neither the wrestlers and their moves nor the line that says whose turn it is.
constexpr float upperRows = 260;
/// Between the paper and what it is about; the hand needs room too.
constexpr float clearance = 16;
constexpr float talkSeconds = 1.1f;

/// How large the words and the portrait are, usually and on a big panel.
constexpr float textSizes[]{21, 26};
constexpr float portraitSizes[]{124, 176};

}  // namespace

void TutorialSpeech::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, sheet, speaker, portrait, name, title, text, extras, continueButton, leaveButton, showTween, hideTween);
}

void TutorialSpeech::Show(const TutorialState& step) {
    const bool wasShown = std::exchange(isShown, true);
    wantedLocation = step.PopupLocation;
    nudge = static_cast<float>(step.PopupY);
    const std::string& player = GRPlayerData::Current().MultiplayerPlayerName;
    text->SetText(
        FillText(step.Text, {{"user_name", player.empty() ? QelLocalization::Get("!!LESSON_NAMELESS") : player}}));
    text->SetFontSize(textSizes[step.BigPanel]);
    speaker->GetRect().SetSize(Vec2(portraitSizes[step.BigPanel]));
    ShowSpeaker(step);
    for (const auto& extra : extras->GetChildren()) extra->SetActive(extra->GetName() == step.ID);
    continueButton->SetActive(!step.ButtonText.empty());
    continueButton->GetComponentInChildren<Plate>()->SetCaption(QelLocalization::Get(step.ButtonText));
    leaveButton->SetActive(Neighbour<ITutorial>().IsFTUEComplete() || FeatureSwitches::IsGateActive("tutorial_skip"));
    sheet->GetObject().SetActive(true);
    Layout::RebuildNow(sheet->GetObject());
    isPlaced = isPlaced && wasShown;
    talkTime = 0;
    showTween->Play();
}

void TutorialSpeech::ShowSpeaker(const TutorialState& step) {
    const SSGroupData* group = SSGroupDataManager::Instance().GetData(step.ActorGroupID, AllowNull);
    const std::string groupName = group ? group->Name : "";
    const std::string usual = group ? group->PortraitTextureBig : "";
    const std::string& picture = step.CharacterTexture.empty() ? usual : step.CharacterTexture;
    speaker->SetActive(!picture.empty());
    if (!picture.empty()) ShowPicture(picture, portrait, {.fadeInTime = 0});
    speaker->SetSiblingIndex(step.PanelReverse ? speaker->GetParent()->GetChildren().size() - 1 : 0);
    name->SetText(QelLocalization::Get(step.TextHeader.empty() ? groupName : step.TextHeader));
    title->SetText(QelLocalization::Get(step.TextSubHeader));
}

void TutorialSpeech::Hide() {
    if (std::exchange(isShown, false)) hideTween->Play();
}

void TutorialSpeech::OnLateFrame() {
    if (!isShown) return;
    const float seconds = World::GetClock().GetRealFrameTime();
    location = ChooseLocation();
    const float share = std::exchange(isPlaced, true) ? 1 - std::exp(-12 * seconds) : 1;
    sheet->SetAnchoredPosition({0, glm::mix(sheet->GetAnchoredPosition().y, FindHeight(location), share)});
    if (talkTime < talkSeconds) Talk(seconds);
}

float TutorialSpeech::FindHeight(TutorialState::PopupLocationEnum place) const {
    const float screen = Display::GetUnitSize().y;
    const float reach = (screen - sheet->GetSize().y) / 2;
    if (place == High) return reach - topMargin + nudge;
    if (place == Mid) return strapShare * screen + nudge;
    if (FightController::Instance()) return upperRows - screen / 4 - sheet->GetSize().y / 2 + nudge;
    return footMargin - reach + nudge;
}

TutorialState::PopupLocationEnum TutorialSpeech::ChooseLocation() const {
    const auto countCovered = [&](TutorialState::PopupLocationEnum candidate) {
        const Rect place{Vec2(0, FindHeight(candidate)) - sheet->GetSize() / 2.0f, sheet->GetSize()};
        // A piece grows under the finger. If the paper gave way to that, it would slide in between and take the tap.
        const float margin = isPlaced && candidate == location ? 0 : clearance;
        return std::ranges::count_if(busyPlaces,
                                     [&](const Rect& busy) { return !busy.Grow(margin).Intersect(place).IsEmpty(); });
    };
    TutorialState::PopupLocationEnum best = wantedLocation;
    for (const TutorialState::PopupLocationEnum candidate : {Low, High, Mid}) {
        if (countCovered(candidate) < countCovered(best)) best = candidate;
    }
    return best;
}

// The head nods to the first words.
void TutorialSpeech::Talk(float seconds) {
    talkTime = std::min(talkTime + seconds, talkSeconds);
    const float fade = 1 - talkTime / talkSeconds;
    Transform& head = portrait->GetTransform();
    head.SetLocalEulerAngles(Vec3(0, 0, 4 * fade * std::sin(talkTime * 17)));
    head.SetLocalScale(Vec3(1 + 0.05f * fade * std::abs(std::sin(talkTime * 12))));
}
