#include "battle/fight/scene/acts/ActLibrary.h"

#include "engine/animation/AnimationClip.h"
#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "engine/figures/FigureAsset.h"
#include "engine/files/Assets.h"
#include "engine/scene/World.h"

ENUM_NAMES(ActKey::Ease, Smooth, In, Out, Linear, Jump);

namespace {

constexpr std::string_view ownPrefix = "my ";
constexpr int deepestLikeness = 8;

template <class Enum>
Enum ReadEnum(JsonView json) {
    const std::optional<Enum> value = ParseEnum<Enum>(json.AsText());
    if (!value) Throw("\"{}\" means nothing here", json.AsText());
    return *value;
}

/// One number along the line of the fight, or a second one for the depth.
Vec3 ReadSpot(JsonView json) {
    return json.IsNumber() ? Vec3(json.AsFloat(), 0, 0) : Vec3(json[0].AsFloat(), 0, json[1].AsFloat());
}

void ReadWhereabouts(JsonView json, ActKey& key) {
    using enum ActKey::Anchor;
    for (const auto& [word, anchor] : {std::pair{"by", Before}, {"at", Mark}, {"mid", Middle}}) {
        if (!json[word]) continue;
        key.anchor = anchor;
        key.spot = ReadSpot(json[word]);
    }
    if (json["air"]) key.air = json["air"].AsFloat();
}

/// The same key again, so that the body stays as it is for a while.
ActKey MakeHold(ActKey key, float seconds, float shake) {
    key.time += seconds;
    key.anchor = ActKey::Anchor::Before;
    key.spot = key.spins = Vec3(0);
    key.hop = 0;
    key.shake = shake;
    key.ease = ActKey::Ease::Smooth;
    key.pose.squash = glm::mat3(1);
    key.moment.reset();
    if (key.link && key.link->kind == ActLink::Kind::Strike) key.grips.clear();
    if (key.link && key.link->kind != ActLink::Kind::Ride) key.link.reset();
    return key;
}

}  // namespace

void Splice(std::vector<ActKey>& part, const std::vector<ActKey>& keys, float time) {
    std::erase_if(part, [&](const ActKey& key) { return key.time >= time + keys.front().time; });
    for (const ActKey& key : keys) part.emplace_back(key).time += time;
}

ActLibrary& ActLibrary::Get() {
    return WorldService<ActLibrary>();
}

ActLibrary::ActLibrary() : figures(FigureAsset::LoadFile("art/wrestlers/figures-3d.json")) {
    ordinary.skeleton = figures->GetSkeleton();
    ordinary.head = ordinary.skeleton.Get("Head");
    Refresh();
}

void ActLibrary::Refresh() {
    const std::vector<std::string> paths = Assets::List("animations/acts", ".json");
    std::vector<std::filesystem::path> found;
    for (const std::string& path : paths) found.push_back(Assets::Find(path).value());
    if (found == sources) return;
    sources = std::move(found);
    acts.clear();
    places.clear();
    poses.clear();
    texts.clear();
    cues.clear();
    files.clear();
    for (const std::string& path : paths) {
        try {
            AddFile(path);
        } catch (const std::exception& fault) {
            Assets::Report("{}: {}", path, fault.what());
        }
    }
}

void ActLibrary::AddFile(const std::string& path) {
    const JsonView file = files.emplace_back(Assets::ReadJson(path)).GetRoot();
    for (const auto& [name, json] : file["places"].GetMembers()) AddPlace(name, json);
    for (const auto& [word, known] : {std::pair{"poses", &poses}, {"acts", &texts}}) {
        for (const auto& [name, json] : file[word].GetMembers()) known->insert_or_assign(std::string(name), json);
    }
    for (const auto& [name, json] : file["cues"].GetMembers()) {
        Guarded(nullptr, name, [&] { cues.insert_or_assign(std::string(name), AnimationClip::Read(name, json)); });
    }
}

void ActLibrary::AddPlace(std::string_view name, JsonView json) {
    BodyPlace place{ordinary.skeleton.Get(json["on"].AsText()), json["at"].AsVec3(Vec3(0)), json["r"].AsFloat(),
                    json["between"].AsBool(false)};
    places.insert_or_assign(std::string(name), place);
    if (!name.starts_with("L_")) return;
    place.bone = ordinary.skeleton.bones[place.bone].twin;
    place.point = Mirror(place.point);
    places.insert_or_assign(fmt::format("R{}", name.substr(1)), place);
}

std::vector<std::string> ActLibrary::GetNames() const {
    std::vector<std::string> names;
    for (const auto& [name, json] : texts) names.push_back(name);
    return names;
}

std::shared_ptr<const AnimationClip> ActLibrary::FindCues(std::string_view act) const {
    const auto found = cues.find(act);
    return found == cues.end() ? nullptr : found->second;
}

const BodyPlace& ActLibrary::GetPlace(std::string_view name) const {
    const auto found = places.find(name);
    if (found == places.end()) Throw("A body has no place \"{}\"", name);
    return found->second;
}

const Act* ActLibrary::Find(std::string_view name) {
    if (const auto known = acts.find(name); known != acts.end()) return known->second ? &*known->second : nullptr;
    const auto text = texts.find(name);
    if (text == texts.end()) return nullptr;
    // It is entered as missing first, so that an act which includes itself fails instead of reading for ever.
    std::optional<Act>& act = acts[text->first];
    try {
        act = ReadAct(name, text->second);
    } catch (const std::exception& fault) {
        Assets::Report("The act \"{}\": {}", name, fault.what());
    }
    return act ? &*act : nullptr;
}

