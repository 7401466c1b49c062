#ifdef __SANITIZE_ADDRESS__

/// System libraries that keep caches until the process ends. The leak checker reads this by name.
extern "C" const char* __lsan_default_suppressions() {
    return "leak:_dri.so\n"
           "leak:libEGL\n"
           "leak:libGLX\n"
           "leak:libLLVM\n"
           "leak:libX11\n"
           "leak:libdbus\n"
           "leak:libfontconfig\n";
}

extern "C" const char* __lsan_default_options() {
    return "print_suppressions=0";
}

/// The checker guesses the size of a driver's thread-local memory, and crashes when it guesses wrong.
extern "C" const char* __asan_default_options() {
    return "intercept_tls_get_addr=0";
}

/// A graphics driver that was unloaded could no longer be recognised by its name.
extern "C" int dlclose(void*) {
    return 0;
}

#endif
