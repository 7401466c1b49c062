#include "modes/pve/screens/map/MapScenery.h"

#include "engine/canvas/Image.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "modes/pve/screens/map/MapGround.h"
#include "modes/pve/screens/map/MapPackage.h"

COMPONENT(MapScenery);

namespace {

constexpr float venueDegreesBehindBoss = 7;
/// At this size the ink of a building in the focus is about as thick as that of the screens.
constexpr float unitsPerDrawnUnit = 1.65f;

}  // namespace

void MapScenery::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, ground, things, horizon, sky, rays, sun, skyline, buildingTemplate, SkyLineObjectBounds);
}

// Buildings take the theme's pictures in turn, so neighbours differ and the place looks the same on every visit.
void MapScenery::Build(const MapNodeTemplateData& layout, const LeagueMap& map, Ref<MapPackage> package) {
    sky->SetColor(package->skyColor);
    rays->SetColor(package->rayColor);
    sun->SetColor(package->sunColor);
    skyline->SetSprite(package->skyline);
    ground->SetMap(&map, package);

    size_t largeCount = 0;
    size_t smallCount = 0;
    for (const MapNodeClass& node : layout.Nodes) {
        const std::optional<Vec2> point = CylinderView::GetGridPoint(node.Col, node.Row);
        const bool isLarge = node.NodeType == CylinderMapNodeType::Building8x8;
        if (!point || (!isLarge && node.NodeType != CylinderMapNodeType::Building8x4)) continue;
        const std::vector<SpritePtr>& pictures = isLarge ? package->Bld_8x8 : package->Bld_8x4;
        size_t& count = isLarge ? largeCount : smallCount;
        if (!pictures.empty()) AddBuilding(pictures[count++ % pictures.size()], *point);
    }
    if (const LeagueMap::Node* boss = map.FindLastBoss())
        AddBuilding(package->venue, boss->ground + Vec2(0, venueDegreesBehindBoss));
}

void MapScenery::AddBuilding(const SpritePtr& picture, Vec2 point) {
    if (!picture) return;
    const Ref<Image> building = buildingTemplate.Instantiate(things);
    building->SetSprite(picture);
    building->GetRect().SetSize(picture->GetSize() * unitsPerDrawnUnit);
    Add(building->GetObject(), point);
}

void MapScenery::Add(Ref<SceneObject> object, Vec2 point) {
    const auto nearer = std::ranges::find_if(farToNear, [&](const Standing& other) { return other.point.y < point.y; });
    ground->GetObject().SetAsLastSibling();
    object->SetParent(things);
    object->SetSiblingIndex(nearer - farToNear.begin());
    farToNear.insert(nearer, {object, point});
}

void MapScenery::Clear() {
    for (const Standing& thing : farToNear) Destroy(thing.object);
    farToNear.clear();
    ground->SetMap(nullptr, {});
}

void MapScenery::Show(const CylinderView& view, float travelled, float seconds) {
    size_t countBehindHorizon = 0;
    for (const auto& [object, point] : farToNear) {
        countBehindHorizon += point.y > view.GetHorizon();
        object->SetActive(view.IsInSight(point));
        if (!object->IsActiveSelf()) continue;
        const CylinderView::Projection seen = view.Project(point);
        object->GetTransform().SetLocalPosition(Vec3(seen.position, 0));
        object->GetTransform().SetLocalScale(Vec3(seen.scale));
    }
    ground->GetObject().SetSiblingIndex(countBehindHorizon);
    ground->Show(view, seconds);

    horizon->GetTransform().SetLocalPosition(Vec3(view.Project({0, view.GetHorizon()}).position, 0));
    const auto [from, to] = SkyLineObjectBounds;
    skyline->GetRect().SetAnchoredPosition(glm::mix(from, to, std::clamp(travelled, 0.0f, 1.0f)));
}
