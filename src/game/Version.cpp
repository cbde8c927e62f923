#include "game/Version.h"

#include <cstdlib>

#include "engine/Files.h"
#include "engine/Log.h"

void Version::Init() {
    m_DisplayName = std::string("v") + APPLICATION_VERSION;
    m_BuildNumber = 0;
    const auto text = engine::ReadTextFile(engine::ShippedPath(VERSION_FILENAME));
    if (!text) return engine::LogWarning("Caught Exception 'no such file' trying to read version.txt");
    const std::string line = text->substr(0, text->find('\n'));
    m_BuildNumber = std::atoi(line.c_str());
    m_DisplayName += " (Build " + line + ")";
}
