#pragma once

#include "engine/scene/Component.h"
#include "net/protocol/FeudRecords.h"

class CountUp;
class Image;
class Label;
class UITweenController;

/// One faction of the standings at the feud's hub. It hops when another one takes its place.
class FeudStandingRow : public Component {
public:
    void Describe(Fields& f) override;
    /// In the row of the player's faction stands what he himself has scored.
    void Show(const FactionFeudLeaderboardEntryData& entry, bool isOwn, int playerScore = 0);

private:
    Ref<Label> rankText, factionName, playerScoreText;
    Ref<CountUp> warScoreText;
    Ref<Image> crest;
    Ref<SceneObject> ownGround;
    Ref<UITweenController> changeTween;

    std::string shownName;
};

/// The leading factions of the feud, with that of the player.
class FeudStandings : public Component {
public:
    void Describe(Fields& f) override;
    void Show();

private:
    std::vector<Ref<FeudStandingRow>> rows;
    Ref<SceneObject> emptyNotice;
};
