#include "ui/widgets/EnterKey.h"

#include <utility>

#include "engine/content/Content.h"
#include "engine/content/FieldValues.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/controls/Button.h"
#include "game/input/GameStateCommonInput.h"
#include "ui/menus/MenuKeys.h"

FIELDS_OF(EnterKey)

namespace {

bool IsHighlighted(const engine::Button& button) {
    const auto* plate = button.Object().Get<engine::Image>();
    engine::Color accent;
    return plate && engine::FindStyleColor("accent", accent) && plate->m_Color == accent;
}

}  // namespace

void EnterKey::Update() {
    const bool readsKeys = !GameStateCommonInput::IgnoreKeyboardInputForPanel(Object());
    if (!std::exchange(m_ReadsKeys, readsKeys) || !readsKeys || !MenuKeys::Confirms()) return;
    for (const engine::Button* button : Object().GetAllBelow<engine::Button>())
        if (button->IsInteractable() && IsHighlighted(*button)) return button->m_OnClick.Invoke();
}
