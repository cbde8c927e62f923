#include "engine/ui/Pointer.h"

#include <algorithm>
#include <array>
#include <map>
#include <optional>
#include <vector>

#include "engine/core/Time.h"
#include "engine/platform/Fingers.h"
#include "engine/platform/Input.h"
#include "engine/platform/Screen.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Animator.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Fingertip.h"
#include "engine/ui/Interface.h"
#include "engine/ui/PressOwner.h"
#include "engine/ui/controls/Control.h"

namespace engine {
namespace {

constexpr int ButtonCount = 3;  // mouse buttons whose events go to widgets
// Mouse buttons for which OwnerOf() knows the owner.
constexpr size_t OwnedButtons = 7;

// A press of a mouse button or finger. Each kind of event goes to the nearest object that listens to it, so
// these objects may differ.
struct Press {
    Ref<SceneObject> pressed;
    Ref<SceneObject> clickable;
    Ref<SceneObject> draggable;
    Vector2 start;
    bool isDragging = false;
};

// The last click. It is needed to find out whether the next one makes a double click.
struct Click {
    Vector2 position;
    bool isOnWidget = false;
    Ref<const SceneObject> widget{};  // null if it has been destroyed since then
    bool isHeld = false;
    std::optional<float> endTime{};
    bool ignoresSecondClick = false;  // IgnoreSecondClick() was called since then
    Ref<const SceneObject>
        newPanel{};  // the last panel for which IgnoreSecondClickOn() was called since then
};

struct PointerState {
    std::vector<Ref<SceneObject>> hovered;  // the object under the pointer and its parents, innermost first
    Press presses[ButtonCount];
    Click lastClick;
    Ref<Component> focused;
    std::array<PressOwner, OwnedButtons> owners{};
    std::map<int, PressOwner> ownersOfFingers;
    bool isTouching = false;
    bool isFinger = false;
};

PointerState& State() {
    static PointerState state;
    return state;
}

template <class Listener>
SceneObject* FindListener(SceneObject* object) {
    for (; object; object = object->Parent())
        for (Component* component : object->Components())
            if (component->IsActiveAndEnabled() && Cast<Listener>(component)) return object;
    return nullptr;
}

// Calls the object's listeners of one kind. Controls come first. Each call may destroy or disable other
// components.
template <class Listener, class Call>
void Notify(SceneObject* object, Call call) {
    if (!object) return;
    std::vector<Ref<Component>> components(object->Components().begin(), object->Components().end());
    std::stable_partition(components.begin(), components.end(), [](const Ref<Component>& component) {
        return Cast<Control>(component.Get()) != nullptr;
    });
    for (const Ref<Component>& component : components)
        if (component && component->IsActiveAndEnabled())
            if (auto* listener = Cast<Listener>(component.Get())) call(*listener);
}

bool IsHovered(SceneObject* hit) {
    for (const Ref<SceneObject>& object : State().hovered) {
        if (!hit || object != hit) return false;
        hit = hit->Parent();
    }
    return !hit;
}

void UpdateHovered(SceneObject* hit) {
    if (IsHovered(hit)) return;
    std::vector<Ref<SceneObject>> now;
    for (SceneObject* object = hit; object; object = object->Parent()) now.emplace_back(object);
    const std::vector<Ref<SceneObject>> before = std::exchange(State().hovered, now);
    const auto contains = [](const std::vector<Ref<SceneObject>>& list, const SceneObject* object) {
        return std::ranges::any_of(list, [&](const auto& item) { return item == object; });
    };
    for (const Ref<SceneObject>& object : before)
        if (object && !contains(now, object))
            Notify<HoverListener>(object, [](HoverListener& listener) { listener.PointerLeft(); });
    for (const Ref<SceneObject>& object : now)
        if (object && !contains(before, object))
            Notify<HoverListener>(object, [](HoverListener& listener) { listener.PointerEntered(); });
}

bool IsInside(const SceneObject* object, const Component* component) {
    return component && object && (object == &component->Object() || object->IsBelow(component->Object()));
}

// Returns the distance in pixels of a screen with the design height. On a larger screen, the same movement of
// a finger covers more pixels.
float ScaledDistance(Vector2 a, Vector2 b) {
    return Distance(a, b) * Screen::DesignHeight / std::max(Screen::Size().y, Screen::DesignHeight);
}

// Returns the object that reacts to a press at `hit`: this one or its nearest parent with such a widget.
// Components that only observe presses don't count.
SceneObject* FindPressed(SceneObject* hit) {
    const auto reacts = [](Component* component) {
        return component->IsActiveAndEnabled() && Cast<Widget>(component) &&
               (Cast<PressListener>(component) || Cast<ClickListener>(component));
    };
    while (hit && std::ranges::none_of(hit->Components(), reacts)) hit = hit->Parent();
    return hit;
}

constexpr float MaxClickDistance = 32.0f;  // largest distance between the two clicks of a double click

// A drag isn't the first click of a double click, nor is a finger that only rested on the screen.
void EndClick(Click& click, Vector2 position) {
    if (!std::exchange(click.isHeld, false) || Input::WasPressCancelled()) return;
    if (ScaledDistance(position, click.position) <= MaxClickDistance) click.endTime = Time::RealNow();
}

// Returns whether this is the second click of a double click that was meant for something else, because a
// window has opened, closed or appeared since the first click, or what was clicked no longer exists. In a
// list, the next row may have taken its place.
bool IsStraySecondClick(Vector2 position, const SceneObject* hit) {
    const Click& first = State().lastClick;
    const bool isDoubleClick = first.endTime && Time::RealNow() - *first.endTime < DoubleClickSeconds &&
                               ScaledDistance(first.position, position) <= MaxClickDistance;
    const bool isOnNewPanel =
        hit && first.newPanel && (first.newPanel == hit || hit->IsBelow(*first.newPanel));
    const bool wasDestroyed = first.isOnWidget && !first.widget;
    return isDoubleClick &&
           (isOnNewPanel || wasDestroyed || (first.ignoresSecondClick && (first.isOnWidget || hit)));
}

// Returns false if nobody may react to this press.
bool AcceptPress(Vector2 position, SceneObject* hit) {
    if (!hit && IsPointerOverInterface()) return true;  // on a closing window, which doesn't react
    if (IsStraySecondClick(position, hit)) return false;
    const SceneObject* pressed = FindPressed(hit);
    State().lastClick = {.position = position,
                         .isOnWidget = hit != nullptr,
                         .widget = pressed ? pressed : hit,
                         .isHeld = true};
    return true;
}

// Returns the object that a finger drags. A finger that moves across a slider, not along it, scrolls the list
// around the slider instead.
SceneObject* FindDragged(SceneObject* innermost, Vector2 offset) {
    for (SceneObject* object = innermost; object; object = FindListener<DragListener>(object->Parent())) {
        bool follows = true;
        Notify<DragListener>(object,
                             [&](const DragListener& listener) { follows &= listener.AcceptsDrag(offset); });
        if (follows) return object;
    }
    return innermost;
}

// Stops all scrolling lists around the object, and returns whether there was one.
bool StopScrollingLists(SceneObject* hit) {
    bool stops = false;
    for (; hit; hit = hit->Parent())
        Notify<DragListener>(hit, [&](DragListener& listener) { stops |= listener.StopScrolling(); });
    return stops;
}

void BeginPress(Press& press, PointerEvent& event, SceneObject* hit) {
    press = {};
    press.start = event.position;
    if (!event.isFinger || !StopScrollingLists(hit)) {
        press.pressed = FindListener<PressListener>(hit);
        press.clickable = FindListener<ClickListener>(hit);
    }
    press.draggable = FindListener<DragListener>(hit);
    if (FocusedWidget() && !IsInside(hit, FocusedWidget())) SetFocus(nullptr);
    Notify<PressListener>(press.pressed, [&](PressListener& listener) { listener.PointerDown(event); });
}

// Returns whether the pointer has moved far enough to start a drag. If several objects could be dragged, a
// finger has to move further, because its direction decides which one is meant.
bool BeginsDrag(Press& press, const PointerEvent& event) {
    float threshold = 0.0f;
    Notify<DragListener>(press.draggable, [&](const DragListener& listener) {
        threshold = std::max(threshold, listener.DragThreshold());
    });
    constexpr float MinDirectedMove = 10.0f;  // in the unit of ScaledDistance
    const bool hasChoice = event.isFinger && FindListener<DragListener>(press.draggable->Parent());
    const float moved = ScaledDistance(event.position, press.start);
    if (moved == 0.0f || moved <= (hasChoice ? MinDirectedMove : threshold)) return false;
    if (hasChoice) press.draggable = FindDragged(press.draggable, event.position - press.start);
    return true;
}

void ContinuePress(Press& press, PointerEvent& event) {
    if (!press.draggable) return;
    if (!press.isDragging) {
        if (!BeginsDrag(press, event)) return;
        press.isDragging = true;
        // Dragging a list is not a click on the row under the finger.
        if (press.clickable != press.draggable) press.clickable = nullptr;
        Notify<DragListener>(press.draggable, [&](DragListener& listener) { listener.DragStarted(event); });
    }
    Notify<DragListener>(press.draggable, [&](DragListener& listener) { listener.Dragged(event); });
    if (event.button == 0) Input::MarkDragging();
}

void EndPress(Press& press, PointerEvent& event, SceneObject* hit) {
    const Press ended = std::exchange(press, {});
    const Ref<SceneObject> released = FindListener<ClickListener>(hit);
    Notify<PressListener>(ended.pressed, [&](PressListener& listener) {
        listener.PointerUp(event);
        if (event.button == 0 && Input::IsPinch()) listener.PressCancelled();
    });
    if (released && released == ended.clickable && !Input::WasPressCancelled())
        Notify<ClickListener>(released, [&](ClickListener& listener) { listener.Clicked(event); });
    if (ended.isDragging)
        Notify<DragListener>(ended.draggable, [&](DragListener& listener) { listener.DragEnded(event); });
}

// Returns the object under the pointer. A closing window covers everything behind it but doesn't react, so
// the result is null there.
SceneObject* FindHit(Vector2 pixels) {
    static std::vector<SceneObject*> hits;
    HitTest(pixels, nullptr, hits);
    if (hits.empty()) return nullptr;
    const Animator* animator = hits.front()->GetInParents<Animator>();
    return animator && animator->IsClosing() ? nullptr : hits.front();
}

// An object near the pointer that reacts to a press.
struct NearbyTarget {
    const SceneObject* pressed;
    Vector2 point;  // its nearest point to the pointer
    float distance;
};

// Returns all of them within `reach`, the nearest first. Some may be covered by others.
std::vector<NearbyTarget> FindNearbyTargets(Vector2 pixels, float reach) {
    std::vector<NearbyTarget> found;
    for (const Canvas* canvas : Canvas::All())
        for (const ShownWidget& shown : ShownWidgets(*canvas)) {
            const SceneObject* pressed =
                shown.widget->TakesHits() ? FindPressed(&shown.widget->Object()) : nullptr;
            if (!pressed) continue;
            const Rect rect = shown.element->PixelRect();
            // In a window that is just opening or closing.
            if (rect.width < 1.0f || rect.height < 1.0f) continue;
            const Vector2 point{std::clamp(pixels.x, rect.x + 0.5f, rect.Max().x - 0.5f),
                                std::clamp(pixels.y, rect.y + 0.5f, rect.Max().y - 0.5f)};
            const float distance = Distance(point, pixels);
            if (distance <= reach) found.push_back({pressed, point, distance});
        }
    std::ranges::stable_sort(found, {}, &NearbyTarget::distance);
    return found;
}

PressOwner OwnerAt(Vector2 pixels) {
    static std::vector<SceneObject*> hits;
    HitTest(pixels, nullptr, hits);
    return hits.empty() ? PressOwner::Level : PressOwner::Interface;
}

// Decides to whom the presses belong that begin in this frame.
void FindOwners() {
    for (size_t button = 0; button < OwnedButtons; button++)
        if (Input::MouseWentDown(static_cast<int>(button)))
            State().owners[button] = OwnerAt(Input::PointerPosition());
    std::map<int, PressOwner>& fingers = State().ownersOfFingers;
    const std::vector<Touch>& touches = Input::Touches();
    std::erase_if(fingers, [&](const auto& finger) {
        return std::ranges::find(touches, finger.first, &Touch::id) == touches.end();
    });
    for (const Touch& touch : touches)
        if (!fingers.contains(touch.id)) fingers[touch.id] = OwnerAt(touch.position);
}

// Returns false after a finger was lifted, because then nothing is hovered until the next touch or movement
// of the mouse.
bool IsPointing() {
    PointerState& state = State();
    const std::vector<Touch>& touches = Input::Touches();
    const bool wasTouching = std::exchange(state.isTouching, !touches.empty());
    if (!touches.empty())
        state.isFinger = touches.front().id >= 0;
    else if (!wasTouching && !(Input::PointerMovement() == Vector2()))
        state.isFinger = false;
    return !touches.empty() || !state.isFinger;
}

}  // namespace

void IgnoreSecondClick() {
    State().lastClick.ignoresSecondClick = true;
}

void IgnoreSecondClickOn(const SceneObject& panel) {
    State().lastClick.newPanel = &panel;
}

void CancelClick() {
    State().presses[0].clickable = nullptr;
}

SceneObject* HoveredObject() {
    return State().hovered.empty() ? nullptr : State().hovered.front().Get();
}

void SetFocus(Component* listener) {
    Ref<Component>& focused = State().focused;
    if (focused == listener) return;
    const Ref<Component> before = std::exchange(focused, Ref<Component>(listener));
    if (auto* left = dynamic_cast<FocusListener*>(before.Get())) left->FocusLost();
    if (auto* gained = dynamic_cast<FocusListener*>(listener); gained && focused == listener)
        gained->FocusGained();
}

Component* FocusedWidget() {
    return State().focused;
}

SceneObject* FindTouchTarget(Vector2 pixels) {
    SceneObject* hit = FindHit(pixels);
    if (!hit || FindPressed(hit)) return hit;
    // Reaches 16 units far on a canvas of the usual width.
    for (const NearbyTarget& target : FindNearbyTargets(pixels, Screen::Size().x / 80.0f)) {
        SceneObject* other = FindHit(target.point);
        if (FindPressed(other) == target.pressed) return other;
    }
    return hit;
}

PressOwner OwnerOf(KeyCode mouseButton) {
    const auto button = static_cast<size_t>(mouseButton) - static_cast<size_t>(KeyCode::Mouse0);
    if (button >= OwnedButtons || !(Input::IsHeld(mouseButton) || Input::WentUp(mouseButton)))
        return PressOwner::Nobody;
    return button == 0 && Input::IsPinch() ? PressOwner::Nobody : State().owners[button];
}

PressOwner OwnerOf(const Touch& finger) {
    const auto owner = State().ownersOfFingers.find(finger.id);
    return owner == State().ownersOfFingers.end() ? PressOwner::Nobody : owner->second;
}

void CancelLevelPresses() {
    const auto release = [](PressOwner& owner) {
        if (owner == PressOwner::Level) owner = PressOwner::Nobody;
    };
    std::ranges::for_each(State().owners, release);
    for (auto& [finger, owner] : State().ownersOfFingers) release(owner);
}

void SendPointerEvents() {
    PointerEvent event{Input::PointerPosition(), Input::PointerMovement()};
    event.isFinger = Input::IsFinger();
    const bool rests = Input::IsMouseHeld(0) && !Input::HasExceededTapRadius();
    const bool taps = event.isFinger && (rests || Input::MouseWentUp(0));
    const Ref<SceneObject> hit = taps ? FindTouchTarget(event.position) : FindHit(event.position);
    FindOwners();
    const bool isPointing = IsPointing();
    // A list moves along with the finger that drags it, so the list is hovered, not the row under the finger.
    const Press& first = State().presses[0];
    const bool swipes = event.isFinger && first.isDragging && first.draggable;
    if (isPointing) UpdateHovered(swipes ? first.draggable : hit);
    if (const float notches = Input::Wheel(); notches != 0.0f)
        Notify<WheelListener>(FindListener<WheelListener>(hit),
                              [&](WheelListener& listener) { listener.WheelTurned(notches); });
    // If a key was pressed between them, two clicks are no double click.
    if (Input::AnyKeyWentDown() && !Input::MouseWentDown(0)) State().lastClick = {};
    if (Input::MouseWentDown(0) && !AcceptPress(event.position, hit)) Input::CancelPress(Input::MouseKey(0));
    if (Input::MouseWentUp(0)) EndClick(State().lastClick, event.position);
    for (int button = 0; button < ButtonCount; button++) {
        Press& press = State().presses[button];
        event.button = button;
        event.isUsed = false;
        if (Input::MouseWentDown(button)) BeginPress(press, event, hit);
        ContinuePress(press, event);
        if (Input::MouseWentUp(button)) EndPress(press, event, hit);
    }
    if (!isPointing) UpdateHovered(nullptr);
}

void SendKeyEvents() {
    if (auto* listener = dynamic_cast<FocusListener*>(FocusedWidget())) listener->ReadKeys();
}

}  // namespace engine
