#include "app/Commands.h"

#include <algorithm>
#include <cstdio>

#include "dev/PanelViewer.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/platform/Window.h"
#include "engine/scene/Scene.h"
#include "engine/sound/Playlist.h"
#include "engine/sound/Sound.h"
#include "engine/text/Texts.h"
#include "engine/ui/InterfaceCheck.h"

using namespace engine;

namespace {

constexpr const char* FirstScene = "start";

constexpr const char* Usage =
    "./play                     the game\n"
    "./play scene               lists the scenes of content/scenes\n"
    "./play scene <name>        opens one of them\n"
    "./play panel <name> <width>x<height> <language> <file.png>\n"
    "                           draws a panel as a player would see it, and names what doesn't fit\n";

int Fail(const std::string& message) {
    std::fprintf(stderr, "%s\n", message.c_str());
    return 1;
}

int ListScenes() {
    for (const std::string& file : ListFilesRecursive(ShippedPath("scenes"), ".json"))
        std::printf("%s\n", file.substr(0, file.size() - 5).c_str());
    return 0;
}

int OpenScene(const std::string& name, bool hasMusic) {
    if (!FileExists(ShippedPath("scenes/" + name + ".json")))
        return Fail("There is no scene '" + name + "'. `./play scene` lists those that there are.");
    if (!Window::Open("Zorvane 2")) return 1;
    Sound::OpenDevice();
    Scene::Load(name);
    if (hasMusic) {
        Playlist::Start("soundtrack");
        Playlist::SetShuffled(true);
    }
    Window::Run();
    Scene::Clear();
    Sound::CloseDevice();
    Window::Close();
    return 0;
}

// "en, fr, ..."
std::string Languages() {
    std::string codes;
    for (const std::string& code : Texts::Languages()) codes += (codes.empty() ? "" : ", ") + code;
    return codes;
}

// Everything is drawn without a window, so this works over a plain connection, too.
int DrawPanel(const std::string& name, const std::string& size, const std::string& language,
              const std::string& file) {
    int width = 0, height = 0;
    char rest = 0;
    if (std::sscanf(size.c_str(), "%dx%d%c", &width, &height, &rest) != 2 || width < 1 || height < 1 ||
        width > 8192 || height > 8192)
        return Fail("'" + size + "' is no size. Write it like 1280x720.");
    const std::string languages = Languages();
    if ((", " + languages + ",").find(", " + language + ",") == std::string::npos)
        return Fail("There are no texts in '" + language + "'. Take one of " + languages + ".");
    if (!PanelViewer::SavePicture(name, width, height, language, file))
        return Fail("No picture was saved. The line above says why.");
    std::printf("%s\n", file.c_str());
    const std::vector<std::string> faults = CheckInterface();
    for (const std::string& fault : faults) std::printf("%s\n", fault.c_str());
    const auto isError = [](const LogLine& line) { return line.level == LogLevel::Error; };
    return faults.empty() && std::ranges::none_of(TakeLog(), isError) ? 0 : 1;
}

}  // namespace

int RunCommand(const std::vector<std::string>& words) {
    if (words.empty()) return OpenScene(FirstScene, true);
    if (words[0] == "scene" && words.size() == 1) return ListScenes();
    if (words[0] == "scene" && words.size() == 2) return OpenScene(words[1], false);
    if (words[0] == "panel" && words.size() == 5) return DrawPanel(words[1], words[2], words[3], words[4]);
    if (words[0] != "help") return Fail(Usage);
    std::printf("%s", Usage);
    return 0;
}
