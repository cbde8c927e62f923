#include "ui/build/tooltips/HoverToolTip.h"

#include <utility>

#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/math/Rect.h"
#include "engine/platform/Input.h"
#include "engine/platform/Screen.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Element.h"
#include "engine/ui/Label.h"
#include "foundation/utils/Utils.h"
#include "ui/GameUI.h"
#include "ui/build/tooltips/ToolTip.h"
#include "ui/build/tooltips/ToolTipText.h"

namespace {

constexpr float SecondsToRest = 0.5f;

engine::Ref<ToolTipText> Source;
float RestedSeconds = 0.0f;
bool IsShowing = false;
// Where a key or a button was pressed last. The player knows what is there until he has been elsewhere, also
// when a switch has changed places with its twin.
engine::Rect KnownPlace;

ToolTipText* FindSource() {
    ToolTipText* hovered = engine::Input::IsFinger() ? nullptr : ToolTipText::m_Hovered.Get();
    const engine::Element* element = hovered ? hovered->Object().Get<engine::Element>() : nullptr;
    if (engine::Input::AnyKeyWentDown()) KnownPlace = element ? element->PixelRect() : engine::Rect();
    if (!KnownPlace.Contains(engine::Input::PointerPosition())) KnownPlace = {};
    return element && KnownPlace.width == 0.0f ? hovered : nullptr;
}

// Away from the nearer edge of the screen, and so from its bar, but never under the pointer.
void PutBeside(ToolTip& box, const engine::Element& control) {
    constexpr float Gap = 16.0f, Margin = 8.0f;
    const engine::Rect place = control.PixelRect();
    const engine::Vector2 size = box.m_RectTransform->Size(), pivot = box.m_RectTransform->Pivot();
    const engine::Vector2 screen = engine::Screen::Size();
    const float room = box.m_RectTransform->PixelRect().width / 2.0f + Margin;
    const bool isBelow = place.Center().y > screen.y / 2.0f;
    box.SetScreenPosClamped(
        {engine::Clamp(place.Center().x, room, screen.x - room), isBelow ? place.Min().y : place.Max().y},
        (pivot.x - 0.5f) * size.x, isBelow ? (pivot.y - 1.0f) * size.y - Gap : pivot.y * size.y + Gap);
}

}  // namespace

void HoverToolTip::Update() {
    ToolTip& box = *GameUI::m_Instance->m_ToolTip;
    ToolTipText* source = FindSource();
    if (source != Source) {
        Source = source;
        RestedSeconds = 0.0f;
        if (std::exchange(IsShowing, false)) box.DisableImmediate();
    }
    if (source && RestedSeconds < SecondsToRest) {
        RestedSeconds += engine::Time::UnscaledFrameTime();
        if (RestedSeconds < SecondsToRest) return;
        const std::string text = Utils::Trim(source->GetText());
        IsShowing = !text.empty();
        if (IsShowing) box.SetWhole(text);
    }
    if (!IsShowing) return;
    PutBeside(box, *source->Object().Get<engine::Element>());  // the window may change its size
    box.Enable();
    box.ResetNoInputTimer();
}
