// What the checked build has to know of the libraries that are loaded at first use.
#ifdef __SANITIZE_ADDRESS__

// GCC 12's checker guesses the size of their thread-local memory from its address. Now and then it guesses
// wrong, and crashes on looking for leaks there.
extern "C" const char* __asan_default_options() {
    return "intercept_tls_get_addr=0";
}

// One that comes along with FFmpeg loses a few bytes when it is loaded, and so does the software renderer of
// Debian 13 with a shader that covers pixels in part.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:libsrt\nleak:libgallium";
}

#endif
