#pragma once

#include <cstdint>
#include <vector>

#include "engine/math/Box.h"
#include "engine/math/WorldMatrix.h"
#include "engine/scene/Component.h"

namespace engine {

class DrawList;

// What cameras see: each camera asks all that are on, stand on one of its layers and in its view. Switching
// the component off hides it.
class Drawable : public Component {
  public:
    FIELDS(Drawable)

    void Enabled() override;
    void Disabled() override;

    virtual Box WorldBounds() const = 0;
    virtual void Draw(DrawList& list) const = 0;
    // Lets another thread make what this shows. True as soon as it can be drawn.
    virtual bool Prepare() const { return true; }

    static const std::vector<Drawable*>& All();  // in the order in which they were switched on

    // The same for all that were switched on since it was last true.
    static bool PrepareAll();

  protected:
    // Several cameras look at it in each frame, and most things stand still.
    const WorldMatrix& CurrentMatrix() const;

  private:
    size_t m_Place = 0;
    mutable WorldMatrix m_Matrix{};
    mutable uint32_t m_MatrixVersion = 0;
};

// The world's box around a box of the object's own space.
Box BoundsIn(const Transform& pose, const Box& local);

}  // namespace engine
