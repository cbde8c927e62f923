/*
 * Reads from the living interface what a pointer could touch and gives places, panels and pop-ups
 * short names. Widgets and CanTouch both go from a visible part up to the object that listens, so
 * a hit on a button's label counts as a hit on the button. The names serve as keys in the monkeys'
 * memory and in their reports, so a change to how they are built makes older memories useless.
 */
#include "tests/monkey/UiQuery.h"

#include <algorithm>
#include <regex>
#include <set>
#include <string_view>

#include "engine/core/EnumNames.h"
#include "engine/platform/Driver.h"
#include "engine/platform/Screen.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/controls/Control.h"
#include "foundation/GameStateManager.h"
#include "ui/GameUI.h"
#include "ui/menus/ActivePanels.h"
#include "ui/sandbox/Panel_SandboxMenu.h"

using namespace engine;

namespace {

// A disabled component doesn't count, so the search in FindListening goes on to the parent.
bool Listens(const Component& component) {
    return component.IsActiveAndEnabled() &&
           (dynamic_cast<const PressListener*>(&component) ||
            dynamic_cast<const ClickListener*>(&component) || dynamic_cast<const DragListener*>(&component));
}

// This object, or the nearest one above it, that reacts to the pointer. Null if there is none.
const SceneObject* FindListening(const SceneObject* object) {
    for (; object; object = object->Parent())
        if (std::ranges::any_of(object->Components(), [](const Component* part) { return Listens(*part); }))
            return object;
    return nullptr;
}

// Rectangles that don't meet give a size of zero, never a negative one. For 0 to 10 and 20 to 30,
// low is 20, the smaller end is 10, and max lifts it to 20.
Rect Intersect(const Rect& a, const Rect& b) {
    const Vector2 low(std::max(a.x, b.x), std::max(a.y, b.y));
    return Rect::FromCorners(low, {std::max(low.x, std::min(a.Max().x, b.Max().x)),
                                   std::max(low.y, std::min(a.Max().y, b.Max().y))});
}

std::vector<Ref<Component>> FindPanels() {
    std::vector<Ref<Component>> panels;
    for (Component* part : GameUI::m_Instance->Object().GetAllBelow<Component>(true))
        if (std::string_view(part->Type().name).starts_with("Panel_")) panels.emplace_back(part);
    return panels;
}

std::vector<std::string> NamesOfPanels(bool onlyShown) {
    static std::vector<Ref<Component>> panels;  // cached, as looking for them takes longer than an act
    // The list is static and outlives the interface. A first entry that has become null shows that
    // its panel is gone, and the panels are looked for again.
    if (panels.empty() || !panels.front()) panels = FindPanels();
    std::set<std::string> names;
    // Several panels of one type share a name, and the set keeps it once. One shown panel is
    // enough for the type to count as shown.
    for (const Ref<Component>& panel : panels)
        if (panel && (panel->IsActiveAndEnabled() || !onlyShown)) names.insert(panel->Type().name);
    return {names.begin(), names.end()};
}

}  // namespace

std::vector<UiQuery::Widget> UiQuery::Widgets() {
    const Rect screen{0.0f, 0.0f, Screen::Size().x, Screen::Size().y};
    std::vector<Widget> widgets;
    std::set<const SceneObject*> seen;
    // The layout has to be up to date before PixelRect is read below.
    LayOutInterface();
    for (const Canvas* canvas : Canvas::All()) {
        if (!canvas->m_TakesHits) continue;
        for (const ShownWidget& shown : ShownWidgets(*canvas)) {
            if (!shown.look.takesHits || !shown.widget->TakesHits()) continue;
            const SceneObject* object = FindListening(&shown.widget->Object());
            // A button's background and its label lead to the same object, which is listed once,
            // with the rectangle of the part that came first.
            if (!object || !seen.insert(object).second) continue;
            Rect rect = Intersect(shown.element->PixelRect(), screen);
            if (shown.look.clip) rect = Intersect(rect, *shown.look.clip);
            // Less than a pixel remains of what lies off the screen or is clipped away, as in a
            // scrolled list.
            if (rect.width >= 1.0f && rect.height >= 1.0f) widgets.push_back({NameOf(*object), object, rect});
        }
    }
    return widgets;
}

bool UiQuery::CanTouch(const Widget& widget, Vector2 pixels) {
    const std::vector<SceneObject*> hits = HitTest(pixels);
    // Only the first hit counts, so a widget under another one can't be touched, though Widgets
    // lists it.
    return !hits.empty() && FindListening(hits.front()) == widget.object;
}

std::string UiQuery::Place() {
    // A window in front takes precedence over the editor's panel. None() is asked first, because
    // back() must not be called on an empty list.
    std::string place = engine::NameOf(GameStateManager::GetState());
    if (!ActivePanels::None() && ActivePanels::m_Panels.back())
        return place + " " + ActivePanels::m_Panels.back()->name;
    const SceneObject* edits = GameUI::m_Instance->m_SandboxMenu->GetActiveSubMenu();
    if (GameStateManager::GetState() == GameState::SANDBOX && edits) place += " " + edits->name;
    return place;
}

std::string UiQuery::PopUp() {
    if (ActivePanels::None() || !ActivePanels::m_Panels.back()) return "";
    const std::string& name = ActivePanels::m_Panels.back()->name;
    // Other windows give an empty text, which Play takes for no pop-up.
    if (!name.starts_with("PopUp") && name != "Status") return "";
    std::string text = name + ": " + Driver::TextOf(name);
    // Has to come before the regex, whose dot doesn't match a line break. It also keeps the text
    // on one line of the report.
    std::ranges::replace(text, '\n', ' ');
    // The question marks make each match as short as possible: Delete “A” or “B”? becomes Delete …
    // or …? and keeps the word between the names.
    return std::regex_replace(text, std::regex("<#.*?</color>|“.*?”"), "…");
}

std::vector<std::string> UiQuery::ShownPanels() {
    return NamesOfPanels(true);
}

std::vector<std::string> UiQuery::AllPanels() {
    return NamesOfPanels(false);
}

std::vector<std::string> UiQuery::AllControls() {
    // Rows of a list share a name, which the set keeps once.
    std::set<std::string> names;
    for (const Control* control : GameUI::m_Instance->Object().GetAllBelow<Control>(true))
        names.insert(NameOf(control->Object()));
    return {names.begin(), names.end()};
}

std::string UiQuery::NameOf(const SceneObject& widget) {
    std::string name = widget.name;
    // The path ends below the nearest canvas, whose own name is left out.
    for (const SceneObject* above = widget.Parent(); above && !above->Get<Canvas>(); above = above->Parent())
        name = above->name + "/" + name;
    return name;
}
