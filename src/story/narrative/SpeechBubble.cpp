/*
 * Shows a speaker's name and types out his words. Say starts a line, and FinishWords completes it
 * at once; its result tells the caller whether there was still typing to cut short.
 */
#include "story/narrative/SpeechBubble.h"

#include "core/text/QelLocalization.h"
#include "core/util/Strings.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "story/narrative/TypedText.h"
#include "superstars/tables/PosterData.h"
#include "superstars/tables/SSGroupData.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(SpeechBubble);

namespace {

float GetVoicePitch(std::string_view groupID) {
    const SSGroupData* group = SSGroupDataManager::Instance().GetData(groupID, AllowNull);
    // A speaker without a group, such as a narrator, gets the normal pitch. Sizes other than Small
    // and Medium share the low one.
    if (!group || group->BodyGroup == BodyGroup::Medium) return 1;
    return group->BodyGroup == BodyGroup::Small ? 1.4f : 0.7f;
}

}  // namespace

std::string SpeechBubble::GetSpeakerName(std::string_view groupID) {
    if (const PosterData* poster = PosterDataManager::Instance().GetPosterBySSGroupId(groupID))
        return QelLocalization::Get(poster->Name);
    // Without a poster the second part of the id serves as the name: "a_bob_c" gives "bob", while
    // "bob" stays whole.
    const std::vector<std::string> words = Split(groupID, '_');
    return words.size() > 1 ? words[1] : std::string(groupID);
}

void SpeechBubble::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, bubble, nameplate, speakerName, speech, tail, hasTail, showTween);
}

void SpeechBubble::Say(const std::string& speaker, const std::string& words) {
    const std::string name = GetSpeakerName(speaker);
    // Must be read before the bubble is switched on and the name replaced. The tween thus plays
    // for a hidden bubble or a changed name, but not between two lines of one speaker.
    const bool isNewSpeaker = !bubble->IsActiveSelf() || speakerName->GetText() != name;
    bubble->SetActive(true);
    nameplate->SetActive(!speaker.empty());
    tail->SetActive(hasTail && !speaker.empty());
    speakerName->SetText(name);
    speech->Type(words, GetVoicePitch(speaker));
    if (isNewSpeaker) showTween->Play();
}

bool SpeechBubble::FinishWords() {
    if (!bubble->IsActiveSelf() || !speech->IsTyping()) return false;
    speech->Finish();
    return true;
}

void SpeechBubble::PointAt(float x) {
    RectTransform& rect = tail->GetRect();
    // Moves the tail sideways only and keeps its height.
    rect.SetAnchoredPosition({x, rect.GetAnchoredPosition().y});
}
