#include "tests/trials/RandomEdits.h"

#include <algorithm>
#include <cmath>
#include <filesystem>

#include "bridge/joints/BridgeJoint.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/DropDown.h"
#include "engine/ui/controls/Slider.h"
#include "engine/ui/controls/TextField.h"
#include "engine/ui/controls/Toggle.h"
#include "game/GameStateSandbox.h"
#include "game/input/GameStateCommonInput.h"
#include "input/Bindings.h"
#include "level/SandboxItems.h"
#include "level/editor/SandboxInput.h"
#include "level/ramps/SplineControlPoint.h"
#include "level/shapes/CustomShape.h"
#include "level/shapes/CustomShapeHandles.h"
#include "sim/events/EventUnit.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/sandbox/Panel_SandboxMenu.h"
#include "ui/sandbox/Panel_SandboxResources.h"
#include "ui/sandbox/Panel_SandboxSettings.h"
#include "ui/sandbox/events/Panel_EventEditor.h"
#include "ui/sandbox/fields/SandboxInputField.h"
#include "ui/sandbox/shapes/Panel_ColorPicker.h"
#include "ui/sandbox/shapes/Panel_CustomShapeReset.h"
#include "ui/sandbox/shapes/Panel_SandboxEditCustomShape.h"

using namespace engine;

namespace {

std::string NameOf(const Component& widget) {
    return widget.Object().Parent()->name + "/" + widget.Object().name;
}

// Whether a pin or an anchor lies outside the shape, and so is removed when the shape's tools close.
bool HasHandlesOutside(const CustomShape* shape) {
    const auto isOutside = [&](const auto& handle) { return !shape->OverlapsPoint(handle->Position()); };
    return shape && (std::ranges::any_of(shape->m_Pins, isOutside) ||
                     std::ranges::any_of(shape->m_Anchors, isOutside));
}

std::string ToText(Vector2 offset) {
    return " by " + std::to_string(offset.x) + ", " + std::to_string(offset.y);
}

}  // namespace

std::vector<std::string> RandomEdits::Levels() {
    std::vector<std::string> names;
    for (const auto& file : std::filesystem::directory_iterator("content/levels"))
        names.push_back(file.path().stem());
    std::ranges::sort(names);
    return names;
}

void RandomEdits::CloseWindows() {
    if (PopUpMessage::IsActive()) Click("PopUpMessage/OkButton");
    for (int i = 0; i < 3 && GameStateCommonInput::IgnoreKeyboardInput(); i++) {
        Driver::PressKey(KeyCode::Escape);
        Settle();
    }
    Driver::RunFrames();
}

// Zooms in on a thing. It stands left of the middle, beside the panel on the right.
void RandomEdits::LookAt(const Component& thing) {
    Cameras::SetOrthographicSize(10.0f);
    const Vector2 place = PositionOf(thing);
    Cameras::MainTransform().SetPosition(
        {place.x + 3.0f, std::max(place.y, 4.0f), Cameras::MainTransform().Position().z});
    PointsOfView::UpdatePivotBasedOnCamera();
    Driver::RunFrames();
}

void RandomEdits::Select(SandboxItem& item) {
    Selection::ForceSelection(&item);
    Ui().m_SandboxMenu->MaybeActivateEditSubmenu();
    Driver::RunFrames(2);
}

void RandomEdits::TypeNumber(const std::string& field, float number) {
    const SceneObject* panel = Ui().m_SandboxMenu->GetActiveSubMenu();
    if (panel) TypeInto(panel->name + "/InputField" + field, std::to_string(number));
}

// Tries the item's middle, and some points around it (in metres), as other things may cover the middle.
std::optional<Vector2> RandomEdits::FindGrip(const SandboxItem& item) {
    for (const Vector2 offset : {Vector2(), Vector2(0.0f, 0.4f), Vector2(0.0f, -1.0f), Vector2(0.5f, 0.2f),
                                 Vector2(-3.0f, -2.0f), Vector2(3.0f, -2.0f), Vector2(0.2f, 1.5f)}) {
        const Vector2 pixels = OnScreen(PositionOf(item) + offset);
        Driver::MoveTo(pixels);
        if (!GameUI::IsPointerOverGameObject() && SandboxItems::GetItemUnderPos(pixels) == &item)
            return pixels;
    }
    return {};
}

