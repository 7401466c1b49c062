/*
 * Shows one player's profile and offers the actions that the viewer's rank allows. PushRoutine
 * finds the player, notes whether he belongs to the viewer's faction and fills the popup before it
 * opens. Later changes of factions come in through OnFactionChanged, which either fills everything
 * anew or closes the popup. The buttons send their requests through FactionActions and pass on a
 * completion that closes the popup too. Populate has to set the faction tile before
 * PopulateOfficerBar, which reads whether that tile is visible.
 */
#include "core/text/FillText.h"
#include "core/text/TextFormat.h"
#include "engine/base/WhenDone.h"
#include "engine/canvas/Image.h"
#include "engine/ornaments/Stars.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "icons/SharedSpritesHolder.h"
#include "modes/pve/rules/CampaignRoute.h"
#include "modes/pve/tables/QuestData.h"
#include "modes/pvp/tables/PVPLeaderboardData.h"
#include "profile/account/GRPlayerData.h"
#include "profile/inventory/GRResourceData.h"
#include "resources/loading/ShowPicture.h"
#include "roster/IRosterHub.h"
#include "roster/tiles/RarityStars.h"
#include "social/factions/AllianceManager.h"
#include "social/factions/FactionActions.h"
#include "social/factions/PlayerContextualMenu.h"
#include "social/factions/SampleFaction.h"
#include "social/factions/tables/FactionPermissionData.h"
#include "social/factions/tiles/FactionMemberTileController.h"
#include "social/factions/tiles/FactionTiles.h"
#include "superstars/tables/PosterData.h"
#include "superstars/tables/WrestlerData.h"
#include "ui/framework/overlays/ToolTip.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// One of the superstars that a player is proud of.
class SSFavoritePreview : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, portrait, classIcon, frame, stars, talent);
    }

    // An SSID that the table doesn't know hides the whole preview. The rest is then skipped, as it
    // reads the form. This is also how places without a favourite are handled, since they come in
    // with a default FavoriteSS.
    void Populate(const AllianceUserData::FavoriteSS& favorite) {
        const WrestlerData* form = WrestlerDataManager::Instance().GetData(favorite.SSID, AllowNull);
        GetObject().SetActive(form != nullptr);
        if (!form) return;
        const PosterData* poster = PosterDataManager::Instance().GetPosterBySSGroupId(form->SSGroupID);
        ShowPicture(poster ? poster->PortraitTexture : "", portrait);
        const Ref<SharedSpritesHolder> icons = SharedSpritesHolder::Instance();
        classIcon->SetSprite(icons->GetClassIcon(form->GetCharacterClass()));
        frame->SetSprite(icons->GetRarityFrameSprite(form->Rarity));
        SetEarnedStars(*stars, form->Rarity);
        talent->SetText(EngineUtils::FormatTruncateLargeNum(favorite.Talent));
    }

private:
    Ref<Image> portrait, classIcon, frame;
    Ref<Stars> stars;
    Ref<Label> talent;
};
COMPONENT(SSFavoritePreview);

