#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/templates/TemplateRef.h"
#include "engine/text/Label.h"
#include "engine/widgets/ScrollView.h"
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

    void Type(const std::string& sender, const std::string& text) {
        const PosterData* poster = PosterDataManager::Instance().GetPosterBySSGroupId(sender);
        if (portrait && poster) portrait->SetSprite(Sprite::Load(poster->PortraitTexture));
        if (senderName) senderName->SetText(SpeechBubble::GetSpeakerName(sender));
        chatText->SetText(text);
        chatText->GetObject().SetActive(false);
        constexpr float secondsPerByte = 0.02f;
        secondsToSend = std::clamp(static_cast<float>(text.size()) * secondsPerByte, 0.7f, 1.8f);
    }

    bool IsTyping() const { return dots->IsActiveSelf(); }

    void Send() {
        dots->SetActive(false);
        chatText->GetObject().SetActive(true);
        tween->Play();
    }

private:
    Ref<Label> chatText;
    /// The messages of the one whose phone this is have neither name nor portrait.
    Ref<Label> senderName;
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
        tags.Add("SetChar(name, side)", "Side 0 is that of the phone's owner. Everybody else is on the left", this,
                 &TextChatController::SetChar);
    }

private:
    void SetTitle(std::string title) { titleText->SetText(QelLocalization::Get(title)); }

    void SetChar(std::string name, int side) {
        if (side == 0 && owner.empty()) owner = name;
    }

    void ShowDialog(const std::string& speaker, const std::string& text) override {
        item = (speaker == owner ? itemRight : itemLeft).Instantiate(scroll->content->GetObject());
        item->Type(speaker, text);
    }

    bool FinishLine() override {
        const bool isTyping = item && item->IsTyping();
        if (isTyping) item->Send();
        return isTyping;
    }

    Ref<Label> titleText;
    Ref<ScrollView> scroll;
    TemplateRef<TextChatItem> itemLeft, itemRight;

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
