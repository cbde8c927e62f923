#include <cstdio>
#include <exception>
#include <fstream>

#include "engine/content/Content.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/render/FlatView.h"
#include "engine/render/Mesh.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "foundation/Prefabs.h"
#include "records/level/LevelText.h"
#include "records/level/SandboxLayoutData.h"
#include "sim/vehicles/parts/VehiclePortrait.h"

// Turns what people write into files that the game can read without holding up a frame: levels, pictures and
// the portraits of vehicles. Also shows the file of a level as text.

namespace {

using engine::JoinPath;

int Fail(const std::string& message) {
    std::fprintf(stderr, "%s\n", message.c_str());
    return 1;
}

// The next build can write the file again, so there is no need to wait for the disk.
bool Write(const std::string& path, const engine::Bytes& bytes) {
    engine::CreateFolder(path.substr(0, path.rfind('/')));
    std::ofstream file(path, std::ios::binary);
    file.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
    return !file.flush().fail();
}

int DrawPictures(const std::string& folder) {
    for (const std::string& file : engine::ListFilesRecursive(engine::ContentPath("pictures"), ".json")) {
        const std::string name = "pictures/" + file.substr(0, file.rfind('.'));
        const auto picture = engine::LoadAsset<engine::Texture>(name);
        if (!picture || !Write(JoinPath(folder, name), picture->ToBytes()))
            return Fail("Cannot draw " + name);
    }
    return 0;
}

int DrawPortraits(const std::string& folder) {
    const Prefabs& prefabs = Prefabs::Instance();
    for (const engine::SceneObject* vehicle : prefabs.ZedAxisVehicles())
        if (!Write(JoinPath(folder, vehicle->name) + std::string(VehiclePortrait::DRAWING_EXTENSION),
                   VehiclePortrait::ToBytes(*engine::FlatView(*vehicle).Drawing())))
            return Fail("Cannot draw " + vehicle->name);
    for (const Prefabs::Templates& vehicles : {prefabs.Vehicles(), prefabs.ZedAxisVehicles()})
        for (const engine::SceneObject* vehicle : vehicles)
            if (!Write(JoinPath(folder, vehicle->name), VehiclePortrait::Draw(*vehicle).ToBytes()))
                return Fail("Cannot draw " + vehicle->name);
    return 0;
}

// Makes a level of each text in the first folder, with the same name in the second, and deletes what else is
// there. The views of the menu are copied as they are.
int Build(const std::string& texts, const std::string& levels) {
    if (!engine::CreateFolder(levels)) return Fail("Cannot make the folder " + levels);
    for (const std::string& old : engine::ListFiles(levels)) {
        const std::string source = old.ends_with(".layout") ? old.substr(0, old.rfind('.')) + ".json" : old;
        if (!engine::FileExists(JoinPath(texts, source))) engine::DeleteFile(JoinPath(levels, old));
    }
    for (const std::string& view : engine::ListFiles(texts, ".camera"))
        if (!engine::CopyFile(JoinPath(texts, view), JoinPath(levels, view)))
            return Fail("Cannot copy " + view);
    int failures = 0;
    for (const std::string& file : engine::ListFiles(texts, ".json")) {
        const std::string path = JoinPath(texts, file);
        const auto text = engine::ReadTextFile(path);
        if (!text) return Fail("Cannot read " + path);
        const auto level = LevelFromText(*text, path);
        const std::string target = JoinPath(levels, file.substr(0, file.rfind('.')) + ".layout");
        if (!level) {
            failures++;
        } else if (!Write(target, level->SerializeBinary())) {
            return Fail("Cannot write " + target);
        }
    }
    return failures > 0 ? 1 : 0;
}

int Show(const std::string& path) {
    const auto bytes = engine::ReadFile(path);
    if (!bytes) return Fail("Cannot read " + path);
    size_t offset = 0;
    const SandboxLayoutData level(*bytes, offset);
    const std::string text = LevelToText(level);
    const auto again = LevelFromText(text, path);
    if (!again || again->SerializeBinary() != level.SerializeBinary()) {
        return Fail(path + " holds values that no text can show");
    }
    std::fputs(text.c_str(), stdout);
    return 0;
}

}  // namespace

int main(int argc, char** argv) {
    try {
        if (argc == 3) {
            const std::string pictures = JoinPath(argv[2], engine::Texture::DrawnFolder);
            const std::string portraits = JoinPath(argv[2], VehiclePortrait::FOLDER);
            // Or the old ones would be loaded instead of drawn.
            for (const std::string& folder : {pictures, portraits}) engine::DeleteFolder(folder);
            return Build(argv[1], JoinPath(argv[2], "Levels")) + DrawPictures(pictures) +
                   DrawPortraits(portraits);
        }
        if (argc == 2) return Show(argv[1]);
    } catch (const std::exception& error) {
        return Fail(std::string(argv[1]) + ": " + error.what());
    }
    return Fail(
        "levels TEXTS CONTENT   writes a .layout file for every level's text, and all that is drawn "
        "beforehand\n"
        "levels FILE.layout     shows a level as text");
}
