#include "tests/trials/AnyEdit.h"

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

std::string ToText(Vector2 way) {
    return " by " + std::to_string(way.x) + ", " + std::to_string(way.y);
}

}  // namespace

std::vector<std::string> AnyEdit::Levels() {
    std::vector<std::string> names;
    for (const auto& file : std::filesystem::directory_iterator("content/levels"))
        names.push_back(file.path().stem());
    std::ranges::sort(names);
    return names;
}

void AnyEdit::AnswerWindows() {
    if (PopUpMessage::IsActive()) Click("PopUpMessage/OkButton");
    for (int i = 0; i < 3 && GameStateCommonInput::IgnoreKeyboardInput(); i++) {
        Driver::Strike(KeyCode::Escape);
        Settle();
    }
    Driver::RunFrames();
}

// Zooms in on a thing. It stands left of the middle, beside the panel on the right.
void AnyEdit::LookAt(const Component& thing) {
    Cameras::SetOrthographicSize(10.0f);
    const Vector2 place = PlaceOf(thing);
    Cameras::View().SetPosition({place.x + 3.0f, std::max(place.y, 4.0f), Cameras::View().Position().z});
    PointsOfView::UpdatePivotBasedOnCamera();
    Driver::RunFrames();
}

void AnyEdit::Select(SandboxItem& item) {
    Selection::ForceSelection(&item);
    Hub().m_SandboxMenu->MaybeActivateEditSubmenu();
    Driver::RunFrames(2);
}

void AnyEdit::TypeNumber(const std::string& field, float number) {
    const SceneObject* panel = Hub().m_SandboxMenu->GetActiveSubMenu();
    if (panel) TypeInto(panel->name + "/InputField" + field, std::to_string(number));
}

// Tries the item's middle, and some points around it (in metres), as other things may cover the middle.
std::optional<Vector2> AnyEdit::GripOf(const SandboxItem& item) {
    for (const Vector2 way : {Vector2(), Vector2(0.0f, 0.4f), Vector2(0.0f, -1.0f), Vector2(0.5f, 0.2f),
                              Vector2(-3.0f, -2.0f), Vector2(3.0f, -2.0f), Vector2(0.2f, 1.5f)}) {
        const Vector2 pixels = OnScreen(PlaceOf(item) + way);
        Driver::MoveTo(pixels);
        if (!GameUI::IsPointerOverGameObject() && SandboxItems::GetItemUnderPos(pixels) == &item)
            return pixels;
    }
    return {};
}

Vector2 AnyEdit::AnyWay(float x, float y) {
    const float right = m_Dice.Next(), up = m_Dice.Next();
    return {x * right, y * up};
}

template <class Control>
const Control* AnyEdit::AnyIn(const SceneObject& panel) {
    const auto controls = panel.GetAllBelow<Control>();
    return controls.empty() ? nullptr : controls[m_Dice.Below(controls.size())];
}

void AnyEdit::ClickOn(const Component& widget, double seconds) {
    if (auto* view = widget.Object().GetInParents<ScrollView>())
        view->ScrollTo(*widget.Object().Get<Element>());
    Driver::RunFrames();
    Driver::MoveTo(widget.Object().Get<Element>()->PixelRect().Center());
    Driver::Press();
    Driver::RunSeconds(seconds);
    Driver::Release();
    Driver::RunFrames();
}

void AnyEdit::DragOnScreen(Vector2 from, Vector2 way) const {
    Driver::MoveTo(from);
    Driver::Press();
    Driver::MoveTo(from + way * 0.5f);
    Driver::MoveTo(from + way);
    if (m_ThinksBetter) Driver::Strike(KeyCode::Escape);
    Driver::Release();
    Driver::RunFrames();
}

std::string AnyEdit::ClickTwice(const SandboxItem& item) {
    const auto grip = GripOf(item);
    if (!grip) return {};
    Selection::CancelSelection();
    Driver::RunSeconds(1.0);
    for (int i = 0; i < 2; i++) DragOnScreen(*grip, {});
    return "double click";
}

std::string AnyEdit::ClickUnsteadily(const SandboxItem& item, float pixels) {
    const auto grip = GripOf(item);
    if (!grip) return {};
    const Vector2 slip = AnyWay(pixels, pixels), way(std::round(slip.x), std::round(slip.y));
    DragOnScreen(*grip, way);
    return "click that slips" + ToText(way);
}

