#pragma once

#include "engine/scene/Component.h"
#include "ui/framework/lists/ScrollerData.h"

class ChatEntryInfo;
class Image;
class Label;

/// A message in the list of a chat. Kinds of message with other tiles derive from it.
class ChatEntryData : public MultiViewScrollerData {
public:
    const std::shared_ptr<const ChatEntryInfo> chatInfo;

    explicit ChatEntryData(std::shared_ptr<const ChatEntryInfo> entry) : chatInfo(std::move(entry)) {}
    std::string_view GetTemplateName() const override { return "frontEnd_chatEntry_tile"; }
    /// Shows the message on a tile of its template.
    virtual void Fill(SceneObject& tile) const;
};

/// Shows one message: the player's own on the right, and those of others on the left with their portrait.
class GXUIChatEntryItem : public Component {
public:
    void Describe(Fields& f) override;

    /// A role stands in brackets behind the sender's name. `picture` is the id of a form, and shows in place of the
    /// portrait that the message names.
    void Show(std::shared_ptr<const ChatEntryInfo> entry, std::string_view role = {}, std::string_view picture = {});
    /// Null until it has shown one.
    const std::shared_ptr<const ChatEntryInfo>& GetEntry() const { return savedEntry; }

private:
    Ref<SceneObject> PlayerObject;
    Ref<Label> PlayerChatText;
    Ref<Label> PlayerTimeStamp;
    Ref<SceneObject> OtherObject;
    Ref<Image> OtherPortrait;
    Ref<Label> OtherPlayerName;
    Ref<Label> OtherChatText;
    Ref<Label> OtherTimeStamp;

    std::shared_ptr<const ChatEntryInfo> savedEntry;
};
