/*
 * Manages the poles under a deck and their outlines. A derived class first calls UsePolesFor,
 * which creates and switches on enough poles, and then PlacePole for each index in use. Poles and
 * stilt outlines share their order, with the outlines shifted by one to make room for the deck's.
 */
#include "level/objects/StiltedObject.h"

#include <algorithm>
#include <array>

#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/render/Line.h"
#include "foundation/utils/UtilsLayers.h"
#include "level/SandboxItem.h"

using engine::SceneObject;
using engine::Vector3;

FIELDS_OF(StiltedObject, m_PolePrefab, m_PolesParent)

namespace {

constexpr size_t FirstStiltOutline = 1;  // the outline with index 0 is the deck's

}  // namespace

int StiltedObject::GetNumMiddlePoles() const {
    const auto isUsed = [](const SceneObject* pole) { return pole->IsActive(); };
    // The two outer poles are not counted. Before UsePolesFor has run there are no poles, and the
    // result is -2.
    return static_cast<int>(std::ranges::count_if(m_Poles, isUsed)) - 2;
}

void StiltedObject::SetActiveCount(Pool& pool, size_t count, const SceneObject& prefab, SceneObject& parent) {
    while (pool.size() < count) pool.emplace_back(&SceneObject::Copy(prefab, &parent));
    // The pool never shrinks. With five objects and a count of 3, objects 0 to 2 are on, and 3 and
    // 4 wait for reuse.
    for (size_t i = 0; i < pool.size(); i++) pool[i]->SetActive(i < count);
}

void StiltedObject::UsePolesFor(float span) {
    constexpr float MaxSpan = 6.0f;
    // A span of 13 gives two middle poles, so four in all.
    const int middlePoles = std::max(engine::ToInt(span / MaxSpan), 0);
    SetActiveCount(m_Poles, static_cast<size_t>(middlePoles) + 2, *m_PolePrefab, *m_PolesParent);
}

// Poles are slightly less deep than the deck, because coinciding faces would flicker.
void StiltedObject::PlacePole(size_t index, float x, float footY, float length) {
    engine::Transform& pole = m_Poles[index]->transform;
    pole.SetPosition({x, footY});
    // The mesh is one unit high, so its y scale is the length of the pole.
    pole.SetLocalScale({POLE_SCALE_X, length, 0.99f});
}

engine::Line& StiltedObject::DeckOutline() const {
    return m_SandboxItem->ChalkOutline(Utils::FOREGROUND_LAYER);
}

void StiltedObject::UpdateStiltOutline(size_t index, float bottom, float top, OpenSide open) {
    const Vector3 foot = m_Poles[index]->transform.Position();
    const float half = PoleThickness / 2.0f;
    // The points start and end at the left of the open side, which is left out by dropping the last point.
    const float near = open == OpenSide::Bottom ? bottom : top;
    const float far = open == OpenSide::Bottom ? top : bottom;
    // With `open` at Top, `bottom` 0 and `top` 3, the line runs from the left at 3 down to 0,
    // across, and up the right side to 3.
    const std::array points{foot + Vector3(-half, near), foot + Vector3(-half, far),
                            foot + Vector3(half, far), foot + Vector3(half, near),
                            foot + Vector3(-half, near)};
    engine::Line& outline = m_SandboxItem->ChalkOutline(Utils::FOREGROUND_LAYER, FirstStiltOutline + index);
    m_SandboxItem->UpdateOutlinePoints(outline, std::span(points).first(open == OpenSide::None ? 5 : 4));
}

void StiltedObject::DisableStiltOutline() {
    const auto& outlines = m_SandboxItem->m_Outlines;
    for (size_t i = FirstStiltOutline; i < outlines.size(); i++) outlines[i]->SetEnabled(false);
}
