/*
 * Builds the display name from a constant and the first line of a text file; if that file can't be
 * read, the name stays "v2.0" and the build number 0.
 */
#include "game/Version.h"

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "foundation/ParseNumber.h"
#include "foundation/utils/Utils.h"

void Version::Init() {
    m_DisplayName = std::string("v") + APPLICATION_VERSION;
    m_BuildNumber = 0;
    const auto text = engine::ReadTextFile(engine::ContentPath(VERSION_FILENAME));
    if (!text) return engine::LogWarning("Caught Exception 'no such file' trying to read version.txt");
    const std::string line = text->substr(0, text->find('\n'));
    m_BuildNumber = ParseWholeNumber(Utils::Trim(line)).value_or(0);
    m_DisplayName += " (Build " + line + ")";
}
