#pragma once

#include "engine/canvas/Graphic.h"
#include "engine/canvas/Sprite.h"
#include "engine/effects/Ribbon.h"
#include "modes/pve/rules/CylinderView.h"
#include "modes/pve/rules/LeagueMap.h"

class MapPackage;

/// Draws the map's cylinder: its striped ground up to the horizon, and on it the roads with their running footlights.
class MapGround : public Graphic {
public:
    void Describe(Fields& f) override;

    /// The map must outlive its use here; null shows nothing.
    void SetMap(const LeagueMap* newMap, Ref<MapPackage> newPackage);
    /// `seconds` moves the footlights on.
    void Show(const CylinderView& newView, float seconds);
    /// Lights the roads that leave `from` only up to that fraction of their length. Null lights all open roads.
    void SetWalk(const LeagueMap::Node* from, float fraction);

protected:
    void BuildMesh(CanvasMesh& mesh) override;

private:
    void AddStripes(CanvasMesh& mesh) const;
    void AddMarks(CanvasMesh& mesh) const;
    void AddRoad(CanvasMesh& mesh, const LeagueMap::Road& road, float extraWidth, Color color);
    void AddFootlights(CanvasMesh& mesh, const LeagueMap::Road& road, float litFraction) const;
    void AddHorizon(CanvasMesh& mesh);
    /// The point of a line of the ground that is seen at that fraction of the screen's width.
    Vec2 GetPointAcross(float degrees, float fraction) const;
    bool IsSeen(Vec2 ground) const { return ground.y > view.GetNearEdge() && ground.y < view.GetHorizon(); }

    SpritePtr band;
    SpritePtr spot;
    Color inkColor;
    Color unlitColor;
    float roadWidth = 44;
    float inkWidth = 4;

    const LeagueMap* map = nullptr;
    Ref<MapPackage> package;
    CylinderView view;
    /// The footlights have run on by this fraction of the gap between two.
    float lightPhase = 0;
    const LeagueMap::Node* walkStart = nullptr;
    float walked = 0;
    std::vector<RibbonPoint> ribbon;
};
