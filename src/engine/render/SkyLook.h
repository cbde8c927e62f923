#pragma once

#include <memory>
#include <vector>

#include "engine/content/Fields.h"
#include "engine/content/Late.h"
#include "engine/math/Color.h"

namespace engine {

class Mesh;

// Hills or clouds so far away that no zoom changes them: painted on the sky in their own colors. The picture
// reaches from y = -5 to 5; a layer is drawn side by side as often as it takes to fill its width.
struct SkyLayer {
    FIELDS(SkyLayer)
    static constexpr float Width = 32.0f;

    Late<Mesh> m_Mesh;
    float m_Nearness = 0.0f;  // 0 to 1: how far it slides when the camera moves or turns
    float m_Wind = 0.0f;      // units a second
};

struct SkyLook {
    FIELDS(SkyLook)
    Color m_Top{0.42f, 0.68f, 0.86f};
    Color m_Horizon{0.95f, 0.94f, 0.86f};
    std::vector<SkyLayer> m_Layers;  // the farthest first

    // What lies behind the level fades into this color, from one depth (z) to the other.
    Color m_Haze{0.80f, 0.89f, 0.92f};
    float m_HazeStart = 5.0f;
    float m_HazeEnd = 80.0f;

    // The landscape's meshes end at a height (y) of 0. Under a sky they are drawn down to this one, so that
    // banks and rivers fill the picture however far away the camera is.
    static constexpr float LandscapeEnd = -7.0f;
    // From this height down to there the landscape fades into this color. The nearest layer should end in the
    // same.
    Color m_Mist;
    float m_MistHeight = 0.0f;
    // Treetops or roofs that show through the mist below the landscape. They are painted like a layer, and
    // as wide, but keep their place in the world; heights count from the landscape's end.
    Late<Mesh> m_Lowland;

    bool Prepare() const;  // as Late does
};

}  // namespace engine
