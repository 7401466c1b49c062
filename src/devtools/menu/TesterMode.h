#pragma once

/// The tester mode of this device (`Platform::iapIgnoreMode`), which lasts until it is switched off again. It counts
/// only in a program with the developers' menu.
namespace TesterMode {

void Restore();
void Switch(bool on);

}  // namespace TesterMode
