#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/templates/TemplateRef.h"
#include "engine/text/Label.h"
#include "engine/widgets/ScrollView.h"
#include "roster/tiles/Portraits.h"
#include "story/narrative/SpeechBubble.h"
#include "story/narrative/screens/NarrativeScreen.h"
#include "superstars/tables/PosterData.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

/// One message of a chat. Until it is sent, three dots show that somebody types.
class TextChatItem : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, chatText, senderName, portrait, dots, tween);
    }

    void OnFrame() override {
        if (!IsTyping()) return;
        secondsToSend -= World::GetClock().GetRealFrameTime();
        if (secondsToSend <= 0) Send();
    }

    void ShowSender(const std::string& sender) {
        const PosterData* poster = PosterDataManager::Instance().GetPosterBySSGroupId(sender);
        if (portrait && poster) ShowPortrait(portrait, poster->PortraitTexture);
        senderName->SetText(SpeechBubble::GetSpeakerName(sender));
    }

    void Type(const std::string& text, float speed) {
        chatText->SetText(text);
        chatText->GetObject().SetActive(false);
        constexpr float secondsPerByte = 0.02f;
        secondsToSend = std::clamp(static_cast<float>(text.size()) * secondsPerByte, 0.7f, 1.8f) / speed;
    }

    bool IsTyping() const { return dots->IsActiveSelf(); }

    void Send() {
        dots->SetActive(false);
        chatText->GetObject().SetActive(true);
        tween->Play();
    }

private:
    Ref<Label> chatText;
    Ref<Label> senderName;
    /// Those on the right have none.
    Ref<Image> portrait;
    Ref<SceneObject> dots;
    Ref<UITweenController> tween;
    float secondsToSend = 0;
};

/// A scene as a text chat between wrestlers.
class TextChatController : public NarrativeScreen {
public:
    void Describe(Fields& f) override {
        NarrativeScreen::Describe(f);
        FIELDS(f, titleText, scroll, itemLeft, itemRight);
    }

    /// Follows each new message to the end of the list, and lets the player look back meanwhile.
    void OnLateFrame() override {
        const Vec2 range = scroll->GetRange();
        if (range != shownRange) scroll->SetOffset(range);
        shownRange = range;
    }

    void AddTags(StoryTagDictionary& tags) override {
        NarrativeScreen::AddTags(tags);
        tags.Add("SetTitle(title)", "The text key of the chat's name", this, &TextChatController::SetTitle);
        tags.Add("SetChar(name, side)",
                 "Side 0 is the right one, where the phone's owner comes first. Everybody else is on the left", this,
                 &TextChatController::SetChar);
        tags.AddField("typingSpeed", "In a chat: how fast the friends type. Usually 1.0", this,
                      &TextChatController::typingSpeed);
    }

private:
    void SetTitle(std::string title) { titleText->SetText(QelLocalization::Get(title)); }

    void SetChar(std::string name, int side) {
        const bool isNew = isOnRight.emplace(name, side == 0).second;
        if (isNew && side == 0 && owner.empty()) owner = name;
    }

    void ShowDialog(const std::string& speaker, const std::string& text) override {
        item = (isOnRight[speaker] ? itemRight : itemLeft).Instantiate(scroll->content->GetObject());
        if (speaker != owner) item->ShowSender(speaker);
        item->Type(text, typingSpeed);
    }

    bool FinishLine() override {
        const bool isTyping = item && item->IsTyping();
        if (isTyping) item->Send();
        return isTyping;
    }

    Ref<Label> titleText;
    Ref<ScrollView> scroll;
    TemplateRef<TextChatItem> itemLeft, itemRight;

    /// A speaker keeps the side that he is given first.
    std::map<std::string, bool> isOnRight;
    float typingSpeed = 1;
    /// It is his phone, so his messages need no name.
    std::string owner;
    /// The newest message.
    Ref<TextChatItem> item;
    Vec2 shownRange{0};
};

ScreenInfo MakeChatSample() {
    return ScreenInfo().Add("NarrativeID", "S_1_1_close");
}

}  // namespace

COMPONENT(TextChatItem);
SCREEN("narrative_textchat", TextChatController, MakeChatSample);
