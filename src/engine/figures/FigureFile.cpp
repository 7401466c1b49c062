#include "engine/figures/FigureFile.h"

#include "engine/base/Log.h"
#include "engine/clay/ClayReader.h"
#include "engine/figures/Prints.h"

FigureFile::FigureFile(std::string fileText, std::string_view source)
    : text(std::move(fileText)),
      document(JsonDocument::Parse(text, source)),
      skeleton(ReadSkeleton(document.GetRoot())) {
    for (const auto& [name, json] : document.GetRoot()["poses"].GetMembers()) poses.emplace(name, ReadPose(json));
}

std::vector<std::string> FigureFile::GetCast() const {
    std::vector<std::string> names;
    for (const auto& member : document.GetRoot()["cast"].GetMembers()) names.emplace_back(member.key);
    return names;
}

const Pose& FigureFile::GetPose(std::string_view name) const {
    const auto found = poses.find(name);
    if (found == poses.end()) Throw("There is no pose \"{}\"", name);
    return found->second;
}

ClayModel FigureFile::ReadModel(std::string_view figure) const {
    return ReadClayModel(document.GetRoot(), GetFigure(figure));
}

std::vector<std::string> FigureFile::GetPrints(std::string_view figure) const {
    return ComposePrints(document.GetRoot(), GetFigure(figure));
}

JsonView FigureFile::GetFigure(std::string_view name) const {
    const JsonView figure = document.GetRoot()["cast"][name];
    if (!figure) Throw("There is no figure \"{}\"", name);
    return figure;
}

Pose FigureFile::ReadPose(JsonView json) const {
    Pose pose;
    pose.ReadTurns(json, skeleton);
    pose.offset = json["at"].AsVec3(pose.offset);
    pose.onSoles = json["floor"] ? 0 : 1;
    pose.onBody = json["floor"].AsText("") == "body" ? 1 : 0;
    pose.towardsCamera = json["camera"].AsFloat(pose.towardsCamera);
    pose.capeDirection = json["cape"].AsVec3(pose.capeDirection);
    if (!json["face"]) return pose;

    const auto faces = document.GetRoot()["faces"]["expressions"].GetMembers();
    const auto face = std::ranges::find(faces, json["face"].AsText(), &JsonView::Member::key);
    if (face == faces.end()) Throw("There is no expression \"{}\"", json["face"].AsText());
    pose.face = static_cast<int>(face - faces.begin());
    return pose;
}
