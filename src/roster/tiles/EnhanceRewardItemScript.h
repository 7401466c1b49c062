#pragma once

#include "engine/canvas/Sprite.h"
#include "engine/scene/Component.h"

class Image;
class Label;
struct EnhanceInfo;

/// One thing that a promotion brings, as a row on paper: an icon, a title and an optional explanation. The template is
/// "frontEnd_enhance_item"; it stretches over its column and is as high as its texts.
class EnhanceRewardItemScript : public Component {
public:
    void Describe(Fields& f) override;

    void Show(const EnhanceInfo& info);
    /// Without a sprite there is no icon.
    void Populate(SpritePtr sprite, std::string_view text, std::string_view explanation = {});

private:
    Ref<Image> icon;
    Ref<Label> title;
    Ref<Label> body;
};
