/*
 * Stores the main camera's position, rotation and orthographic size as JSON and applies them
 * again. Serialize and TryLoad build the path in the same way, so the same folder and name lead to
 * the same file. Exceptions while reading or writing JSON are logged and turned into nullopt.
 */
#include "level/SandboxCustomCamera.h"

#include <exception>

#include "engine/core/Log.h"
#include "engine/scene/Transform.h"
#include "foundation/Serialize.h"
#include "foundation/utils/Utils.h"
#include "level/objects/LevelObjects.h"
#include "view/Cameras.h"

namespace Files = Common::File::Serialize;

namespace {

// A size of zero or below is rejected even if it is a sane number, since an orthographic view
// needs a positive extent.
bool IsValidView(const SandboxCustomCameraProxy& view) {
    const engine::Quaternion& rot = view.m_Rot;
    return IsSane(view.m_Pos) && IsSane({rot.x, rot.y, rot.z}) && IsSane(rot.w) &&
           IsSane(view.m_OrthographicSize) && view.m_OrthographicSize > 0.0f;
}

}  // namespace

std::string SandboxCustomCamera::AddFileExtension(const std::string& filename) {
    // Adding the extension twice does no harm: "menu" becomes "menu.camera", which then stays the
    // same. TryLoad relies on this, because Deserialize adds the extension to a path that already
    // has it.
    return filename.ends_with(FILE_EXTENSION) ? filename : filename + FILE_EXTENSION;
}

std::optional<std::string> SandboxCustomCamera::Serialize(const std::string& path, const std::string& name) {
    if (!Utils::DirectoryExists(path)) return std::nullopt;
    const std::string file = Utils::SafeJoinPath(path, AddFileExtension(name));
    const engine::Transform& view = Cameras::MainTransform();
    try {
        Files::WriteToJsonFile(
            file, SandboxCustomCameraProxy{view.Position(), view.Rotation(), Cameras::GetOrthographicSize()},
            false, true);
        return file;
    } catch (const std::exception& error) {
        engine::LogWarning(std::string("Caught exception in SandboxCustomCamera::Serialize ") + error.what());
        return std::nullopt;
    }
}

std::optional<SandboxCustomCameraProxy> SandboxCustomCamera::Deserialize(const std::string& pathAndFilename) {
    try {
        return Files::ReadFromJsonFile<SandboxCustomCameraProxy>(AddFileExtension(pathAndFilename));
    } catch (const std::exception& error) {
        engine::LogWarning(std::string("Caught Exception in SandboxCustomCamera::Deserialize ") +
                           error.what());
        return std::nullopt;
    }
}

void SandboxCustomCamera::TryLoad(const std::string& path, const std::string& name) {
    const std::string file = Utils::SafeJoinPath(path, AddFileExtension(name));
    const std::optional<SandboxCustomCameraProxy> view =
        Utils::FileExists(file) ? Deserialize(file) : std::nullopt;
    // The view is checked before the camera is touched, so a rejected file leaves position,
    // rotation and zoom unchanged.
    if (!view || !AcceptRecord(IsValidView(*view), "view")) return;
    Cameras::MainTransform().SetPositionAndRotation(view->m_Pos, view->m_Rot);
    Cameras::SetOrthographicSize(view->m_OrthographicSize);
}
