/*
 * Keeps texts and the index of the chosen one, and builds the open list anew each time. Open()
 * covers the canvas with a blocker, copies the template, fills and places the copy, and activates
 * it last. A click on an item or the blocker, Escape and disabling all lead to Close(), which
 * destroys both objects. An item then passes its index to SetValue(), which updates the caption
 * and calls the listeners.
 */
#include "engine/ui/controls/DropDown.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/platform/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/ScrollView.h"

namespace engine {

FIELDS_OF_DERIVED(DropDown, Control, m_Options, m_Value, m_MaxHeight, Optional, m_Caption, m_Template)

void DropDown::AddOptions(const std::vector<std::string>& options) {
    m_Options.insert(m_Options.end(), options.begin(), options.end());
    ShowCaption();
}

void DropDown::ClearOptions() {
    m_Options.clear();
    m_Value = 0;
    ShowCaption();
}

void DropDown::SetOptions(const std::vector<std::string>& options, int chosen) {
    ClearOptions();
    AddOptions(options);
    SetValue(chosen);
}

void DropDown::SetValue(int value) {
    // With three options, 7 becomes 2 and -5 becomes -1. Without options, 0 is still allowed, as
    // ClearOptions() sets it.
    value = std::clamp(value, -1, std::max(static_cast<int>(m_Options.size()) - 1, 0));
    if (value == m_Value) return;
    m_Value = value;
    ShowCaption();
    m_OnChange.Invoke(value);
}

void DropDown::ShowCaption() {
    if (!m_Caption) return;
    // A value of -1 turns into a huge index here, so the sign is tested before the index is used.
    // The caption is then empty.
    const auto index = static_cast<size_t>(m_Value);
    m_Caption->SetText(m_Value >= 0 && index < m_Options.size() ? m_Options[index] : "");
}

void DropDown::Created() {
    if (m_Template) m_Template->SetActive(false);
    // Without options, the caption keeps the text it already has.
    if (!m_Options.empty()) ShowCaption();
}

void DropDown::Disabled() {
    Close();
    Control::Disabled();
}

void DropDown::Clicked(PointerEvent& event) {
    if (event.button == 0 && IsInteractable()) Open();
}

void DropDown::Open() {
    if (IsOpen() || !m_Template || !IsActiveAndEnabled()) return;
    AddBlocker();
    SceneObject& list = SceneObject::Copy(*m_Template, &Object());
    m_OpenList = &list;
    list.name = "Dropdown List";
    if (Element* element = list.Get<Element>()) element->m_IsOnTop = true;
    AddItems(list);
    PlaceList();
    // Comes after filling and placing, so that the list never appears half built.
    list.SetActive(true);
    SetFocus(this);
    IgnoreSecondClick();
}

// Escape closes only the list. Without ConsumePress(), the window around the control would close, too.
void DropDown::ReadKeys() {
    if (!IsOpen() || !Input::WentDown(KeyCode::Escape)) return;
    Input::ConsumePress(KeyCode::Escape);
    Close();
}

void DropDown::AddItems(SceneObject& list) {
    SceneObject* original = list.FindBelow("Item");
    if (!original) return;
    for (size_t i = 0; i < m_Options.size(); i++) {
        // The copies go beside the original, which stays the pattern for the whole loop and is
        // hidden only afterwards.
        SceneObject& item = SceneObject::Copy(*original, original->Parent());
        item.name = "Item " + std::to_string(i) + ": " + m_Options[i];
        item.SetActive(true);
        // The list is still inactive at this point, so the search has to include inactive objects.
        if (Label* label = item.GetBelow<Label>(InactiveToo)) label->SetText(m_Options[i]);
        if (SceneObject* mark = item.FindBelow("Mark")) mark->SetActive(static_cast<int>(i) == m_Value);
        if (Button* button = item.Get<Button>())
            button->m_OnClick.Add(this, [this, i] {
                // Closing first means that listeners of m_OnChange already find IsOpen() false.
                Close();
                SetValue(static_cast<int>(i));
            });
    }
    original->SetActive(false);
}

// Makes the list as high as its items need. It opens below the control, or above if there is more room.
void DropDown::PlaceList() {
    Element* list = m_OpenList->Get<Element>();
    const Canvas* canvas = list ? list->GetCanvas() : nullptr;
    if (!canvas) return;
    // The items were only just added, so they are arranged before any size is read.
    Layout::Arrange(*list);
    if (const ScrollView* view = m_OpenList->GetBelow<ScrollView>(InactiveToo); view && view->Content()) {
        // The part of the list's height that isn't the view. With a list of 150, a view of 140 and
        // content of 500, 510 is wanted and a m_MaxHeight of 320 wins.
        const float around = list->Size().y - view->GetElement().Size().y;
        list->SetSize({list->Size().x, std::min(view->Content()->Size().y + around, m_MaxHeight)});
    }
    const Element& own = GetElement();
    const float height = list->Size().y, pixelsPerUnit = canvas->PixelsPerUnit();
    const Rect pixels = own.PixelRect();
    const float roomBelow = pixels.y / pixelsPerUnit;
    const float roomAbove = canvas->Size().y - pixels.Max().y / pixelsPerUnit;
    // A list of 200 with 150 below and 400 above opens upwards. With 250 below it opens downwards,
    // although there is more room above.
    const bool opensDown = roomBelow >= height + 8.0f || roomBelow >= roomAbove;
    list->SetAnchors(opensDown ? Anchors{{0.0f, 0.0f}, {1.0f, 0.0f}} : Anchors{{0.0f, 1.0f}, {1.0f, 1.0f}});
    // The pivot is the edge next to the control, so the list extends away from it, with a gap of 4
    // units.
    list->SetPivot({0.5f, opensDown ? 1.0f : 0.0f});
    list->SetPosition({0.0f, opensDown ? -4.0f : 4.0f});
}

// Covers the whole canvas with an invisible button that closes the list.
void DropDown::AddBlocker() {
    Canvas* canvas = GetElement().GetCanvas();
    if (!canvas) return;
    SceneObject& blocker = SceneObject::Make("Blocker", &canvas->Object());
    m_Blocker = &blocker;
    Element& element = blocker.Add<Element>();
    element.SetAnchors({{0.0f, 0.0f}, {1.0f, 1.0f}});
    element.SetOffsets({}, {});
    blocker.Add<Image>().m_Color = Color::Clear();
    blocker.Add<Button>().m_OnClick.Add(this, [this] { Close(); });
}

void DropDown::Close() {
    // Another widget may have the focus by now, for example when Disabled() calls this, and must
    // keep it.
    if (FocusedWidget() == this) SetFocus(nullptr);
    // The objects are destroyed at once, so that nobody finds them any more. Their memory stays valid while
    // the click on an item is still handled.
    if (m_OpenList) m_OpenList->DestroyNow();
    // Neither reference is reset here; IsOpen() relies on a Ref becoming false when its object is
    // destroyed.
    if (m_Blocker) m_Blocker->DestroyNow();
}

}  // namespace engine
