#pragma once

namespace engine {

// Whether a byte of a text is the first of a character.
constexpr bool BeginsCharacter(char byte) {
    return (byte & 0xC0) != 0x80;
}

}  // namespace engine
