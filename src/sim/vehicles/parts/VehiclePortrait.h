#pragma once

#include <future>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/core/Files.h"
#include "engine/math/Vector2.h"

namespace engine {
class SceneObject;
class SplineCurve;
class Mesh;
struct Picture;
}  // namespace engine
class SandboxItem;

// The pictures of a type of vehicle for the editors: its icon and its outline. They are drawn from the model,
// which takes some milliseconds. So the build does that in advance for all types (tools/levels.cpp).
struct VehiclePortrait {
    static constexpr std::string_view FOLDER = "VehiclePortraits";  // in content/, a file for each name

    std::shared_ptr<const engine::Picture> icon;
    float iconHeight = 1.0f;               // the fraction of the square icon that the vehicle fills
    std::vector<engine::Vector2> outline;  // in the level's plane

    // `model` has to be a template or a new copy of it.
    static const VehiclePortrait& Of(const engine::SceneObject& model);
    static VehiclePortrait Draw(const engine::SceneObject& model);

    engine::Bytes ToBytes() const;
    static VehiclePortrait FromBytes(const engine::Bytes& bytes);

    // The side view of a boat or an aircraft, which crosses the level's plane. It has a file of its own,
    // because it is much larger than the rest, and another thread reads that.
    using Drawing = std::shared_future<std::shared_ptr<const engine::Mesh>>;
    static Drawing DrawingOf(const engine::SceneObject& model);
    static engine::Bytes ToBytes(const engine::Mesh& drawing);
    static constexpr std::string_view DRAWING_EXTENSION = ".drawing";

    // Sets the icon and the outline, unless the template has its own.
    void ApplyTo(SandboxItem& item, engine::SplineCurve* spline) const;
};
