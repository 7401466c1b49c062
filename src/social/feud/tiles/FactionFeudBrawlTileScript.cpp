#include "core/json/Json.h"
#include "engine/routines/Waits.h"
#include "engine/storage/Preferences.h"
#include "engine/templates/Fields.h"
#include "social/feud/SampleFeud.h"
#include "social/feud/tiles/BrawlTiles.h"
#include "social/feud/tiles/FactionFeudLiveFeedTileScript.h"
#include "social/feud/tiles/FeudScoreTiles.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"
#include "ui/parts/Countdown.h"

namespace {

/// The fights that the player has last seen on the board.
struct SeenClashes {
    static constexpr std::string_view key = "qel_factionfeud_brawltile_opponents";

    std::string brawlId;
    /// By line-up.
    std::map<std::string, FeudClash> clashes;

    void Describe(WireFields& f) {
        f("brawl", brawlId);
        f("clashes", clashes);
    }

    static SeenClashes Read() {
        const std::optional<JsonValue> stored = ParseJson(Preferences::GetString(key));
        return stored && stored->is_object() ? FromWire<SeenClashes>(*stored) : SeenClashes();
    }
};

/// The board of a brawl, which fills the feud's hub: the members of both teams face to face, the strongest first, with
/// their line-ups. When it opens, it shows the fights that the player has seen last, and then what has become of them.
class FactionFeudBrawlTileScript : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, liveFeed, allySide, opponentSide, brawlTimerText, playerColors, opponentColor, allianceColumn,
               opponentColumn, allianceTemplate, opponentTemplate);
        ACTIONS(f, OnClickBattle, OnClickSelectOpponent, OnClickLeaderboard, OnClickInfo);
    }

    void OnEnable() override {
        if (!FactionFeudManager::Instance()) return;
        FactionFeudManager::Instance()->changed.Connect(this, &FactionFeudBrawlTileScript::OnFeudChanged);
        Show();
        ShowSeenClashes();
        following = StartRoutine(FollowClashes(PAUSE_SECONDS));
    }

    void OnDisable() override {
        if (!FactionFeudManager::Instance()) return;
        FactionFeudManager::Instance()->changed.Disconnect(this);
        SeenClashes seen{.brawlId = brawlId, .clashes = {}};
        for (const Ref<FactionFeudBrawlVornListScript>& team : GetTeams()) {
            if (team->GetClash()) seen.clashes[team->GetLineupId()] = *team->GetClash();
        }
        Preferences::SetString(SeenClashes::key, WriteJson(ToWire(seen)));
    }

