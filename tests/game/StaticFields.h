#pragma once

#include <map>
#include <string>

// Returns the values of all static fields of the game's classes that are at most 4 bytes large, by name. The
// names come from the program's own symbol table, so new fields are found without a change to the tests.
// Strings, lists and pointers are left out.
std::map<std::string, std::string> SmallStaticFields();
