#pragma once

#include <cstdint>
#include <vector>

#include "engine/math/Box.h"
#include "engine/math/WorldMatrix.h"
#include "engine/scene/Component.h"

namespace engine {

class DrawList;

// Base of everything in the world that cameras can see. A camera calls Draw() of all active drawables that
// are on one of its layers and within its view.
class Drawable : public Component {
  public:
    FIELDS(Drawable)

    void Enabled() override;
    void Disabled() override;

    virtual Box WorldBounds() const = 0;
    virtual void Draw(DrawList& list) const = 0;
    // Starts loading what this drawable shows on another thread. Returns true once it can be drawn.
    virtual bool Preload() const { return true; }

    static const std::vector<Drawable*>& All();  // in the order in which they became active

    // Calls Preload for all drawables that were enabled since this last returned true.
    static bool PreloadAll();

  protected:
    // The object's transform as a matrix. It is cached, because several cameras need it in each frame and
    // most objects don't move.
    const WorldMatrix& CurrentMatrix() const;

  private:
    size_t m_Index = 0;
    mutable WorldMatrix m_Matrix{};
    mutable uint32_t m_MatrixVersion = 0;
};

// Returns the smallest axis-aligned box in the world that contains `local`, a box in the local space of
// `pose`.
Box BoundsIn(const Transform& pose, const Box& local);

}  // namespace engine
