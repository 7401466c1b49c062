#pragma once

#include "engine/base/Math.h"
#include "engine/templates/TemplateRef.h"

/// Fills its object with one copy of a template on its first frame, in place of whatever stood there.
class QelTemplate : public Component {
public:
    void Describe(Fields& f) override;
    void OnFirstFrame() override;

    /// The copy takes the name of the one before it, or else of the first child.
    void InstantiateTemplate();
    void DestroyInstance() { DestroyNow(instance); }
    Ref<SceneObject> GetTemplateInstance() const { return instance; }

private:
    TemplateRef<> source;
    Vec3 templateOffset{0};
    Vec3 templateScale{1};
    bool useEulerAngles = false;
    Vec3 templateEulerAngles{0};

    Ref<SceneObject> instance;
};
