#pragma once

#include <string>
#include <string_view>

class SceneObject;
class ScreenInfo;

/// The usual ways to show the scene's tip at an object. A text may be a key, and a `maxWidth` of -1 is the usual
/// width. A tip that a template configures goes to `UIToolTipController` itself.
namespace ToolTip {

/// These put the tip above or below the target, whichever is nearer to the middle of the screen.
void Show(SceneObject& target, std::string text, float maxWidth = -1);
/// Has room for a text of several lines.
void Explain(SceneObject& target, std::string_view text);
void ShowTemplate(SceneObject& target, std::string_view templateName, const ScreenInfo& info);

void ShowBelow(SceneObject& target, std::string text, float maxWidth = -1);

}  // namespace ToolTip
