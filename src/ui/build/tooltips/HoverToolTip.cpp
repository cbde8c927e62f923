/*
 * Finds the ToolTipText under the mouse or finger, measures how long it stays the same one, and
 * then shows its text in the box that GameUI owns. The state lives in variables of this file, so
 * there is one hover for the whole game. Update has to run once per frame, because it adds up
 * frame times and places the box anew each time.
 */
#include "ui/build/tooltips/HoverToolTip.h"

#include <utility>

#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/math/Rect.h"
#include "engine/platform/Input.h"
#include "engine/platform/Screen.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Element.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pointer.h"
#include "foundation/utils/Utils.h"
#include "ui/GameUI.h"
#include "ui/build/tooltips/ToolTip.h"
#include "ui/build/tooltips/ToolTipText.h"

namespace {

constexpr float HoverDelaySeconds = 0.5f, TapDisplaySeconds = 4.0f;

engine::Ref<ToolTipText> Source;
float HoverSeconds = 0.0f;
bool IsShowing = false;
// The control over which the mouse was when a key or mouse button was last pressed. The player knows what it
// does, so it shows no tooltip until the mouse has left this area. The area is stored, not the control,
// because a switch replaces its button by another one.
engine::Rect SuppressedArea;
engine::Ref<ToolTipText> Touched;  // by a finger
float SecondsSinceTouch = 0.0f;

ToolTipText* FindTouched() {
    SecondsSinceTouch += engine::Time::UnscaledFrameTime();
    if (engine::Input::MouseWentDown(0)) {
        Touched = engine::FindHovered<ToolTipText>();
        SecondsSinceTouch = 0.0f;
    }
    if (!Touched) return nullptr;
    // With m_ShowsOnTap the source outlives the release of the finger, until 4 seconds after the
    // touch began. Without it, lifting the finger drops the source at once.
    const bool stays = Touched->m_ShowsOnTap && SecondsSinceTouch <= TapDisplaySeconds;
    if (!(engine::Input::IsMouseHeld(0) || stays) || engine::Input::HasExceededTapRadius() ||
        !Touched->IsActiveAndEnabled())
        Touched = nullptr;
    return Touched;
}

ToolTipText* FindSource() {
    if (engine::Input::IsFinger()) return FindTouched();
    ToolTipText* hovered = engine::FindHovered<ToolTipText>();
    const engine::Element* element = hovered ? hovered->Object().Get<engine::Element>() : nullptr;
    // A press over no control stores an empty area, which suppresses nothing.
    if (engine::Input::AnyKeyWentDown()) SuppressedArea = element ? element->PixelRect() : engine::Rect();
    if (!SuppressedArea.Contains(engine::Input::PointerPosition())) SuppressedArea = {};
    // A width of 0 means that no area is suppressed.
    return element && SuppressedArea.width == 0.0f ? hovered : nullptr;
}

}  // namespace

void HoverToolTip::Update() {
    ToolTip& box = *GameUI::m_Instance->m_ToolTip;
    ToolTipText* source = FindSource();
    // A change to null counts too: it hides the box, and the next control has to wait the full
    // delay again.
    if (source != Source) {
        Source = source;
        HoverSeconds = 0.0f;
        if (std::exchange(IsShowing, false)) box.DisableImmediate();
    }
    // The text is read only in the frame that crosses the delay: at 0.49 s, a frame of 0.02 s
    // gives 0.51 s. After that HoverSeconds stays above the limit, so this block is skipped until
    // the source changes.
    if (source && HoverSeconds < HoverDelaySeconds) {
        HoverSeconds += engine::Time::UnscaledFrameTime();
        if (HoverSeconds < HoverDelaySeconds) return;
        const std::string text = Utils::Trim(source->GetText());
        IsShowing = !text.empty();
        if (IsShowing) engine::Input::IsFinger() ? box.Set(text) : box.SetFullText(text);
    }
    if (!IsShowing) return;
    if (engine::Input::IsFinger() && SecondsSinceTouch > HoverDelaySeconds) engine::CancelClick();
    // Every frame, because the window's size may change.
    PlaceBeside(box, *source->Object().Get<engine::Element>());
    box.Enable();
    // Otherwise the box would hide itself after 1.5 seconds without a press, although the mouse
    // still rests on the control.
    box.ResetNoInputTimer();
}

void HoverToolTip::PlaceBeside(ToolTip& box, const engine::Element& control) {
    constexpr float Gap = 16.0f, Margin = 8.0f;
    const engine::Rect rect = control.PixelRect();
    const engine::Vector2 size = box.m_RectTransform->Size(), pivot = box.m_RectTransform->Pivot();
    const engine::Vector2 screen = engine::Screen::Size();
    // Half of the box's width in pixels, plus the margin. A box 200 units wide at 2 pixels per
    // unit needs 200 * 2 / 2 + 8 = 208, so on a screen 1000 pixels wide its middle stays between
    // 208 and 792.
    const float room = size.x * box.m_RectTransform->GetCanvas()->PixelsPerUnit() / 2.0f + Margin;
    const bool isBelow = rect.Center().y > screen.y / 2.0f;
    // The player's hand covers what is straight below a fingertip.
    const float sideOffset = engine::Input::IsFinger() ? rect.width / 2.0f + room : 0.0f;
    const float middle = rect.Center().x + (rect.Center().x < screen.x / 2.0f ? sideOffset : -sideOffset);
    // The offsets lead from the wanted edge to the box's pivot. With a pivot of 0.5 and a height
    // of 100, a box below the control gets -0.5 * 100 - 16 = -66, which puts its top edge 16 units
    // under the control. Above the control it gets 50 + 16 = 66.
    box.SetScreenPosClamped(
        {engine::Clamp(middle, room, screen.x - room), isBelow ? rect.Min().y : rect.Max().y},
        (pivot.x - 0.5f) * size.x, isBelow ? (pivot.y - 1.0f) * size.y - Gap : pivot.y * size.y + Gap);
}