Vector2 RandomEdits::RandomOffset(float x, float y) {
    const float right = m_Random.Next(), up = m_Random.Next();
    return {x * right, y * up};
}

template <class Control>
const Control* RandomEdits::FindRandom(const SceneObject& panel) {
    const auto controls = panel.GetAllBelow<Control>();
    return controls.empty() ? nullptr : controls[m_Random.Below(controls.size())];
}

void RandomEdits::ClickOn(const Component& widget, double seconds) {
    if (auto* view = widget.Object().GetInParents<ScrollView>())
        view->ScrollTo(*widget.Object().Get<Element>());
    Driver::RunFrames();
    Driver::MoveTo(widget.Object().Get<Element>()->PixelRect().Center());
    Driver::Press();
    Driver::RunSeconds(seconds);
    Driver::Release();
    Driver::RunFrames();
}

void RandomEdits::DragOnScreen(Vector2 from, Vector2 offset) const {
    Driver::MoveTo(from);
    Driver::Press();
    Driver::MoveTo(from + offset * 0.5f);
    Driver::MoveTo(from + offset);
    if (m_CancelsDrag) Driver::PressKey(KeyCode::Escape);
    Driver::Release();
    Driver::RunFrames();
}

std::string RandomEdits::ClickTwice(const SandboxItem& item) {
    const auto grip = FindGrip(item);
    if (!grip) return {};
    Selection::CancelSelection();
    Driver::RunSeconds(1.0);
    for (int i = 0; i < 2; i++) DragOnScreen(*grip, {});
    return "double click";
}

std::string RandomEdits::ClickUnsteadily(const SandboxItem& item, float pixels) {
    const auto grip = FindGrip(item);
    if (!grip) return {};
    const Vector2 slip = RandomOffset(pixels, pixels), offset(std::round(slip.x), std::round(slip.y));
    DragOnScreen(*grip, offset);
    return "click that slips" + ToText(offset);
}

std::string RandomEdits::Drag(const SandboxItem& item) {
    const auto grip = FindGrip(item);
    if (!grip) return {};
    constexpr KeyCode Keys[] = {KeyCode::LeftShift, LetterKey('X'), LetterKey('C')};
    const size_t key = m_Random.Below(12);
    const Vector2 offset = RandomOffset(200.0f, 150.0f);
    if (key < std::size(Keys))
        WhileHolding(Keys[key], [&] { DragOnScreen(*grip, offset); });
    else
        DragOnScreen(*grip, offset);
    return (key < std::size(Keys) ? "drag with key " + std::to_string(key) : "drag") + ToText(offset);
}

RandomEdits::Ids RandomEdits::SelectedIds() {
    Ids ids;
    for (const SandboxItem* selected : Selection::m_Items) ids.push_back(selected->m_UndoGuid);
    return ids;
}

// Selects the item and most others. Returns the ids of all that are selected.
RandomEdits::Ids RandomEdits::SelectManyWith(const SandboxItem& item) {
    const size_t sparing = 1 + m_Random.Below(6);
    for (SandboxItem* other : SandboxItems::m_Items) {
        const auto* anchor = other->Object().Get<BridgeJoint>();
        const bool isOnShape = anchor && anchor->IsDynamicAnchor();  // a selection frame never takes these
        if (other == &item || (!isOnShape && !OneIn(sparing))) Selection::SelectItem(other);
    }
    Driver::RunFrames();
    return SelectedIds();
}

// Pieces of the bridge follow the anchors that are dragged, and are removed when they get too long.
RandomEdits::Edit RandomEdits::DragMany(const SandboxItem& item) {
    const Ids ids = SelectManyWith(item);
    const std::string edit = Drag(item);
    return {edit.empty() ? edit : std::to_string(ids.size()) + " together: " + edit, ids};
}

