#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "story/narrative/NarrativeQueue.h"
#include "story/narrative/tables/NarrativeData.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/screens/UIScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// A scene of the story in the developers' list.
class UiDebugNarrativeItem : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, narrativeName, presentation);
    }

    void Set(const NarrativeData* narrative) {
        id = narrative->ID;
        narrativeName->SetText(id);
        presentation->SetText(narrative->Template);
    }

    const std::string& GetNarrativeID() const { return id; }

private:
    Ref<Label> narrativeName, presentation;
    std::string id;
};

/// Lists every scene of the story for developers. A tap plays it.
class UiDebugNarrative : public UIScreen {
public:
    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, list);
        ACTIONS(f, OnClickNarrative);
    }

    Routine PushRoutine(ScreenInfo info) override {
        list->Show<UiDebugNarrativeItem>(NarrativeDataManager::Instance().GetDatabase(), &UiDebugNarrativeItem::Set);
        co_await UIScreen::PushRoutine(info);
    }

private:
    void OnClickNarrative(Ref<UiDebugNarrativeItem> item) { NarrativeQueue::Instance()->Play(item->GetNarrativeID()); }

    Ref<TileList> list;
};

void FillNarrativeItem(UiDebugNarrativeItem& item) {
    item.Set(NarrativeDataManager::Instance().GetData(0));
}

}  // namespace

SCREEN("debug_Narrative_item", UiDebugNarrativeItem, FillNarrativeItem);
SCREEN("debug_Narrative", UiDebugNarrative);
