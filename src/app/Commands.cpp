#include "app/Commands.h"

#include <cstdio>

#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "engine/Sound.h"
#include "engine/Window.h"

using namespace engine;

namespace {

constexpr const char* FirstScene = "start";

constexpr const char* Usage =
    "./play                     the game\n"
    "./play scene               lists the scenes of content/scenes\n"
    "./play scene <name>        opens one of them\n"
    "./play panel <name> <width>x<height> <language> <file.png>\n"
    "                           draws a panel as a player would see it\n";

int Fail(const std::string& message) {
    std::fprintf(stderr, "%s\n", message.c_str());
    return 1;
}

int ListScenes() {
    for (const std::string& file : ListFilesRecursive(ShippedPath("scenes"), ".json"))
        std::printf("%s\n", file.substr(0, file.size() - 5).c_str());
    return 0;
}

int OpenScene(const std::string& name) {
    if (!FileExists(ShippedPath("scenes/" + name + ".json")))
        return Fail("There is no scene '" + name + "'. `./play scene` lists those that there are.");
    if (!Window::Open("Zorvane 2")) return 1;
    Sound::OpenDevice();
    Scene::Load(name);
    Window::Run();
    Scene::Clear();
    Sound::CloseDevice();
    Window::Close();
    return 0;
}

}  // namespace

int RunCommand(const std::vector<std::string>& words) {
    if (words.empty()) return OpenScene(FirstScene);
    if (words[0] == "scene" && words.size() == 1) return ListScenes();
    if (words[0] == "scene" && words.size() == 2) return OpenScene(words[1]);
    if (words[0] != "help") return Fail(Usage);
    std::printf("%s", Usage);
    return 0;
}