RandomEdits::Edit RandomEdits::CopyOrDeleteMany(const SandboxItem& item) {
    const Ids ids = SelectManyWith(item);
    if (ids.size() < 2) return {};
    const std::string which = std::to_string(ids.size()) + " together: ";
    if (OneIn(2)) {
        Click("SandboxEdit/DeleteButton");
        return {which + "delete", ids};
    }
    Click("SandboxEdit/DuplicateButton");
    // The copies; or the originals, if none could be copied and nothing has changed.
    return {which + "copy", SelectedIds()};
}

// Drags a control point of a ramp, or a corner, pin or anchor of a shape. Pins
// and anchors that an earlier edit has left outside the shape are removed when
// its tools close, so that this edit changes the shape in any case.
RandomEdits::Edit RandomEdits::DragHandle(const SceneObject& panel, float reach) {
    constexpr const char* Tools[] = {"EditShape", "EditStaticPins", "EditDynamicAnchors"};
    const bool isRamp = panel.name == "SandboxEditRamp";
    if (!isRamp && panel.name != "SandboxEditCustomShape") return {};
    Driver::RunSeconds(1.0);  // sooner, the next click would make a double click with the one before
    Push(panel.name + (isRamp ? "/ButtonEditSpline" : "/EditShape"));
    if (!isRamp) Click(std::string("SandboxEditCustomShapeTools/") + Tools[m_Random.Below(3)]);
    std::vector<Vector2> handles;
    const SandboxItem& item = *Selection::GetSelectedItem();
    const SceneObject& object = item.Object();
    const bool losesHandles = HasHandlesOutside(object.Get<CustomShape>());
    for (const auto* handle : object.GetAllBelow<CustomShapeHandle>()) handles.push_back(PositionOf(*handle));
    for (const auto* handle : object.GetAllBelow<SplineControlPoint>())
        handles.push_back(PositionOf(*handle));
    if (handles.empty()) {
        Driver::PressKey(KeyCode::Escape);
        return {};
    }
    const Vector2 from = handles[m_Random.Below(handles.size())];
    const Vector2 offset = RandomOffset(reach, reach);
    Driver::MoveTo(OnScreen(from));
    const bool isCovered = GameUI::IsPointerOverGameObject();  // by the panel
    if (!isCovered) DragOnScreen(OnScreen(from), OnScreen(from + offset) - OnScreen(from));
    Driver::PressKey(KeyCode::Escape);
    if (isCovered) return {};
    const bool changesShape = losesHandles || (reach > 0.0f && !m_CancelsDrag);
    return {"a handle" + ToText(offset), changesShape ? Ids{item.m_UndoGuid} : Ids()};
}

// Drags an icon in the timelines.
std::string RandomEdits::DragIcon() {
    const EventUnit* icon = FindRandom<EventUnit>(Ui().m_EventEditor->Object());
    if (!icon) return {};
    const Vector2 offset = RandomOffset(300.0f, 100.0f);
    DragOnScreen(icon->Object().Get<Element>()->PixelRect().Center(), offset);
    return "an icon" + ToText(offset);
}

std::string RandomEdits::PressRandomKey() {
    using enum BindingType;
    constexpr BindingType Keys[] = {FLIP_HORIZONTAL, ROTATE_CLIPBOARD_LEFT, ROTATE_CLIPBOARD_RIGHT,
                                    DELETE_SELECTION};
    const size_t key = m_Random.Below(std::size(Keys));
    const KeyCode code = Bindings::GetBinding(Keys[key])->m_KeyCode;
    const bool holds = OneIn(3);  // the keys that turn an object repeat while they are held
    holds ? WhileHolding(code, [] { Driver::RunSeconds(0.8); }) : Driver::PressKey(code);
    return (holds ? "long key " : "key ") + std::to_string(key);
}