std::string AnyEdit::Drag(const SandboxItem& item) {
    const auto grip = GripOf(item);
    if (!grip) return {};
    constexpr KeyCode Keys[] = {KeyCode::LeftShift, LetterKey('X'), LetterKey('C')};
    const size_t key = m_Dice.Below(12);
    const Vector2 way = AnyWay(200.0f, 150.0f);
    if (key < std::size(Keys))
        WhileHolding(Keys[key], [&] { DragOnScreen(*grip, way); });
    else
        DragOnScreen(*grip, way);
    return (key < std::size(Keys) ? "drag with key " + std::to_string(key) : "drag") + ToText(way);
}

AnyEdit::Ids AnyEdit::SelectedIds() {
    Ids ids;
    for (const SandboxItem* selected : Selection::m_Items) ids.push_back(selected->m_UndoGuid);
    return ids;
}

// Selects the item and most others. Returns the ids of all that are selected.
AnyEdit::Ids AnyEdit::SelectManyWith(const SandboxItem& item) {
    const size_t sparing = 1 + m_Dice.Below(6);
    for (SandboxItem* other : SandboxItems::m_Items) {
        const auto* anchor = other->Object().Get<BridgeJoint>();
        const bool isOnShape = anchor && anchor->IsDynamicAnchor();  // a selection frame never takes these
        if (other == &item || (!isOnShape && !OneOf(sparing))) Selection::SelectItem(other);
    }
    Driver::RunFrames();
    return SelectedIds();
}

// Pieces of the bridge follow the anchors that are dragged, and are removed when they get too long.
AnyEdit::Edit AnyEdit::DragMany(const SandboxItem& item) {
    const Ids ids = SelectManyWith(item);
    const std::string edit = Drag(item);
    return {edit.empty() ? edit : std::to_string(ids.size()) + " together: " + edit, ids};
}

