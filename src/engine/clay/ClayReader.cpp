#include "engine/clay/ClayReader.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/base/JsonView.h"
#include "engine/base/Log.h"
#include "engine/clay/Outline.h"
#include "engine/clay/Pose.h"

namespace {

constexpr float usualSoftness = 10;
constexpr int limbsInASection = 4;
/// From the drawing's units, y down, to the figure's.
constexpr Vec2 outlineScale{1.2f, -1.2f};

void AddBone(Skeleton& skeleton, Skeleton::Bone bone) {
    const bool isPaired = bone.name.starts_with("L_");
    const int place = skeleton.GetCount();
    bone.twin = isPaired ? place + 1 : place;
    skeleton.bones.push_back(bone);
    if (!isPaired) return;
    bone.name.front() = 'R';
    bone.twin = place;
    bone.parent = skeleton.bones.at(bone.parent).twin;
    if (bone.leader != Skeleton::none) bone.leader = skeleton.bones[bone.leader].twin;
    bone.offset = Mirror(bone.offset);
    for (Vec4& bumper : bone.bumpers) bumper.x = -bumper.x;
    skeleton.bones.push_back(bone);
}

/// A radius around the joint, or a list of spheres.
std::vector<Vec4> ReadBumpers(JsonView json) {
    if (json.IsNumber()) return {Vec4(0, 0, 0, json.AsFloat())};
    std::vector<Vec4> bumpers;
    for (const JsonView sphere : json.GetElements()) bumpers.push_back(sphere.AsVec4());
    return bumpers;
}

Color ReadColor(JsonView json) {
    const std::optional<Color> color = Color::FromHex(json.AsText());
    if (!color) Throw("\"{}\" is no colour", json.AsText());
    return *color;
}

/// Two colours, or one whose shade is made from it.
Tones ReadTones(JsonView json) {
    constexpr Color shade{0.84f, 0.72f, 0.7f};
    if (json.IsText()) return {ReadColor(json), ReadColor(json) * shade};
    const std::vector<JsonView> colors = json.GetElements();
    return {ReadColor(colors.at(0)), ReadColor(colors.at(1))};
}

ClayPart::Print ReadPrint(std::string_view name) {
    if (name.empty()) return ClayPart::Print::None;
    if (name == "chest") return ClayPart::Print::Chest;
    if (name == "face") return ClayPart::Print::Face;
    if (name == "flat") return ClayPart::Print::FlatFace;
    Throw("There is no print \"{}\"", name);
}

/// A smooth line through the points.
std::vector<Vec3> SmoothLine(const std::vector<Vec3>& points) {
    if (points.size() == 2) return points;
    std::vector<Vec3> line{points.front()};
    for (size_t to = 1; to < points.size(); ++to) {
        const Vec3 span = points[to] - points[to - 1];
        const Vec3 leaving = (to > 1 ? (points[to] - points[to - 2]) / 2.0f : span) - span;
        const Vec3 arriving = (to + 1 < points.size() ? (points[to + 1] - points[to - 1]) / 2.0f : span) - span;
        for (int step = 1; step <= limbsInASection; ++step) {
            const float t = static_cast<float>(step) / limbsInASection;
            line.push_back(points[to - 1] + t * span + t * (1 - t) * ((1 - t) * leaving - t * arriving));
        }
    }
    return line;
}

std::vector<Vec4> ReadHose(JsonView json, Vec3 placeScale, Vec2 radii) {
    std::vector<Vec3> points;
    for (const JsonView point : json.GetElements()) points.push_back(point.AsVec3() * placeScale);
    if (points.size() < 2) Throw("A piece needs a ball, a box, a plate, or a limb or hose with two points");
    std::vector<Vec4> path;
    const std::vector<Vec3> line = SmoothLine(points);
    for (const Vec3 point : line)
        path.emplace_back(point, glm::mix(radii.x, radii.y, path.size() / (line.size() - 1.0f)));
    return path;
}

ClayPiece GetMirrored(ClayPiece piece, const Skeleton& skeleton) {
    piece.bone = skeleton.bones[piece.bone].twin;
    piece.Place(glm::scale(Mat4(1), Vec3(-1, 1, 1)) * piece.toFigure);
    return piece;
}

class ModelReader {
public:
    ModelReader(JsonView file, JsonView figure) : file(file), figure(figure) {}