std::string RandomEdits::PressAnythingIn(const SceneObject& panel) {
    const Component *button = FindRandom<Button>(panel), *toggle = FindRandom<Toggle>(panel);
    if (const Component* slider = FindRandom<Slider>(panel); slider && OneIn(3)) {
        DragOnScreen(slider->Object().Get<Element>()->PixelRect().Center(), RandomOffset(100.0f, 10.0f));
        return "slide " + panel.name + "/" + NameOf(*slider);
    }
    const Component* control = !toggle || (button && !OneIn(3)) ? button : toggle;
    if (!control) return {};
    const std::string name = NameOf(*control);
    // The buttons beside a number repeat while they are held.
    const bool holds = control == button && OneIn(5);
    ClickOn(*control, holds ? 0.6 : 0.0);
    return (holds ? "hold " : "press ") + panel.name + "/" + name;
}

std::string RandomEdits::TypeAnythingIn(const SceneObject& panel) {
    static constexpr const char* Numbers[] = {"0",  "0.25", "-3.25", "1",   "2.5", "4.9",  "7.3", "12",
                                              "45", "50",   "90",    "130", "400", "-400", "same"};
    const TextField* field = FindRandom<TextField>(panel);
    if (!field) return {};
    const std::string name = field->Object().Parent()->name + "/" + NameOf(*field), own = field->Text();
    const std::string text = Numbers[m_Random.Below(std::size(Numbers))];
    ClickOn(*field);
    Driver::PressKey(KeyCode::Delete);
    Driver::Type(text == "same" ? own : text);
    Driver::PressKey(KeyCode::Return);
    return "type " + text + " into " + panel.name + "/" + name;
}

// The panel or window that the last press has opened, or else that of the selected object.
const SceneObject* RandomEdits::PanelInFront() {
    const Panel_ColorPicker& colors = *Ui().m_SandboxEditCustomShape->m_ColorPicker;
    if (Ui().m_CustomShapeReset->IsActiveAndEnabled()) return &Ui().m_CustomShapeReset->Object();
    return colors.IsActiveAndEnabled() ? &colors.Object() : Ui().m_SandboxMenu->GetActiveSubMenu();
}

// Uses this panel. If that only opens another panel, goes on there until something has changed.
RandomEdits::Edit RandomEdits::EditInPanel(const SceneObject& first) {
    Edit edit{"", Ids()};
    const SceneObject* panel = &first;
    for (int depth = 0; depth < 4 && panel; depth++) {
        for (const std::string& id : SelectedIds()) edit.items->push_back(id);
        const std::string next = OneIn(2) ? TypeAnythingIn(*panel) : PressAnythingIn(*panel);
        if (!next.empty()) edit.description += (edit.description.empty() ? "" : ", ") + next;
        Driver::RunSeconds(0.6);  // sooner, the next click would make a double click with the one before
        // An edit of a support pillar is no step of undo.
        const bool hasChanged = SandboxUndo::CanUndo() || Sandbox::m_UnsavedChanges;
        if (hasChanged || PopUpMessage::IsActive() || (PanelInFront() == panel && !OneIn(2))) break;
        panel = PanelInFront();
    }
    // A copy is selected now.
    for (const std::string& id : SelectedIds()) edit.items->push_back(id);
    CloseWindows();
    if (SandboxInput::EditingCustomShape() || SandboxInput::EditingRampSpline())
        Driver::PressKey(KeyCode::Escape);
    return edit;
}

std::string RandomEdits::ChooseAnyTheme() {
    Click("SandboxSettingsButton");
    DropDown& themes = *Ui().m_SandboxSettings->m_ThemeDropdown;
    themes.SetValue(static_cast<int>(m_Random.Below(themes.Options().size())));
    Driver::RunFrames();
    Click("SandboxSettingsButton");
    return "theme " + std::to_string(themes.Value());
}

std::string RandomEdits::EditDropPanel(const Component& panel, const std::string& button) {
    Click(button);
    const std::string edit = OneIn(2) ? PressAnythingIn(panel.Object()) : TypeAnythingIn(panel.Object());
    if (panel.IsActiveAndEnabled()) Click(button);
    return edit;
}

