// Settings for the address and leak checkers of the build `checked`, because of libraries that are loaded at
// runtime.
#ifdef __SANITIZE_ADDRESS__

// GCC 12's address checker guesses the size of the thread-local memory of such libraries from its address. It
// sometimes guesses wrong and crashes while it searches for leaks.
extern "C" const char* __asan_default_options() {
    return "intercept_tls_get_addr=0";
}

// Two libraries leak a few bytes: libsrt, which comes with FFmpeg, when it is loaded, and libgallium, the
// software renderer of Debian 13, with shaders that cover pixels partly.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libsrt\nleak:libgallium";
}

#endif
