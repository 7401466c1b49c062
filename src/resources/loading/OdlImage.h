#pragma once

#include "engine/scene/Component.h"

/// Loads the picture that its template names into the image of its object, when it is first shown. The name is a path,
/// or the id of a row of `ODLMiscData`.
class OdlImage : public Component {
public:
    void Describe(Fields& f) override;
    void OnFirstFrame() override;

private:
    std::string odlPath;
    std::string odlId;
};
