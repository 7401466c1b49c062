#pragma once

#include <array>

#include "battle/fight/scene/WrestlerModel.h"
#include "engine/templates/TemplateRef.h"

/// The actors of a story's scene who stand in the ring during a fight. They keep to the opponents' side, do not fight,
/// and are named by the id of a wrestler's form. It stands beside the `Ring`.
class NarrativeCast : public Component {
public:
    static constexpr int mostActors = 5;
    /// The fighters come first, because the mat has room for only a few shadows.
    static constexpr int executionOrder = 3;

    void Describe(Fields& f) override;
    void OnLateFrame() override;

    /// Puts an actor on one of the five marks. False for an unknown id or mark, and when five are there already.
    bool LoadNarrativeCharacter(std::string_view actorID, int mark);
    /// Both remove the first actor who fits, if there is one: by his id, or by a part of his name in any case.
    void UnloadNarrativeCharacter(std::string_view actorID);
    void UnloadPlayerCharacter(std::string_view partOfName);
    void UnloadNarrativeCharacters();

    /// An actor keeps his place in this list, and a newcomer takes the first that is empty.
    const std::array<Ref<WrestlerModel>, mostActors>& GetActors() const { return actors; }

private:
    void UnloadFirst(const std::function<bool(const WrestlerItem&)>& fits);
    static Routine Enter(Ref<WrestlerModel> actor, float delay);

    TemplateRef<WrestlerModel> modelTemplate;
    std::array<Ref<WrestlerModel>, mostActors> actors;
};
