#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/base/JsonView.h"
#include "engine/clay/ClayModel.h"
#include "engine/clay/Pose.h"

/// A file that describes clay figures: one skeleton with its poses, and a cast. docs/figures.md explains its words.
/// It is constant and usable on any thread; whatever is asked for by an unknown name throws.
class FigureFile {
public:
    FigureFile(std::string text, std::string_view source);

    const std::string& GetText() const { return text; }
    std::vector<std::string> GetCast() const;
    /// A figure is a member of the cast, or one in an outfit: "oma#Gala".
    bool HasFigure(std::string_view figure) const;
    /// What the bones' objects are called before the bone's own name.
    std::string_view GetBonePrefix() const { return document.GetRoot()["bonePrefix"].AsText(""); }
    /// In the ordinary build.
    const Skeleton& GetSkeleton() const { return skeleton; }
    const Pose& GetPose(std::string_view name) const;
    /// An expression's place in the list.
    int GetFace(std::string_view name) const;

    /// The name by which players know the figure.
    std::string_view GetTitle(std::string_view figure) const { return GetMember(figure)["name"].AsText(figure); }
    ClayModel ReadModel(std::string_view figure) const;
    std::vector<std::string> GetPrints(std::string_view figure) const;

private:
    JsonView GetMember(std::string_view figure) const;
    /// The member of the cast with the keys of his outfit laid over his own.
    JsonDocument Dress(std::string_view figure) const;
    Pose ReadPose(JsonView json) const;

    std::string text;
    JsonDocument document;
    Skeleton skeleton;
    std::map<std::string, Pose, std::less<>> poses;
};
