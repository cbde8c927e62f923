/*
 * Decodes UTF-8 text one character at a time and stops at the first that the fonts lack.
 */
#include "foundation/utils/UtilsFonts.h"

#include <unicode/utf8.h>

#include "engine/text/TextLayout.h"

bool Utils::StringNeedsSystemFont(std::string_view text) {
    const auto size = static_cast<int32_t>(text.size());
    for (int32_t i = 0; i < size;) {
        UChar32 character = 0;
        U8_NEXT(text.data(), i, size, character);
        // U8_NEXT yields a negative value for malformed bytes, which are skipped.
        if (character >= 0 && !engine::FontHasCharacter(static_cast<char32_t>(character))) return true;
    }
    return false;
}
