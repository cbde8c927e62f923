#include "dev/PanelViewer.h"

#include <gtest/gtest.h>

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/ui/InterfaceCheck.h"

using namespace engine;

TEST(PanelViewer, EveryPanelFitsEveryScreenInEveryLanguage) {
    const struct { int width, height; } screens[] = {{1024, 768}, {1280, 720}, {1680, 720}};
    const std::vector<std::string> files = ListFiles(ShippedPath("panels"), ".json");
    ASSERT_FALSE(files.empty());
    for (const std::string& file : files) {
        const std::string name = file.substr(0, file.rfind('.'));
        for (const auto& screen : screens) {
            for (const char* language :
                 {"en", "fr", "es", "de", "ja", "ko", "zh-CN", "it", "tr", "ru", "pt"}) {
                SCOPED_TRACE(name + " " + std::to_string(screen.width) + " " + language);
                ASSERT_TRUE(PanelViewer::Show(name, screen.width, screen.height, language));
                for (const std::string& fault : CheckInterface()) ADD_FAILURE() << fault;
                for (const LogLine& line : TakeLog())
                    if (line.level != LogLevel::Info) ADD_FAILURE() << line.text;
            }
        }
        if (const char* folder = std::getenv("PICTURES"))
            for (const char* language : {"en", "de"})
                PanelViewer::SavePicture(name, 1280, 720, language,
                                         std::string(folder) + "/" + name + "_" + language + ".png");
    }
}
