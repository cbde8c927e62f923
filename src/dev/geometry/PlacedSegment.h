#pragma once

#include <optional>
#include <vector>

#include "dev/drawing/DebugColors.h"
#include "engine/scene/Ref.h"
#include "physics/math/Transform2.h"

namespace engine {
class SceneObject;
}

namespace KeloPhysics {

// The line segment between two scene objects, for the visual tests of the geometry code.
struct PlacedSegment {
    using Ends = std::vector<engine::Ref<engine::SceneObject>>;

    Kelo::Math::Vec2 start, end;

    // These return nullopt while an end is missing.
    static std::optional<PlacedSegment> Between(const engine::SceneObject* start,
                                                const engine::SceneObject* end);
    static std::optional<PlacedSegment> Of(const Ends& ends);

    Kelo::Math::Vec2 Direction() const { return (end - start).normalized(); }
    float Length() const { return Distance(start, end); }
    Kelo::Math::Transform2 Pose() const { return {(start + end) * 0.5f, Kelo::Math::Rotation2(Direction())}; }
    void Draw(engine::Color color) const {
        Viewers::GlDrawer::DrawLine(Viewers::At(start), Viewers::At(end), color);
    }
};

}  // namespace KeloPhysics
