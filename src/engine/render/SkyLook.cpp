#include "engine/render/SkyLook.h"

#include "engine/content/FieldValues.h"
#include "engine/render/Mesh.h"

namespace engine {

FIELDS_OF(SkyLayer, m_Mesh, m_Nearness, m_Wind)
FIELDS_OF(SkyLook, m_Top, m_Horizon, m_Layers, m_Haze, m_HazeStart, m_HazeEnd, m_Mist, m_MistHeight,
          m_Lowland)

}  // namespace engine
