#pragma once

#include "engine/templates/TemplateRef.h"

class Image;
class InputField;
class Label;

/// One picture in the developers' browser, with its path.
class DebugODLTileScript : public Component {
public:
    void Describe(Fields& f) override;
    void Populate(const std::string& path);

private:
    Ref<Image> picture;
    Ref<Label> pathLabel;
};

/// For developers: loads on demand every picture whose path holds the text that was typed.
class DebugODLScript : public Component {
public:
    void Describe(Fields& f) override;

    void OnClickPopulate();
    void OnClickClear() { tileParent->DestroyChildren(); }

private:
    TemplateRef<DebugODLTileScript> tile;
    Ref<InputField> filter;
    Ref<SceneObject> tileParent;
};
