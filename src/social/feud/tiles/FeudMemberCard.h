#pragma once

#include "engine/base/Callback.h"
#include "engine/templates/TemplateRef.h"
#include "social/feud/rules/FactionFeudMember.h"

class Label;
class WrestlerTileScript;

/// A member of the brawl with all his superstars, the strongest first: `{"use": "feud/member-card"}`.
class FeudMemberCard : public Component {
public:
    void Describe(Fields& f) override;
    /// `onClickWrestler` hears the taps on superstars. Without it they are only shown.
    void Populate(const FactionFeudMember& member, Callback<Ref<WrestlerTileScript>> onClickWrestler = {});

private:
    Ref<Label> memberName, talent, superstars;
    Ref<SceneObject> wrestlerGrid;
    TemplateRef<WrestlerTileScript> wrestlerItemTemplate;
};
