#pragma once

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

// How a kind of vehicle is shown. All of it is drawn from the model, which takes some
// milliseconds: so the build does that for all kinds (tools/levels.cpp).
struct VehiclePortrait {
    static constexpr std::string_view FOLDER = "VehiclePortraits";  // in content/, a file for each name

    std::shared_ptr<const engine::Picture> icon;
    float iconHeight = 1.0f;               // how much of the square the vehicle takes
    std::vector<engine::Vector2> outline;  // as it is seen in the level's plane

    // Of a template, or of a fresh copy.
    static const VehiclePortrait& Of(const engine::SceneObject& model);
    static VehiclePortrait Draw(const engine::SceneObject& model);

    engine::Bytes ToBytes() const;
    static VehiclePortrait FromBytes(const engine::Bytes& bytes);

    // A vehicle that crosses the level's plane, as it is seen in that.
    static std::shared_ptr<const engine::Mesh> DrawingOf(const engine::SceneObject& model);
    static engine::Bytes ToBytes(const engine::Mesh& drawing);
    static constexpr std::string_view DRAWING_EXTENSION = ".drawing";

    // Fills in what the template left out.
    void Dress(SandboxItem& item, engine::SplineCurve* spline) const;
};
