/*
 * Passes the arguments after the program name to RunCommand and returns its exit code.
 */
#include "app/Commands.h"

int main(int argc, char** argv) {
    return RunCommand({argv + 1, argv + argc});
}
