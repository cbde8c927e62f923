/*
 * Keeps the game's themes and hands them out by name or at random. Created() sets the instance and
 * fills the static dictionary from the component's own list, so until it has run both lookups come
 * back null.
 */
#include "level/themes/ThemeStubs.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "foundation/utils/UtilsNumbers.h"
#include "level/themes/ThemeStub.h"

FIELDS_OF(ThemeStubs, m_ThemeStubs)

namespace {

ThemeStubs::Stub FindStub(std::string_view name) {
    for (const ThemeStubs::Stub& stub : ThemeStubs::m_ThemeStubsDict)
        if (stub->m_ThemeName == name) return stub;
    return nullptr;
}

}  // namespace

void ThemeStubs::Created() {
    m_Instance = this;
    BuildDictionary();
}

// Can be const because it changes just the static dictionary. The duplicate test searches the
// dictionary while it grows, so the first stub of a name wins: A, B, A gives A, B and one logged
// error.
void ThemeStubs::BuildDictionary() const {
    m_ThemeStubsDict.clear();
    for (const Stub& stub : m_ThemeStubs) {
        if (!stub) continue;
        if (FindStub(stub->m_ThemeName))
            engine::LogError("Two themes are called " + stub->m_ThemeName);
        else
            m_ThemeStubsDict.push_back(stub);
    }
}

ThemeStubs::Stub ThemeStubs::GetStub(std::string_view name) {
    Stub stub = FindStub(name);
    if (!stub) engine::LogWarning("Theme " + std::string(name) + " not found in Theme Stubs dictionary");
    return stub;
}

ThemeStubs::Stub ThemeStubs::GetRandomStub() {
    if (m_ThemeStubsDict.empty()) return nullptr;
    // The empty case has returned above, so the size passed here is at least 1.
    return m_ThemeStubsDict[Utils::RandomIndex(m_ThemeStubsDict.size())];
}
