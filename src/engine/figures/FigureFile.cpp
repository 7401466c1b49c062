/*
 * Parses a description of figures once and looks up its contents by name. The skeleton and the
 * poses are read in the constructor; models and prints are put together at each request from a
 * document in which `Dress` has merged a member of the cast with an outfit.
 */
#include "engine/figures/FigureFile.h"

#include <fmt/format.h>

#include "engine/base/Log.h"
#include "engine/clay/ClayReader.h"
#include "engine/figures/Prints.h"

namespace {

/// The member of the cast, and the outfit or an empty text.
std::pair<std::string_view, std::string_view> SplitName(std::string_view figure) {
    // "oma#Gala" becomes "oma" and "Gala", both views into `figure`.
    const size_t mark = figure.find('#');
    if (mark == std::string_view::npos) return {figure, ""};
    return {figure.substr(0, mark), figure.substr(mark + 1)};
}

}  // namespace

// Members are initialised in the order of their declaration: the document is parsed from the
// member `text`, since `fileText` is already moved from. Poses come last because `ReadPose` needs
// the skeleton and the expressions.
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

bool FigureFile::HasFigure(std::string_view figure) const {
    const auto [name, outfit] = SplitName(figure);
    const JsonView member = document.GetRoot()["cast"][name];
    // The outfit has to be listed with the member himself; one that stands only in the shared
    // "outfits" does not count.
    return member && (outfit.empty() || member["outfits"][outfit]);
}

ClayModel FigureFile::ReadModel(std::string_view figure) const {
    return ReadClayModel(document.GetRoot(), Dress(figure).GetRoot());
}

std::vector<std::string> FigureFile::GetPrints(std::string_view figure) const {
    return ComposePrints(document.GetRoot(), Dress(figure).GetRoot());
}

JsonView FigureFile::GetMember(std::string_view figure) const {
    if (!HasFigure(figure)) Throw("There is no figure \"{}\"", figure);
    return document.GetRoot()["cast"][SplitName(figure).first];
}

JsonDocument FigureFile::Dress(std::string_view figure) const {
    const JsonView member = GetMember(figure);
    const std::string_view outfit = SplitName(figure).second;
    std::map<std::string_view, std::string> values;
    std::vector<std::string> moreParts;
    // Later layers win: the shared outfit covers the member's own keys, and his own version of it
    // covers both. A key is replaced as a whole, except that the parts under "more" are collected
    // from each layer: [a] and [b] become [a,b].
    for (const JsonView layer : {member, document.GetRoot()["outfits"][outfit], member["outfits"][outfit]}) {
        for (const auto& [key, value] : layer.GetMembers()) values[key] = value.Serialize();
        for (const JsonView part : layer["more"].GetElements()) moreParts.push_back(part.Serialize());
    }
    values["more"] = fmt::format("[{}]", fmt::join(moreParts, ","));

    std::string dressed;
    for (const auto& [key, value] : values) dressed += fmt::format("\"{}\":{},", key, value);
    return JsonDocument::Parse("{" + dressed + "}", figure);
}

Pose FigureFile::ReadPose(JsonView json) const {
    Pose pose;
    pose.ReadTurns(json, skeleton);
    pose.offset = json["at"].AsVec3(pose.offset);
    // Without "floor" the pose stands on its soles, "body" lays it on its body, and another text
    // leaves both shares 0, which `Figure::ShowPose` takes as flying.
    pose.onSoles = json["floor"] ? 0 : 1;
    pose.onBody = json["floor"].AsText("") == "body" ? 1 : 0;
    pose.towardsCamera = json["camera"].AsFloat(pose.towardsCamera);
    pose.capeDirection = json["cape"].AsVec3(pose.capeDirection);
    if (json["face"]) pose.face = GetFace(json["face"].AsText());
    return pose;
}

int FigureFile::GetFace(std::string_view name) const {
    const auto faces = document.GetRoot()["faces"]["expressions"].GetMembers();
    const auto face = std::ranges::find(faces, name, &JsonView::Member::key);
    if (face == faces.end()) Throw("There is no expression \"{}\"", name);
    return static_cast<int>(face - faces.begin());
}
