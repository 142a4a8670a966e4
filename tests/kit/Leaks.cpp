// Suppresses leak reports of libraries: fontconfig never frees its configuration, and librsvg sometimes
// leaks a cairo color.
extern "C" const char* __lsan_default_suppressions()
{
    return "leak:libfontconfig\nleak:libcairo\n";
}
