#include "battle/fight/scene/NarrativeCast.h"

#include "battle/fight/scene/Ring.h"
#include "battle/fight/scene/set/RingMat.h"
#include "core/util/Strings.h"
#include "engine/routines/Waits.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "resources/bundles/ODBManager.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/stage/SkinBundles.h"

COMPONENT(NarrativeCast);

namespace {

/// They lie behind the fighters' marks.
constexpr std::array<Vec3, NarrativeCast::mostActors> marks{Vec3(40, 0, -250), Vec3(270, 0, -230), Vec3(-110, 0, -350),
                                                            Vec3(160, 0, -370), Vec3(330, 0, -60)};
/// The actors begin to move so many seconds apart, so that they do not breathe in step.
constexpr float idleStagger = 0.4f;

void Unload(Ref<WrestlerModel> actor) {
    actor->GetEntrant().UnloadPackages();
    Destroy(actor->GetObject());
}

}  // namespace

void NarrativeCast::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, modelTemplate);
}

void NarrativeCast::OnLateFrame() {
    for (const Ref<WrestlerModel>& actor : actors) {
        if (!actor) continue;
        GetComponent<Ring>()->GetSet().mat->CastShadow(actor->GetTransform().GetPosition(), actor->GetShadowRadius());
    }
}

bool NarrativeCast::LoadNarrativeCharacter(std::string_view actorID, int mark) {
    const WrestlerData* form = WrestlerDataManager::Instance().GetData(actorID, AllowNull);
    const Ref<SceneObject> parent = GetComponent<Ring>()->GetSet().wrestlers;
    const auto free = std::ranges::find_if(actors, [](const Ref<WrestlerModel>& actor) { return !actor; });
    if (!form || !parent || free == actors.end() || mark < 0 || mark >= mostActors) return false;

    const int index = static_cast<int>(free - actors.begin());
    const Ref<WrestlerModel> actor = *free = modelTemplate.Instantiate(parent);
    actor->Init({PlayerType::Opponent, index}, Entrant::Of(std::make_shared<WrestlerItem>(*form)));
    actor->GetObject().SetName("Narrative" + std::to_string(index));
    actor->GetPerformer().Place({marks[mark], marks[mark].x < 0});
    actor->StartRoutine(Enter(actor, idleStagger * static_cast<float>(index)));
    return true;
}

Routine NarrativeCast::Enter(Ref<WrestlerModel> actor, float delay) {
    actor->SetRest("idle");
    actor->GetPerformer().speed = 0;
    const SkinVisualData& look = actor->GetEntrant().wrestler->Look();
    const std::vector<RoutineHandle> packages{World::StartRoutine(SkinBundles::LoadCharacter(&look))};
    co_await ODBManager::AwaitBriefly(packages);
    co_await Seconds(delay);
    actor->GetPerformer().speed = 1;
}

void NarrativeCast::UnloadNarrativeCharacter(std::string_view actorID) {
    UnloadFirst([&](const WrestlerItem& wrestler) { return wrestler.Form->ID == actorID; });
}

void NarrativeCast::UnloadPlayerCharacter(std::string_view partOfName) {
    UnloadFirst([&](const WrestlerItem& wrestler) {
        return ToLower(wrestler.Form->Name()).find(ToLower(partOfName)) != std::string::npos;
    });
}

void NarrativeCast::UnloadNarrativeCharacters() {
    for (const Ref<WrestlerModel>& actor : actors) {
        if (actor) Unload(actor);
    }
}

void NarrativeCast::UnloadFirst(const std::function<bool(const WrestlerItem&)>& fits) {
    for (const Ref<WrestlerModel>& actor : actors) {
        if (actor && fits(*actor->GetEntrant().wrestler)) return Unload(actor);
    }
}
