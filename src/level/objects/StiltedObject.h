#pragma once

#include <cstddef>
#include <vector>

#include "engine/math/Vector3.h"
#include "level/objects/LevelObject.h"

// A deck on poles, as platforms and ramps are. Poles that are not needed any more wait to be used again.
class StiltedObject : public LevelObject {
    FIELDS(StiltedObject)
    static constexpr float POLE_WIDTH = 0.25f;  // as it is modelled, one unit tall above its foot
    static constexpr float POLE_SCALE_X = 0.7f;

    engine::Ref<engine::SceneObject> m_PolePrefab, m_PolesParent;
    std::vector<engine::Ref<engine::SceneObject>> m_Poles;  // the left one, the right one, those between

    int GetNumMiddlePoles() const;

  protected:
    static constexpr float PoleThickness = POLE_WIDTH * POLE_SCALE_X;
    using Pool = std::vector<engine::Ref<engine::SceneObject>>;

    // Leaves exactly the first `count` switched on.
    static void UseFromPool(Pool& pool, size_t count, const engine::SceneObject& prefab,
                            engine::SceneObject& parent);
    void UsePolesFor(float span);
    void PlacePole(size_t number, float x, float footY, float length);

    engine::Line& DeckOutline() const;
    // Three or four sides of a pole, from `bottom` to `top` above its foot.
    enum class OpenSide { None, Top, Bottom };
    void UpdateStiltOutline(size_t number, float bottom, float top, OpenSide open);
    void DisableStiltOutline();
};
