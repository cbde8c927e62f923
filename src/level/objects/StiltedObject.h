#pragma once

#include <cstddef>
#include <vector>

#include "engine/math/Vector3.h"
#include "level/objects/LevelObject.h"

// Base class of platforms and ramps: a deck on poles, also called stilts. Poles and planks that are no longer
// needed are switched off and reused later.
class StiltedObject : public LevelObject {
    FIELDS(StiltedObject)
    static constexpr float POLE_WIDTH = 0.25f;  // width of the pole's mesh, which is one unit high
    static constexpr float POLE_SCALE_X = 0.7f;

    engine::Ref<engine::SceneObject> m_PolePrefab, m_PolesParent;
    // First the left and the right pole, then those between them.
    std::vector<engine::Ref<engine::SceneObject>> m_Poles;

    int GetNumMiddlePoles() const;

  protected:
    static constexpr float PoleThickness = POLE_WIDTH * POLE_SCALE_X;
    using Pool = std::vector<engine::Ref<engine::SceneObject>>;

    // Switches on the first `count` objects of the pool and switches off the others. Adds copies of `prefab`
    // if the pool is too small.
    static void SetActiveCount(Pool& pool, size_t count, const engine::SceneObject& prefab,
                               engine::SceneObject& parent);
    void UsePolesFor(float span);
    void PlacePole(size_t index, float x, float footY, float length);

    engine::Line& DeckOutline() const;
    // Draws the outline of pole `index` between `bottom` and `top`, which are measured up from its foot. The
    // side `open` is left out.
    enum class OpenSide { None, Top, Bottom };
    void UpdateStiltOutline(size_t index, float bottom, float top, OpenSide open);
    void DisableStiltOutline();
};
