#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// Invites a player who has won all levels to the tournament of champions.
class RBETOCInviteScreenController : public PopupContentScreen {};

/// Says that a tournament is over.
class RBETournamentRewardsController : public PopupContentScreen {};

}  // namespace

SCREEN("frontEnd_rbe_tocInvite", RBETOCInviteScreenController);
SCREEN("frontEnd_rbe_tournamentRewards", RBETournamentRewardsController);
