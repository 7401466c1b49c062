#include "engine/scene/Component.h"
#include "engine/scene/ComponentClass.h"
#include "engine/storage/Preferences.h"
#include "services/platform/IPlatformIdentity.h"

namespace {

constexpr std::string_view socialUserKey = "socialUserID";

/// Stands in for the platform's identities on a desktop. It has no games service and no advertising id, and whoever is
/// signed in to its social network is a user id in the preferences.
class LocalIdentity : public Component, public IPlatformIdentity {
public:
    std::string GetSocialIdToken() const override {
        const std::string userId = Preferences::GetString(socialUserKey);
        return userId.empty() ? "" : "fb_" + userId;
    }

    void Logout() override { Preferences::DeleteKey(socialUserKey); }
};
COMPONENT(LocalIdentity);

}  // namespace
