#pragma once

#include "engine/scene/Component.h"
#include "social/factions/rules/AllianceUserData.h"

class Button;
class Image;
class Label;

/// A player in the list of a faction's members, or in that of those who want to join.
class FactionMemberTileController : public Component {
public:
    void Describe(Fields& f) override;
    void OnFrame() override;

    void Populate(const AllianceUserPtr& member);
    /// `text` is what he has written. With `mayDecide`, the tile has the plates that let him in, if there is room, or
    /// turn him away.
    void PopulateAsApplicant(const AllianceUserPtr& applicant, std::string_view text, bool mayDecide, bool hasRoom);
    const AllianceUserPtr& GetUserData() const { return userData; }

private:
    // The tile goes when the server's reply has taken the player off the list.
    void OnTapRequestAccept();
    void OnTapRequestReject();

    Ref<Label> memberName, level, role, helps, lastOnline, application;
    Ref<Image> iconImage;
    Ref<SceneObject> ownGround, crownRoot, helpGroup, rejectedButton, applicationRoot;
    Ref<Button> acceptedButton;

    AllianceUserPtr userData;
    float timeUntilNextUpdate = 0;
};

namespace PlayerPictures {

/// The portrait that a player has chosen. Whoever has not looks like the first wrestler whom all players get.
std::string GetPath(const AllianceUserData& user);

}  // namespace PlayerPictures
