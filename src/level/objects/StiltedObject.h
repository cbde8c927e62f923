#pragma once

#include <cstddef>
#include <vector>

#include "engine/math/Vector3.h"
#include "level/objects/LevelObject.h"

// The base class of platforms and ramps: a deck on poles. Poles that are no longer needed are deactivated and
// used again later.
class StiltedObject : public LevelObject {
    FIELDS(StiltedObject)
    static constexpr float POLE_WIDTH = 0.25f;  // the width of the model, which is one unit tall
    static constexpr float POLE_SCALE_X = 0.7f;

    engine::Ref<engine::SceneObject> m_PolePrefab, m_PolesParent;
    // The left pole, the right pole, and then those between.
    std::vector<engine::Ref<engine::SceneObject>> m_Poles;

    int GetNumMiddlePoles() const;

  protected:
    static constexpr float PoleThickness = POLE_WIDTH * POLE_SCALE_X;
    using Pool = std::vector<engine::Ref<engine::SceneObject>>;

    // Activates exactly the first `count` objects of the pool, and adds copies of the template if there are
    // too few.
    static void UseFromPool(Pool& pool, size_t count, const engine::SceneObject& prefab,
                            engine::SceneObject& parent);
    void UsePolesFor(float span);
    void PlacePole(size_t number, float x, float footY, float length);

    engine::Line& DeckOutline() const;
    // Draws three or four sides of a pole. `bottom` and `top` are heights above its foot.
    enum class OpenSide { None, Top, Bottom };
    void UpdateStiltOutline(size_t number, float bottom, float top, OpenSide open);
    void DisableStiltOutline();
};
