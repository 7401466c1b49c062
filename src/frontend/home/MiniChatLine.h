#pragma once

#include "core/Singleton.h"

class Label;

/// One line under the top bar of the home screen with the newest message of the global chat, which feeds it. It is
/// hidden until then.
class MiniChatLine : public Singleton<MiniChatLine> {
public:
    struct Entry {
        std::string senderId;
        std::string senderName;
        std::string message;
    };

    void Describe(Fields& f) override;
    void OnFirstFrame() override;

    /// A message from a blocked player is passed over.
    void OnGlobalChatAdd(Entry entry);
    void OnGlobalChatClear();

private:
    void Redraw();

    Ref<SceneObject> pill;
    Ref<Label> line;
    Entry shown;
};
