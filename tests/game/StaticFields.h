#pragma once

#include <map>
#include <string>

// What every small static field of the game's classes holds, by its name. The program's own table of symbols
// lists them, so a new one is here without a word to the tests. Strings, lists and pointers aren't.
std::map<std::string, std::string> SmallStaticFields();