Act ActLibrary::ReadAct(std::string_view name, JsonView json) {
    Act act;
    act.name = name;
    act.loops = json["loop"].AsBool(false);
    act.strength = json["strength"].AsInt(act.strength);
    act.then = json["then"].AsText("");
    act.ifDown = json["ifDown"].AsText("");
    act.findsHimDown = json["findsHimDown"].AsBool(false);
    act.pace = json["pace"].AsFloat(0);
    act.travel = json["travel"].AsVec2(act.travel);

    if (json["like"]) act.parts = GetIncluded(json["like"].AsText()).parts;
    const auto& [leader, partner] = act.parts;
    // The partner's keys come first, because the reactions to the leader's hits are laid over them.
    ReadPart(json["partner"], 1, act);
    ReadPart(json["keys"], 0, act);
    act.isPaired = !partner.empty();
    for (const std::vector<ActKey>& part : act.parts) {
        if (!std::ranges::is_sorted(part, {}, &ActKey::time)) Throw("Its keys are out of order");
        for (const ActKey& key : part) {
            act.length = std::max(act.length, key.time);
            if (key.moment && ActMoment{*key.moment}.IsHit()) ++act.hitCount;
        }
    }
    if (leader.empty() || act.length <= 0) Throw("It takes no time");
    return act;
}

void ActLibrary::ReadPart(JsonView json, size_t role, Act& act) {
    std::vector<ActKey>& part = act.parts[role];
    std::vector<ActKey>& partner = act.parts[1 - role];
    for (const JsonView entry : json.GetElements()) {
        const float time = entry[0].AsFloat();
        const std::string_view pose = entry[1].AsText();
        if (pose.starts_with('@')) {
            const Act& included = GetIncluded(pose.substr(1));
            Splice(part, included.parts[included.isPaired ? role : 0], time);
            continue;
        }
        const JsonView more = entry[2];
        part.push_back(ReadKey(pose, more));
        part.back().time = time;
        if (more["hold"]) part.push_back(MakeHold(part.back(), more["hold"].AsFloat(), more["strain"].AsFloat(0)));
        if (!more["reaction"]) continue;
        if (partner.empty()) partner = GetIncluded("on-guard").parts[0];
        Splice(partner, GetIncluded(more["reaction"].AsText()).parts[0], time);
    }
}

const Act& ActLibrary::GetIncluded(std::string_view act) {
    const Act* found = Find(act);
    if (!found) Throw("There is no act \"{}\" to include", act);
    return *found;
}

PoseSketch ActLibrary::ReadSketch(std::string_view pose, int depth) const {
    const auto found = poses.find(pose);
    if (found == poses.end()) Throw("There is no pose \"{}\"", pose);
    if (depth > deepestLikeness) Throw("The pose \"{}\" is like itself", pose);
    const JsonView like = found->second["like"];
    PoseSketch sketch = like ? ReadSketch(like.AsText(), depth + 1) : PoseSketch();
    sketch.Read(found->second);
    return sketch;
}

ActKey ActLibrary::ReadKey(std::string_view pose, JsonView json) const {
    PoseSketch sketch = ReadSketch(pose);
    sketch.Read(json);
    ActKey key;
    key.pose = sketch.Solve(ordinary);
    key.pose.face = figures->GetFace(sketch.face);
    key.pose.squash =
        json["flat"] ? MakeSquash(json["flat"].AsFloat(), {1, 0, 0}) : MakeSquash(json["squash"].AsFloat(1), {0, 1, 0});
    key.angles = sketch.angles;
    key.spins = {json["spin"].AsFloat(0), json["tumble"].AsFloat(0), json["flip"].AsFloat(0)};
    key.hop = json["hop"].AsFloat(0);
    key.shake = json["shake"].AsFloat(0);
    key.prop = json["prop"].AsText("");
    key.beginsRecovery = json["recovers"].AsBool(false);
    ReadWhereabouts(json, key);
    ReadContacts(json, key);
    if (json["ease"]) key.ease = ReadEnum<ActKey::Ease>(json["ease"]);
    if (json["tell"]) key.moment = ReadEnum<ActMoment::Kind>(json["tell"]);
    return key;
}

void ActLibrary::ReadContacts(JsonView json, ActKey& key) const {
    using enum ActLink::Kind;
    for (const auto& [word, kind] : {std::pair{"strike", Strike}, {"meet", Meet}, {"ride", Ride}}) {
        const JsonView link = json[word];
        if (!link) continue;
        key.link = {kind, GetPlace(link[0].AsText()), GetPlace(link[1].AsText()), link[2].AsVec3(ActLink().side)};
        if (kind != Strike) continue;
        key.grips.push_back({key.link->own, key.link->other});
        key.ease = ActKey::Ease::In;
        key.moment = ActMoment::Kind::Hit;
    }
    for (const auto& [limb, grip] : json["grip"].GetMembers()) {
        const std::string_view place = (grip.IsText() ? grip : grip[0]).AsText();
        const bool isOwn = place.starts_with(ownPrefix);
        key.grips.push_back({GetPlace(limb), GetPlace(place.substr(isOwn ? ownPrefix.size() : 0)), isOwn});
        if (grip.IsArray()) key.grips.back().side = grip[1].AsVec3();
    }
    for (const ActGrip& grip : key.grips) {
        const std::string& bone = ordinary.skeleton.bones[grip.limb.bone].name;
        if (!bone.ends_with("Hand") && !bone.ends_with("Foot")) Throw("Only hands and feet can grip and strike");
    }
}