// Adds a new object: clicks on its picture in a tray, or drags it from there into the level.
RandomEdits::Edit RandomEdits::PlaceAnything() {
    static constexpr const char* Tiles[] = {"Objects/Anchor",       "Objects/Platform",    "Objects/Ramp",
                                            "Objects/Pillar",       "Objects/Island",      "Objects/Rock",
                                            "Objects/FlyingObject", "Objects/CustomShape", "Vehicles/Van",
                                            "Vehicles/Sailboat"};
    const std::string tile = Tiles[m_Random.Below(std::size(Tiles))];
    const Vector2 at = Cameras::MainTransform().Position().XY() + RandomOffset(7.0f, 4.0f);
    const bool isDragged = OneIn(2);
    const SandboxItem* item = isDragged ? Place(tile, at) : Place(tile);
    const std::string close = "SandboxCreate" + tile.substr(0, tile.find('/')) + "/CancelButton";
    if (Driver::GetClickFailureReason(close).empty())
        Click(close);  // the tray closes by itself when it would cover the object
    // Without ids, as a new anchor may have replaced a joint.
    Edit edit{(isDragged ? "drag in " : "press ") + tile, {}};
    if (item) edit.items = Ids{item->m_UndoGuid};
    return edit;
}

// Begins a drag, but ends it with Escape, so that nothing may change.
RandomEdits::Edit RandomEdits::CancelDrag(SandboxItem& item) {
    m_CancelsDrag = true;
    const SceneObject* panel = Ui().m_SandboxMenu->GetActiveSubMenu();
    const size_t offset = m_Random.Below(4);
    Edit edit = offset == 0            ? Edit{DragMany(item).description, Ids()}
                : offset == 1          ? Edit{DragIcon(), Ids()}
                : offset == 2 && panel ? DragHandle(*panel)
                                       : Edit{Drag(item), Ids()};
    m_CancelsDrag = false;
    if (!edit.description.empty()) edit.description += ", Escape";
    return edit;
}

RandomEdits::Edit RandomEdits::EditRandomly(SandboxItem& item) {
    Selection::CancelSelection();
    // While the view glides to the copies made by the last edit, a press would miss the item.
    if (GameStateSandbox::m_RemainingPan != Vector2()) Settle();
    OneIn(2) ? GameStateSandbox::FrameLevelBesideMenu() : LookAt(item);
    Driver::RunFrames();
    if (OneIn(8)) return {ClickTwice(item), Ids()};
    if (OneIn(12)) return PlaceAnything();
    if (!OneIn(4)) Select(item);  // otherwise the press of the edit selects the item
    if (OneIn(6)) return CancelDrag(item);
    const Ids own{item.m_UndoGuid};
    const SceneObject* panel = Ui().m_SandboxMenu->GetActiveSubMenu();
    // Cases 0 and 1 only click. The pointer slips by some pixels, which must not be taken for a drag.
    switch (m_Random.Below(panel ? 24 : 5)) {
        case 0: {
            Edit edit{"", Ids()};
            WhileHolding(KeyCode::LeftShift, [&] { edit.description = ClickUnsteadily(item, 1.4f); });
            return edit;
        }
        case 1:
            return {ClickUnsteadily(item, 2.8f), Ids()};
        case 2:
        case 3:
            return {Drag(item), own};
        case 4:
            return OneIn(3) ? CopyOrDeleteMany(item) : DragMany(item);
        case 5:
            return {PressRandomKey(), own};
        case 6:
            return {OneIn(3) ? DragIcon() : PressAnythingIn(Ui().m_EventEditor->Object()), {}};
        case 7:
            if (OneIn(6)) return {ChooseAnyTheme(), {}};
            return {OneIn(2) ? EditDropPanel(*Ui().m_SandboxResources, "SandboxResourcesButton")
                             : EditDropPanel(*Ui().m_SandboxSettings, "SandboxSettingsButton"),
                    {}};
        case 8:
            return DragHandle(*panel, OneIn(4) ? 0.0f : 2.0f);
        case 9: {
            const auto lists = panel->GetAllBelow<DropDown>();
            if (lists.empty()) return {};
            lists[0]->SetValue(static_cast<int>(m_Random.Below(lists[0]->Options().size())));
            return {"choose " + std::to_string(lists[0]->Value()), own};
        }
        default:
            return EditInPanel(*panel);
    }
}
