#pragma once

#include "core/Singleton.h"
#include "engine/files/Assets.h"
#include "resources/bundles/ODBPackageInfo.h"
#include "resources/loading/QelResourceManager.h"

class Animator;

/// Loads a character's package of animations and puts its clips into his animator, and into the fight camera's if
/// one is given. A package that cannot be had leaves both as they are.
class ODBManager : public Singleton<ODBManager> {
public:
    void LoadODBPackageFromResource(Ref<Animator> character, Ref<Animator> camera, const ODBPackageInfo& info);
    /// Waits for the package's bundle first.
    Routine LoadODBPackageCo(Ref<Animator> character, Ref<Animator> camera, ODBPackageInfo info);
    /// Waits until the package's bundle is loaded, or cannot be had.
    static Routine LoadBundle(std::string name, Outcome* outcome = nullptr);
    /// Loads the package of a template's name, unless the template is there. It may still be missing afterwards: a slow
    /// download goes on by itself.
    static Routine LoadTemplate(std::string path, ODBPackageType type);
    /// The `T` of a package's template, or of the default one if that is missing or faulty.
    template <class T>
    static Ref<T> FindTemplate(const std::string& path, const std::string& defaultPath) {
        for (const std::string& each : {path, defaultPath}) {
            const auto prototype = QelResourceManager::LoadResource<Ref<SceneObject>>(each);
            const Ref<T> found = prototype ? Ref<T>(prototype->GetComponent<T>()) : nullptr;
            if (found) return found;
            if (prototype) Assets::Report("The template {} has no {}", each, GetTypeName(typeid(T)));
        }
        return nullptr;
    }
    /// Waits for loads of packages, but not long. A slow one goes on by itself.
    static Routine AwaitBriefly(std::vector<RoutineHandle> loads);
};