AnyEdit::Edit AnyEdit::CopyOrDeleteMany(const SandboxItem& item) {
    const Ids ids = SelectManyWith(item);
    if (ids.size() < 2) return {};
    const std::string which = std::to_string(ids.size()) + " together: ";
    if (OneOf(2)) {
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
AnyEdit::Edit AnyEdit::DragHandle(const SceneObject& panel, float reach) {
    constexpr const char* Tools[] = {"EditShape", "EditStaticPins", "EditDynamicAnchors"};
    const bool isRamp = panel.name == "SandboxEditRamp";
    if (!isRamp && panel.name != "SandboxEditCustomShape") return {};
    Driver::RunSeconds(1.0);  // sooner, the next click would make a double click with the one before
    Push(panel.name + (isRamp ? "/ButtonEditSpline" : "/EditShape"));
    if (!isRamp) Click(std::string("SandboxEditCustomShapeTools/") + Tools[m_Dice.Below(3)]);
    std::vector<Vector2> handles;
    const SandboxItem& item = *Selection::GetSelectedItem();
    const SceneObject& object = item.Object();
    const bool losesHandles = HasHandlesOutside(object.Get<CustomShape>());
    for (const auto* handle : object.GetAllBelow<CustomShapeHandle>()) handles.push_back(PlaceOf(*handle));
    for (const auto* handle : object.GetAllBelow<SplineControlPoint>()) handles.push_back(PlaceOf(*handle));
    if (handles.empty()) {
        Driver::Strike(KeyCode::Escape);
        return {};
    }
    const Vector2 from = handles[m_Dice.Below(handles.size())];
    const Vector2 way = AnyWay(reach, reach);
    Driver::MoveTo(OnScreen(from));
    const bool isCovered = GameUI::IsPointerOverGameObject();  // by the panel
    if (!isCovered) DragOnScreen(OnScreen(from), OnScreen(from + way) - OnScreen(from));
    Driver::Strike(KeyCode::Escape);
    if (isCovered) return {};
    const bool changesShape = losesHandles || (reach > 0.0f && !m_ThinksBetter);
    return {"a handle" + ToText(way), changesShape ? Ids{item.m_UndoGuid} : Ids()};
}

// Drags an icon in the timelines.
std::string AnyEdit::DragIcon() {
    const EventUnit* icon = AnyIn<EventUnit>(Hub().m_EventEditor->Object());
    if (!icon) return {};
    const Vector2 way = AnyWay(300.0f, 100.0f);
    DragOnScreen(icon->Object().Get<Element>()->PixelRect().Center(), way);
    return "an icon" + ToText(way);
}

std::string AnyEdit::StrikeAnyKey() {
    using enum BindingType;
    constexpr BindingType Keys[] = {FLIP_HORIZONTAL, ROTATE_CLIPBOARD_LEFT, ROTATE_CLIPBOARD_RIGHT,
                                    DELETE_SELECTION};
    const size_t key = m_Dice.Below(std::size(Keys));
    const KeyCode code = Bindings::GetBinding(Keys[key])->m_KeyCode;
    const bool holds = OneOf(3);  // the keys that turn an object repeat while they are held
    holds ? WhileHolding(code, [] { Driver::RunSeconds(0.8); }) : Driver::Strike(code);
    return (holds ? "long key " : "key ") + std::to_string(key);
}

std::string AnyEdit::PressAnythingIn(const SceneObject& panel) {
    const Component *button = AnyIn<Button>(panel), *toggle = AnyIn<Toggle>(panel);
    if (const Component* slider = AnyIn<Slider>(panel); slider && OneOf(3)) {
        DragOnScreen(slider->Object().Get<Element>()->PixelRect().Center(), AnyWay(100.0f, 10.0f));
        return "slide " + panel.name + "/" + NameOf(*slider);
    }
    const Component* control = !toggle || (button && !OneOf(3)) ? button : toggle;
    if (!control) return {};
    const std::string name = NameOf(*control);
    // The buttons beside a number repeat while they are held.
    const bool holds = control == button && OneOf(5);
    ClickOn(*control, holds ? 0.6 : 0.0);
    return (holds ? "hold " : "press ") + panel.name + "/" + name;
}

std::string AnyEdit::TypeAnythingIn(const SceneObject& panel) {
    static constexpr const char* Numbers[] = {"0",  "0.25", "-3.25", "1",   "2.5", "4.9",  "7.3", "12",
                                              "45", "50",   "90",    "130", "400", "-400", "same"};
    const TextField* field = AnyIn<TextField>(panel);
    if (!field) return {};
    const std::string name = field->Object().Parent()->name + "/" + NameOf(*field), own = field->Text();
    const std::string text = Numbers[m_Dice.Below(std::size(Numbers))];
    ClickOn(*field);
    Driver::Strike(KeyCode::Delete);
    Driver::Type(text == "same" ? own : text);
    Driver::Strike(KeyCode::Return);
    return "type " + text + " into " + panel.name + "/" + name;
}

// The panel or window that the last press has opened, or else that of the selected object.
const SceneObject* AnyEdit::PanelInFront() {
    const Panel_ColorPicker& colors = *Hub().m_SandboxEditCustomShape->m_ColorPicker;
    if (Hub().m_CustomShapeReset->IsOn()) return &Hub().m_CustomShapeReset->Object();
    return colors.IsOn() ? &colors.Object() : Hub().m_SandboxMenu->GetActiveSubMenu();
}

// Uses this panel. If that only opens another panel, goes on there until something has changed.
AnyEdit::Edit AnyEdit::EditInPanel(const SceneObject& first) {
    Edit edit{"", Ids()};
    const SceneObject* panel = &first;
    for (int depth = 0; depth < 4 && panel; depth++) {
        for (const std::string& id : SelectedIds()) edit.items->push_back(id);
        const std::string next = OneOf(2) ? TypeAnythingIn(*panel) : PressAnythingIn(*panel);
        if (!next.empty()) edit.words += (edit.words.empty() ? "" : ", ") + next;
        Driver::RunSeconds(0.6);  // sooner, the next click would make a double click with the one before
        // An edit of a support pillar is no step of undo.
        const bool hasChanged = SandboxUndo::CanUndo() || Sandbox::m_UnsavedChanges;
        if (hasChanged || PopUpMessage::IsActive() || (PanelInFront() == panel && !OneOf(2))) break;
        panel = PanelInFront();
    }
    // A copy is selected now.
    for (const std::string& id : SelectedIds()) edit.items->push_back(id);
    AnswerWindows();
    if (SandboxInput::EditingCustomShape() || SandboxInput::EditingRampSpline())
        Driver::Strike(KeyCode::Escape);
    return edit;
}

std::string AnyEdit::ChooseAnyTheme() {
    Click("SandboxSettingsButton");
    DropDown& themes = *Hub().m_SandboxSettings->m_ThemeDropdown;
    themes.SetValue(static_cast<int>(m_Dice.Below(themes.Options().size())));
    Driver::RunFrames();
    Click("SandboxSettingsButton");
    return "theme " + std::to_string(themes.Value());
}

std::string AnyEdit::EditDropPanel(const Component& panel, const std::string& button) {
    Click(button);
    const std::string edit = OneOf(2) ? PressAnythingIn(panel.Object()) : TypeAnythingIn(panel.Object());
    if (panel.IsOn()) Click(button);
    return edit;
}

// Adds a new object: clicks on its picture in a tray, or drags it from there into the level.
AnyEdit::Edit AnyEdit::PlaceAnything() {
    static constexpr const char* Tiles[] = {"Objects/Anchor",       "Objects/Platform",    "Objects/Ramp",
                                            "Objects/Pillar",       "Objects/Island",      "Objects/Rock",
                                            "Objects/FlyingObject", "Objects/CustomShape", "Vehicles/Van",
                                            "Vehicles/Sailboat"};
    const std::string tile = Tiles[m_Dice.Below(std::size(Tiles))];
    const Vector2 at = Cameras::View().Position().XY() + AnyWay(7.0f, 4.0f);
    const bool isDragged = OneOf(2);
    const SandboxItem* item = isDragged ? Place(tile, at) : Place(tile);
    const std::string close = "SandboxCreate" + tile.substr(0, tile.find('/')) + "/CancelButton";
    if (Driver::WhyUnclickable(close).empty())
        Click(close);  // the tray closes by itself when it would cover the object
    // Without ids, as a new anchor may have replaced a joint.
    Edit edit{(isDragged ? "drag in " : "press ") + tile, {}};
    if (item) edit.items = Ids{item->m_UndoGuid};
    return edit;
}

// Begins a drag, but ends it with Escape, so that nothing may change.
AnyEdit::Edit AnyEdit::DragAndThinkBetter(SandboxItem& item) {
    m_ThinksBetter = true;
    const SceneObject* panel = Hub().m_SandboxMenu->GetActiveSubMenu();
    const size_t way = m_Dice.Below(4);
    Edit edit = way == 0            ? Edit{DragMany(item).words, Ids()}
                : way == 1          ? Edit{DragIcon(), Ids()}
                : way == 2 && panel ? DragHandle(*panel)
                                    : Edit{Drag(item), Ids()};
    m_ThinksBetter = false;
    if (!edit.words.empty()) edit.words += ", Escape";
    return edit;
}

AnyEdit::Edit AnyEdit::EditAnyhow(SandboxItem& item) {
    Selection::CancelSelection();
    // While the view glides to the copies made by the last edit, a press would miss the item.
    if (GameStateSandbox::m_WayToGlide != 0.0f) Settle();
    OneOf(2) ? GameStateSandbox::FrameLevelBesideMenu() : LookAt(item);
    Driver::RunFrames();
    if (OneOf(8)) return {ClickTwice(item), Ids()};
    if (OneOf(12)) return PlaceAnything();
    if (!OneOf(4)) Select(item);  // otherwise the press of the edit selects the item
    if (OneOf(6)) return DragAndThinkBetter(item);
    const Ids own{item.m_UndoGuid};
    const SceneObject* panel = Hub().m_SandboxMenu->GetActiveSubMenu();
    // Cases 0 and 1 only click. The pointer slips by some pixels, which must not be taken for a drag.
    switch (m_Dice.Below(panel ? 24 : 5)) {
        case 0: {
            Edit edit{"", Ids()};
            WhileHolding(KeyCode::LeftShift, [&] { edit.words = ClickUnsteadily(item, 1.4f); });
            return edit;
        }
        case 1:
            return {ClickUnsteadily(item, 2.8f), Ids()};
        case 2:
        case 3:
            return {Drag(item), own};
        case 4:
            return OneOf(3) ? CopyOrDeleteMany(item) : DragMany(item);
        case 5:
            return {StrikeAnyKey(), own};
        case 6:
            return {OneOf(3) ? DragIcon() : PressAnythingIn(Hub().m_EventEditor->Object()), {}};
        case 7:
            if (OneOf(6)) return {ChooseAnyTheme(), {}};
            return {OneOf(2) ? EditDropPanel(*Hub().m_SandboxResources, "SandboxResourcesButton")
                             : EditDropPanel(*Hub().m_SandboxSettings, "SandboxSettingsButton"),
                    {}};
        case 8:
            return DragHandle(*panel, OneOf(4) ? 0.0f : 2.0f);
        case 9: {
            const auto lists = panel->GetAllBelow<DropDown>();
            if (lists.empty()) return {};
            lists[0]->SetValue(static_cast<int>(m_Dice.Below(lists[0]->Options().size())));
            return {"choose " + std::to_string(lists[0]->Value()), own};
        }
        default:
            return EditInPanel(*panel);
    }
}