/// One player, named by the parameter "user_id": what he is proud of, and what the player may do with him as a member
/// of the same faction. With "join_requested" he has asked to join it, which can be answered here.
class FactionPlayerProfileController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, portrait, pictureButton, role, level, power, elo, factionTile, noFactionObject, favoriteSuperstar,
               league, leagueIcon);
        FIELDS(f, powerFact, stats, progress, rosterSize, highestElo, officerBar, btnPromote, btnDemote, btnKickout,
               btnAccept, btnReject);
        ACTIONS(f, OnSSClicked, OnPromoteButtonClicked, OnDemoteButtonClicked, OnKickButtonClicked);
        ACTIONS(f, OnAcceptButtonClicked, OnRejectButtonClicked, OnClickFactionTile, OnClickPicture);
        ACTIONS(f, OnTapTotalTalent, OnClickStat);
    }

    Routine PushRoutine(ScreenInfo info) override {
        // Everything below reads userData, so it is set first.
        userData = AllianceManager::Instance()->GetAllianceUserData(info.Get<std::string>("user_id"));
        isApplicant = info.TryGet<bool>("join_requested");
        // The title is set before the base class pushes the screen.
        titleString = userData->Name;
        AllianceManager::Instance()->changed.Connect(this, &FactionPlayerProfileController::OnFactionChanged);
        // Noted before any change can arrive, as OnFactionChanged compares against it.
        belongsToFaction = BelongsToFaction();
        Populate();
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    /// He is a member of the player's faction, or asks to join it.
    bool BelongsToFaction() const {
        // Applicants count as well as members, so that the popup stays open when one becomes the
        // other. A viewer without a faction has nobody who belongs to it.
        const AlliancePtr& own = AllianceManager::Instance()->GetPlayerAlliance();
        return own && (own->HasMember(userData->Id) || std::ranges::count(own->PendingJoinUserIds, userData->Id) > 0);
    }

    /// The popup closes when he has left.
    void OnFactionChanged() {
        // The exchange stores the new answer and returns the old one, so the two can be compared.
        // From true to false the popup closes. From false to false, as with a stranger, it is
        // merely filled again, so a profile from another faction doesn't close at the first
        // change.
        const bool belonged = std::exchange(belongsToFaction, BelongsToFaction());
        belonged && !belongsToFaction ? CloseScreen() : Populate();
    }

    void Populate() {
        // The server may have counted the player's own superstars a while ago.
        if (userData->Id == GRPlayerData::Current().ID) userData->SetRoster(GRResourceData::Current());
        ShowPicture(PlayerPictures::GetPath(*userData), portrait);
        // The picture can be changed by its owner alone, so the button is hidden on other
        // profiles.
        pictureButton->SetActive(userData->Id == GRPlayerData::Current().ID);
        level->SetText(std::to_string(userData->PlayerLevel));
        power->SetText(EngineUtils::FormatTruncateLargeNum(userData->PlayerPower));
        elo->SetText(FillText("{0}", {userData->PVPNotoriety}));
        // The row is null for a league that the table doesn't have. The text then says that there
        // is no league, and the icon is hidden.
        const PVPLeaderboardData* row = PVPLeaderboardDataManager::Instance().GetData(userData->PVPLeagueID, AllowNull);
        league->SetTemplateText(row ? row->LeagueName : "!!PROFILE_NO_LEAGUE");
        leagueIcon->GetObject().SetActive(row != nullptr);
        if (row) ShowPicture(row->IconTexture, leagueIcon);

        // Either the tile or the object for players without a faction is visible, never both. The
        // tile's state is used again in PopulateOfficerBar.
        const AlliancePtr faction = AllianceManager::Instance()->FindAllianceData(userData->AllianceID);
        factionTile->GetObject().SetActive(faction != nullptr);
        noFactionObject->SetActive(!faction);
        if (faction) factionTile->Populate(faction);

        // Runs over the places on the screen and not over the favourites, so that places filled
        // earlier are cleared too. With three places and two favourites, the third gets an empty
        // favourite. Favourites beyond the last place are not shown.
        for (size_t place = 0; place < favoriteSuperstar.size(); ++place) {
            const bool isTaken = place < userData->FavoriteSSList.size();
            favoriteSuperstar[place]->Populate(isTaken ? userData->FavoriteSSList[place]
                                                       : AllianceUserData::FavoriteSS());
        }
        ShowStats();
        PopulateOfficerBar();
    }

    void ShowStats() {
        constexpr int normal = 0;
        // The player may have no entry for this difficulty, and the quest may be missing in the
        // table. Both give a dash: if the last quest has the LevelNo 8, the text is "- / 8".
        const auto highest = userData->PVE_HighestIDS.find("normal");
        const QuestData* quest = highest == userData->PVE_HighestIDS.end()
                                     ? nullptr
                                     : QuestDataManager::GetDataWithDifficulty(highest->second, normal);
        const QuestData* last = CampaignRoute::FindLastQuest(normal);
        progress->SetText(fmt::format("{} / {}", quest ? quest->LevelNo : "-", last ? last->LevelNo : "-"));
        rosterSize->SetText(std::to_string(userData->RosterCount));
        highestElo->SetText(FillText("{0}", {userData->PVPHighestNotoriety}));
    }

    // Sets the five buttons from the viewer's rights and the player's standing, and then the bar
    // around them. It runs again with every Populate, so rights that change while the popup is
    // open take effect.
    void PopulateOfficerBar() {
        const Ref<AllianceManager> factions = AllianceManager::Instance();
        const AlliancePtr& own = factions->GetPlayerAlliance();
        const FactionPermissionData& rights = factions->GetPermissions();
        const FactionPermissionsDataManager& roles = FactionPermissionsDataManager::Instance();
        const bool isMember = own && own->HasMember(userData->Id);
        // Promoting, demoting and kicking all need the viewer to outrank him, whatever the rights
        // say.
        const bool isInferior = factions->Outranks(*userData);
        // A promotion into the highest role hands over the leadership and needs a right of its
        // own. The ordinary right to promote isn't enough for it.
        const bool becomesLeader = userData->GetPromotedRole() == roles.GetHighestRole();
        // A role means something in a faction only, so the text is empty for a player who is
        // neither a member of the viewer's faction nor shown with a faction tile.
        role->SetText(isMember || factionTile->GetObject().IsActiveSelf() ? userData->GetRoleName() : "");

        btnPromote->SetActive(isInferior && (becomesLeader ? rights.MemberPromoteToLeader : rights.MemberPromote));
        // Nobody can be demoted below the lowest role.
        btnDemote->SetActive(isInferior && rights.MemberDemote && userData->Role != roles.GetLowestRole());
        btnKickout->SetActive(isInferior && rights.MemberKick);
        // Being opened as an applicant's profile isn't enough: he must still be waiting. Once
        // another officer has answered him, both buttons disappear with the next change.
        const bool asksToJoin = isApplicant && own && std::ranges::count(own->PendingJoinUserIds, userData->Id) > 0;
        btnAccept->SetActive(asksToJoin && rights.MemberAccept);
        btnReject->SetActive(asksToJoin && rights.MemberAccept);
        // Has to come after the five calls above, as it reads the states they have set. Without a
        // visible button the bar would be an empty frame, so it goes as well.
        officerBar->SetActive(std::ranges::any_of(std::array{btnPromote, btnDemote, btnKickout, btnAccept, btnReject},
                                                  [](const Ref<SceneObject>& plate) { return plate->IsActiveSelf(); }));
    }

    // A tap leads to the hub on the player's own profile and does nothing on others. The superstar
    // is looked up in his inventory, and nothing opens if he isn't found there.
    void OnSSClicked(int place) {
        if (userData->Id != GRPlayerData::Current().ID) return;
        const WrestlerPtr own = GRResourceData::Current().GetWrestler(userData->FavoriteSSList[place].SSID);
        if (own) IRosterHub::OpenCharacterHub(own);
    }

    void OnTapTotalTalent() { ToolTip::Show(*powerFact, FillText("!!STATS_TALENT_DESC", {userData->PlayerPower})); }
    void OnClickStat(int place) {
        // The place picks both the box and its text, so this order must match that of stats:
        // progress, roster, record.
        constexpr std::array descriptions{"!!STATS_PVE_PROGRESS_DESC", "!!STATS_ROSTER_DESC",
                                          "!!STATS_HIGH_NOTORIETY_DESC"};
        ToolTip::Show(*stats[place], descriptions.at(place));
    }
    void OnClickPicture() { UIManager::Instance()->QueuePush("frontEnd_profile_select"); }
    void OnClickFactionTile() { PlayerContextualMenu::VisitFaction(userData->AllianceID); }

    /// The popup has done its work once the server agrees.
    Completion CloseWhenDone() {
        return WhenDone(this, [this] { CloseScreen(); });
    }
    void OnPromoteButtonClicked() { FactionActions::PromoteUser(*userData, CloseWhenDone()); }
    void OnDemoteButtonClicked() { FactionActions::DemoteUser(*userData, CloseWhenDone()); }
    void OnKickButtonClicked() { FactionActions::KickUser(*userData, CloseWhenDone()); }
    // An applicant who moves from the waiting list to the members still belongs to the faction, so
    // OnFactionChanged would leave the popup open. The completion is what closes it here.
    void OnAcceptButtonClicked() { FactionActions::AcceptJoinRequest(userData->Id, CloseWhenDone()); }
    void OnRejectButtonClicked() { FactionActions::RejectJoinRequest(userData->Id, CloseWhenDone()); }

    Ref<Image> portrait, leagueIcon;
    Ref<Label> role, level, power, elo, league, progress, rosterSize, highestElo;
    Ref<FactionTileController> factionTile;
    Ref<SceneObject> pictureButton, noFactionObject, officerBar, btnPromote, btnDemote, btnKickout, btnAccept,
        btnReject;
    // The index is the place in FavoriteSSList, and OnSSClicked relies on that.
    std::vector<Ref<SSFavoritePreview>> favoriteSuperstar;
    /// What stands in the three boxes at the foot: progress, roster and record.
    std::vector<Ref<SceneObject>> stats;
    Ref<SceneObject> powerFact;

    AllianceUserPtr userData;
    bool isApplicant = false;
    // The answer of BelongsToFaction at the last look, kept to notice when he leaves.
    bool belongsToFaction = false;
};

ScreenInfo MakeProfileSample() {
    // The faction has to exist first, as PushRoutine looks the user up in AllianceManager.
    MakeSampleFaction();
    return ScreenInfo().Add("user_id", "2");
}

}  // namespace

SCREEN("frontEnd_player_profile", FactionPlayerProfileController, MakeProfileSample);
