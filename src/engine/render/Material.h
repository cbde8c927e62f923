#pragma once

#include <memory>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/content/Fields.h"
#include "engine/math/Color.h"
#include "engine/math/Vector3.h"

namespace engine {

class Texture;

// Named numbers for the drawing, set on a material or on a single renderer. Known names:
//   _Stress      0: the material's own look; 0.01 to 1: under a touch of green, then ever more yellow and red
//   _ColorBlind  1: stress in colors that everybody tells apart; 2: in greens alone, for what can't break
//   _Plane1Position, _Plane1Normal, _Plane2Position, _Plane2Normal
//                on a renderer: it is seen only between the two, and each part fades as it crosses one
//   _Waterline, _Presence
//                on the same: the height of the water that it floats on; less than 1 lets all of it fade
//   _Height      of the waves on water: 0 is a mirror, 1 is usual
class MaterialValues {
  public:
    static int IdOf(std::string_view name);

    void Set(int id, float value);
    void Set(std::string_view name, float value) { Set(IdOf(name), value); }
    float Get(int id, float otherwise = 0.0f) const;
    void SetVector(std::string_view name, Vector3 value);
    const Vector3* FindVector(int id) const;

  private:
    std::vector<std::pair<int, float>> m_Values;
    std::vector<std::pair<int, Vector3>> m_Vectors;
};

// What a surface looks like. Those of content/ are shared.
struct Material {
    FIELDS(Material)
    static constexpr int Transparent = 3000;

    Color m_Color = Color::White();
    Color m_EmissionColor = Color::Black();  // added, also where no light falls
    std::shared_ptr<const Texture> m_Texture;
    Vector2 m_TextureScale{1.0f, 1.0f};
    int m_RenderQueue = 2000;  // lower ones come first; from 2500 on what is behind shines through
    bool m_IsLit = true;
    // Its texture is no picture then, but lifts the surface: the darker, the higher. Of a vertex's second
    // texture place, x is how it sways (0: it stands still) and y when it glints (0: it is a wall).
    bool m_IsWater = false;
    MaterialValues values;
};

}  // namespace engine
