#include "superstars/stage/CharacterPreviewPanel.h"

#include "engine/templates/Fields.h"
#include "loot/tables/SSPreviewData.h"
#include "profile/PlayerInfoScript.h"
#include "profile/account/GRPlayerData.h"
#include "profile/inventory/GRResourceData.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/stage/CharacterLoader.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(CharacterPreviewPanel);

namespace {

constexpr float pollSeconds = 0.5f;

WrestlerPtr GetCurrentWrestler() {
    return PlayerInfoScript::Instance() ? GRResourceData::Current().GetCurrentWrestler() : nullptr;
}

/// The save names a wrestler, but the roster has not arrived.
bool IsRosterAwaited() {
    return PlayerInfoScript::Instance() && !GetCurrentWrestler() && !GRPlayerData::Current().SelectedWrestlerID.empty();
}

std::vector<const SSPreviewData*> GetAdvertised() {
    const SSPreviewDataManager& table = SSPreviewDataManager::Instance();
    const std::vector<const SSPreviewData*> active = table.GetActivePreviewData();
    return active.empty() ? table.GetDefaultPreviewData() : active;
}

}  // namespace

void CharacterPreviewPanel::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, figure, showTween, hideTween, previewInterval);
}

CharacterLoader& CharacterPreviewPanel::GetFigure() const {
    return *figure;
}

void CharacterPreviewPanel::Refresh() {
    preview.Stop();
    preview = StartRoutine(LoadPreviewPanel());
}

Routine CharacterPreviewPanel::LoadPreviewPanel() {
    while (IsRosterAwaited()) co_await RealSeconds(pollSeconds);
    const WrestlerPtr wrestler = GetCurrentWrestler();
    const std::vector<const SSPreviewData*> advertised =
        wrestler ? std::vector<const SSPreviewData*>() : GetAdvertised();
    for (;; ++currentIndex) {
        const std::string groupId =
            advertised.empty() ? "" : advertised[currentIndex % advertised.size()]->WrestlerGroupID;
        const SkinVisualData* before = figure->GetLook();
        co_await Answer([&](Completion loaded) {
            wrestler ? figure->Load(*wrestler, loaded) : figure->LoadSuperStarGroup(groupId, loaded);
        });
        if (figure->GetLook() != before || isHidden) showTween->Play();
        isHidden = false;
        shown.Raise();
        if (advertised.size() < 2) co_return;

        co_await RealSeconds(previewInterval);
        isHidden = true;
        co_await hideTween->PlayAndWait();
    }
}
