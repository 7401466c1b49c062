#pragma once

#include <filesystem>
#include <map>
#include <memory>

#include "battle/fight/scene/acts/Act.h"
#include "battle/fight/scene/acts/PoseSketch.h"
#include "engine/base/JsonView.h"
#include "engine/clay/ClayModel.h"

class FigureFile;
struct AnimationClip;

/// All that the files in animations/acts hold; what a package brings replaces what the program has. An act is read when
/// it is first asked for, and stays until `Refresh` finds other files.
class ActLibrary {
public:
    static ActLibrary& Get();
    ActLibrary();

    /// Reads the files afresh if packages have come or gone since.
    void Refresh();
    /// Null if there is none. One that is written wrongly is logged once, and counts as missing.
    const Act* Find(std::string_view name);
    std::vector<std::string> GetNames() const;
    /// The effects and sounds that go with an act, or with "NAME partner"; null if there are none.
    std::shared_ptr<const AnimationClip> FindCues(std::string_view act) const;
    /// Throws if there is none.
    const BodyPlace& GetPlace(std::string_view name) const;

private:
    template <class T>
    using ByName = std::map<std::string, T, std::less<>>;

    void AddFile(const std::string& path);
    void AddPlace(std::string_view name, JsonView json);
    Act ReadAct(std::string_view name, JsonView json);
    void ReadPart(JsonView json, size_t role, Act& act);
    const Act& GetIncluded(std::string_view act);
    ActKey ReadKey(std::string_view pose, JsonView json) const;
    void ReadContacts(JsonView json, ActKey& key) const;
    PoseSketch ReadSketch(std::string_view pose, int depth = 0) const;

    std::shared_ptr<const FigureFile> figures;
    /// Only a skeleton, of the ordinary build.
    ClayModel ordinary;
    std::vector<std::filesystem::path> sources;
    std::vector<JsonDocument> files;
    ByName<BodyPlace> places;
    ByName<JsonView> poses;
    ByName<JsonView> texts;
    ByName<std::optional<Act>> acts;
    ByName<std::shared_ptr<const AnimationClip>> cues;
};