    ClayModel Read() {
        model.trunkSize = figure["size"].AsFloat(1);
        model.limbSize = (1 + model.trunkSize) / 2;
        model.headSize = GetBuild("head");
        model.scale = GetBuild("tall");
        ShapeSkeleton();
        for (const JsonView part : file["body"].GetElements()) AddPart(part, Skeleton::none);
        for (const JsonView part : figure["more"].GetElements()) AddPart(part, Skeleton::none);
        for (const JsonView part : figure["head"].GetElements()) {
            AddPart(part.IsText() ? file["heads"][part.AsText()] : part, model.skeleton.Get("Head"));
        }
        if (figure["cape"]) model.cape = ReadTones(figure["cape"]);
        if (model.cape && model.capeBones.empty()) Throw("A cape needs bones to hang on");
        return std::move(model);
    }

private:
    float GetBuild(std::string_view name) const { return figure["build"][name].AsFloat(1); }

    float GetSizeOn(int bone) const {
        if (bone == model.head) return model.headSize;
        return model.skeleton.bones[bone].isLimb ? model.limbSize : model.trunkSize;
    }

    void ShapeSkeleton() {
        model.skeleton = ReadSkeleton(file);
        model.head = model.skeleton.Find("Head");
        for (int i = 0; i < model.skeleton.GetCount(); ++i) {
            Skeleton::Bone& bone = model.skeleton.bones[i];
            bone.offset *= Vec3(model.trunkSize, 1, model.trunkSize);
            if (bone.name.ends_with("Clavicle")) bone.offset.x *= GetBuild("shoulders");
            for (Vec4& bumper : bone.bumpers) bumper.w *= bone.isSole ? 1 : GetSizeOn(i);
            if (bone.name.starts_with("Cape")) model.capeBones.push_back(i);
        }
        headOffset = file["headCentre"].AsVec3(Vec3(0)) * model.headSize;
        model.headCenter = model.skeleton.GetRestMatrix(model.head) * Vec4(headOffset, 1);
    }

    bool IsWorn(JsonView part) const {
        const auto isThis = [&](JsonView name) { return name.AsText() == part["name"].AsText(); };
        if (std::ranges::any_of(figure["without"].GetElements(), isThis)) return false;
        return !part["if"] || figure[part["if"].AsText()];
    }

    void AddPart(JsonView json, int carrier) {
        if (!IsWorn(json)) return;
        ClayPart part = ReadLook(json);
        part.rigidBone = json["rigid"] ? model.skeleton.Get(json["rigid"].AsText()) : carrier;
        const bool isPair = json["pair"].AsBool(false);
        for (const JsonView pieceJson : json["pieces"].GetElements()) {
            const ClayPiece piece = ReadPiece(pieceJson, part.rigidBone);
            part.pieces.push_back(piece);
            const bool isOnOneSide = model.skeleton.bones[piece.bone].twin != piece.bone;
            if (!isPair && pieceJson["both"].AsBool(isOnOneSide))
                part.pieces.push_back(GetMirrored(piece, model.skeleton));
        }
        if (part.pieces.empty() || part.pieces.front().effect != ClayPiece::Effect::Add) {
            Throw("The part \"{}\" does not begin with clay", part.name);
        }
        if (json["paint"]) {
            model.paint = part;
            return;
        }
        model.parts.push_back(part);
        if (isPair) AddOtherSide(part);
    }

    void AddOtherSide(ClayPart part) {
        for (ClayPiece& piece : part.pieces) piece = GetMirrored(piece, model.skeleton);
        if (part.rigidBone != Skeleton::none) part.rigidBone = model.skeleton.bones[part.rigidBone].twin;
        model.parts.push_back(std::move(part));
    }

    ClayPart ReadLook(JsonView json) const {
        const std::string_view colorName = json["colour"].AsText();
        const JsonView color = figure[colorName] ? figure[colorName] : file["colours"][colorName];
        if (!color) Throw("There is no colour \"{}\"", colorName);
        ClayPart part;
        part.name = json["name"].AsText();
        part.tones = ReadTones(color);
        part.print = ReadPrint(json["print"].AsText(""));
        part.cell = json["cell"].AsFloat(part.cell);
        part.form = json["form"].AsFloat(part.form);
        part.wide = json["wide"].AsFloat(part.wide);
        part.soft = json["soft"].AsFloat(part.soft);
        part.hasInk = json["ink"].AsBool(part.hasInk);
        part.isTubes = json["tubes"].AsBool(part.isTubes);
        return part;
    }

