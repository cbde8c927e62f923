/*
 * Compares names by ICU's rules for US English, or by their bytes if no collator can be created.
 */
#include "foundation/TextOrder.h"

#include <unicode/coll.h>

#include <memory>

#include "engine/core/Log.h"

namespace {

const icu::Collator* EnglishCollator() {
    // Runs on the first call only. A failure is logged once and the null is kept, so the order
    // can't change between two comparisons of the same sort.
    static const std::unique_ptr<icu::Collator> collator = [] {
        UErrorCode error = U_ZERO_ERROR;
        std::unique_ptr<icu::Collator> created(icu::Collator::createInstance(icu::Locale::getUS(), error));
        if (U_SUCCESS(error)) return created;
        engine::LogWarning("Names are sorted by their bytes: the rules of the language are missing");
        return std::unique_ptr<icu::Collator>();
    }();
    return collator.get();
}

icu::StringPiece Piece(std::string_view text) {
    return {text.data(), static_cast<int32_t>(text.size())};
}

}  // namespace

bool ComesBefore(std::string_view a, std::string_view b) {
    const icu::Collator* collator = EnglishCollator();
    if (!collator) return a < b;
    UErrorCode error = U_ZERO_ERROR;
    return collator->compareUTF8(Piece(a), Piece(b), error) == UCOL_LESS;
}
