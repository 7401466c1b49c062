#include "resources/loading/DebugODLScript.h"

#include "engine/canvas/Image.h"
#include "engine/files/Assets.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/InputField.h"
#include "resources/loading/ShowPicture.h"

COMPONENT(DebugODLTileScript);
COMPONENT(DebugODLScript);

void DebugODLTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, picture, pathLabel);
}

void DebugODLTileScript::Populate(const std::string& path) {
    ShowPicture(path, picture);
    pathLabel->SetText(path);
}

void DebugODLScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, tile, filter, tileParent);
    ACTIONS(f, OnClickPopulate, OnClickClear);
}

void DebugODLScript::OnClickPopulate() {
    if (filter->GetText().empty()) return;
    for (const std::string_view extension : {".svg", ".png"}) {
        for (const std::filesystem::path file : Assets::List("art", extension)) {
            const std::string path = file.lexically_relative("art").replace_extension();
            if (path.find(filter->GetText()) != path.npos) tile.Instantiate(tileParent)->Populate(path);
        }
    }
}