private:
    using Groups = std::vector<Ref<FactionFeudStrikeGroupScript>>;

    static constexpr float PAUSE_SECONDS = 1;

    void OnFeudChanged() {
        if (!FactionFeudManager::Instance()->GetOpponentTeam()) return;
        Show();
        following.Stop();
        following = StartRoutine(FollowClashes(0));
    }

    void Show() {
        const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
        const FeudMatchupPtr allies = feuds->GetTeam(), opponents = feuds->GetOpponentTeam();
        if (!allies || !opponents) return;
        brawlId = allies->brawlID;
        brawlTimerText->Start(opponents->endTime);
        allySide->Show(*allies);
        opponentSide->Show(*opponents);
        ShowMembers(*allies, allianceTemplate, allianceColumn, allianceGroups);
        ShowMembers(*opponents, opponentTemplate, opponentColumn, opponentGroups);
    }

    static void ShowMembers(const FactionFeudMatchup& team, const TemplateRef<FactionFeudStrikeGroupScript>& tile,
                            Ref<SceneObject> column, Groups& groups) {
        const std::vector<const FactionFeudMember*> members = team.GetMembersByTalent();
        while (groups.size() < members.size()) groups.push_back(tile.Instantiate(column));
        for (size_t place = 0; place < groups.size(); ++place) {
            groups[place]->GetObject().SetActive(place < members.size());
            if (place < members.size()) groups[place]->Populate(*members[place]);
        }
    }

    // Who fights whom.

    std::vector<Ref<FactionFeudBrawlVornListScript>> GetTeams() const {
        std::vector<Ref<FactionFeudBrawlVornListScript>> teams;
        for (const Groups& side : {allianceGroups, opponentGroups}) {
            for (const Ref<FactionFeudStrikeGroupScript>& group : side)
                teams.insert(teams.end(), group->GetTeams().begin(), group->GetTeams().end());
        }
        std::erase_if(teams, [](const auto& team) { return !team->GetObject().IsActiveSelf(); });
        return teams;
    }

    static std::optional<FeudClash> FindClash(const FactionFeudBrawlVornListScript& team) {
        const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
        const FeudMatchupPtr allies = feuds->GetTeam(), opponents = feuds->GetOpponentTeam();
        if (!allies || !opponents) return {};
        if (const auto* own = allies->FindLineup(team.GetLineupId())) return FeudClash::Find(*own, *opponents, false);
        const auto* other = opponents->FindLineup(team.GetLineupId());
        return other ? FeudClash::Find(*other, *allies, true) : std::nullopt;
    }

    /// Each member of the player's team attacks in a colour of his own, and all opponents in the same.
    Color GetColor(const FeudClash& clash) const {
        const FeudMatchupPtr& allies = FactionFeudManager::Instance()->GetTeam();
        if (!allies) return opponentColor;
        const auto attacker = std::ranges::find(allies->members, clash.attackerId, &FactionFeudMember::ID);
        if (attacker == allies->members.end()) return opponentColor;
        return playerColors[(attacker - allies->members.begin()) % playerColors.size()];
    }

    /// Those of an earlier brawl are forgotten.
    void ShowSeenClashes() {
        const SeenClashes seen = SeenClashes::Read();
        Preferences::DeleteKey(SeenClashes::key);
        for (const Ref<FactionFeudBrawlVornListScript>& team : GetTeams()) {
            const auto clash = seen.clashes.find(team->GetLineupId());
            if (seen.brawlId == brawlId && clash != seen.clashes.end())
                team->ShowClash(clash->second, GetColor(clash->second));
        }
    }

    /// The fights that are over go first.
    Routine FollowClashes(float pause) {
        constexpr double secondsOfRelease = 0.25;
        co_await Until([] { return UIManager::Instance()->IsScreenTransitionIdle(); });
        co_await Seconds(pause);
        bool isAnyOver = false;
        for (const Ref<FactionFeudBrawlVornListScript>& team : GetTeams()) {
            if (!team->GetClash() || team->GetClash() == FindClash(*team)) continue;
            TellOfAttack(*team);
            team->Release();
            isAnyOver = true;
        }
        if (isAnyOver) co_await Seconds(secondsOfRelease);
        for (const Ref<FactionFeudBrawlVornListScript>& team : GetTeams()) {
            const std::optional<FeudClash> clash = FindClash(*team);
            if (clash && !team->GetClash()) team->Attack(*clash, GetColor(*clash));
        }
    }

    /// The ticker tells of the attacks of the player's own team.
    void TellOfAttack(const FactionFeudBrawlVornListScript& target) {
        const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
        const FeudMatchupPtr allies = feuds->GetTeam(), opponents = feuds->GetOpponentTeam();
        const FactionFeudMember* ally = allies ? allies->GetMemberByID(target.GetClash()->attackerId) : nullptr;
        const FactionFeudMember* owner = opponents ? opponents->FindMemberWithLineup(target.GetLineupId()) : nullptr;
        if (!ally || !owner) return;
        const int gain = ally->warScore - target.GetClash()->score;
        const bool isWon = owner->FindLineup(target.GetLineupId())->IsDefeated();
        // A claim that was given up has been no attack.
        if (gain <= 0 && !isWon) return;
        liveFeed->AddToLiveFeed({ally->name, owner->name, GetPortrait(*ally), GetPortrait(*owner), isWon, gain});
    }

    /// That of his first superstar.
    static std::string GetPortrait(const FactionFeudMember& member) {
        const std::vector<WrestlerPtr> wrestlers = member.GetWrestlers();
        return wrestlers.empty() ? "" : wrestlers.front()->PortraitTexture();
    }

    // What the player can do.

    void OnClickBattle() {
        if (!CheckPlayerCanFight()) return;
        const bool hasClaim = FactionFeudManager::Instance()->GetClaimedMember();
        UIManager::Instance()->QueuePush(hasClaim ? "frontEnd_factionfeud_event" : "frontEnd_factionfeud_offensive");
    }

    void OnClickSelectOpponent() {
        if (CheckPlayerCanFight()) UIManager::Instance()->QueuePush("frontEnd_factionFeud_opponentSelection");
    }

    void OnClickLeaderboard() { UIManager::Instance()->QueuePush("frontEnd_factionfeud_leaderboard"); }
    void OnClickInfo() { UIManager::Instance()->QueuePush("frontEnd_factionfeud_brawl_help"); }

    Ref<FactionFeudLiveFeedTileScript> liveFeed;
    Ref<FeudSideScore> allySide, opponentSide;
    Ref<Countdown> brawlTimerText;
    Ref<SceneObject> allianceColumn, opponentColumn;
    TemplateRef<FactionFeudStrikeGroupScript> allianceTemplate, opponentTemplate;
    std::vector<Color> playerColors;
    Color opponentColor;

    std::string brawlId;
    Groups allianceGroups, opponentGroups;
    RoutineHandle following;
};

void FillBrawlSample(FactionFeudBrawlTileScript& tile) {
    tile.GetObject().SetActive(false);
    MakeSampleFeud(FactionFeudManager::State::Brawling);
    tile.GetObject().SetActive(true);
}

}  // namespace

SCREEN("frontEnd_factionfeud_brawl_tile", FactionFeudBrawlTileScript, FillBrawlSample);