    ClayPiece ReadPiece(JsonView json, int carrier) const {
        ClayPiece piece;
        piece.bone = json["on"] ? model.skeleton.Get(json["on"].AsText()) : std::max(carrier, 0);
        if (json["cut"].AsBool(false)) piece.effect = ClayPiece::Effect::Cut;
        if (json["keep"].AsBool(false)) piece.effect = ClayPiece::Effect::Keep;
        piece.softness = json["k"].AsFloat(usualSoftness);
        piece.lineGroup = json["line"].AsInt(0);
        piece.isLit = json["lit"].AsBool(true);

        // A broader figure has bigger shapes at the same heights; only the head grows as a whole.
        const float size = json["fixed"].AsBool(false) ? 1 : GetSizeOn(piece.bone);
        const Vec3 scale{size, piece.bone == model.head ? size : 1, size};
        ReadShape(json, scale, piece);
        const Vec3 place = json["at"].AsVec3(Vec3(0)) * scale + (piece.bone == model.head ? headOffset : Vec3(0));
        const Quat turn = FromEulerDegrees(json["turn"].AsVec3(Vec3(0)));
        piece.Place(model.skeleton.GetRestMatrix(piece.bone) * MakeJointMatrix(place, turn));
        return piece;
    }

    void ReadShape(JsonView json, Vec3 scale, ClayPiece& piece) const {
        const float build = GetBuild(json["as"].AsText(""));
        piece.round = json["round"].AsFloat(0);
        if (json["ball"] || json["box"]) {
            piece.shape = json["ball"] ? ClayPiece::Shape::Ball : ClayPiece::Shape::Box;
            piece.size = json[json["ball"] ? "ball" : "box"].AsVec3() * scale.x * build;
        } else if (json["plate"]) {
            piece.shape = ClayPiece::Shape::Plate;
            piece.outline = ReadOutline(json["plate"].AsText());
            for (Vec2& corner : piece.outline) corner *= outlineScale * Vec2(scale);
            piece.size.z = json["thick"].AsFloat() * scale.z;
            piece.bend = json["bend"].AsFloat(0);
        } else {
            piece.shape = ClayPiece::Shape::Hose;
            piece.path = ReadHose(json[json["hose"] ? "hose" : "limb"], scale, json["r"].AsVec2() * scale.x * build);
        }
    }

    JsonView file;
    JsonView figure;
    ClayModel model;
    Vec3 headOffset{0};
};

}  // namespace

Skeleton ReadSkeleton(JsonView file) {
    Skeleton skeleton;
    for (const auto& [name, json] : file["skeleton"].GetMembers()) {
        Skeleton::Bone bone{.name = std::string(name),
                            .parent = json["on"] ? skeleton.Get(json["on"].AsText()) : Skeleton::none,
                            .offset = json["at"].AsVec3(Vec3(0)),
                            .isLimb = json["limb"].AsBool(false),
                            .bumpers = ReadBumpers(json["r"]),
                            .isSole = json["sole"].AsBool(false),
                            .blend = json["blend"].AsFloat(Skeleton::usualBlend),
                            .late = json["late"].AsFloat(0)};
        AddBone(skeleton, bone);
        if (!json["helper"].AsBool(false)) continue;
        bone.leader = skeleton.Get(name);
        bone.name += "_2BN";
        AddBone(skeleton, bone);
    }
    if (skeleton.bones.empty() || skeleton.GetCount() > Skeleton::maxBones) {
        Throw("A skeleton has from 1 to {} bones, not {}", Skeleton::maxBones, skeleton.GetCount());
    }

    Pose rest;
    rest.ReadTurns(file["rest"], skeleton);
    for (int i = 0; i < skeleton.GetCount(); ++i) {
        Skeleton::Bone& bone = skeleton.bones[i];
        bone.rest = rest.turns[bone.leader == Skeleton::none ? i : bone.leader];
    }
    return skeleton;
}

ClayModel ReadClayModel(JsonView file, JsonView figure) {
    return ModelReader(file, figure).Read();
}
