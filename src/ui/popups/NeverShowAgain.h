#pragma once

#include "progress/PopUpWarningCategory.h"

namespace engine {
class Toggle;
}

// The row in a pop-up by which the player does without it from now on. It keeps the profile's answer until
// the pop-up closes.
namespace NeverShowAgain {

void Show(engine::Toggle& toggle, PopUpWarningCategory category);
void Hide(engine::Toggle& toggle);
void Store(const engine::Toggle& toggle, PopUpWarningCategory category);

}  // namespace NeverShowAgain
