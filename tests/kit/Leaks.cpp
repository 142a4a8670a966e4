// Memory that libraries keep to the end of the program, or lose: fontconfig its settings, and librsvg a
// colour of cairo's now and then.
extern "C" const char* __lsan_default_suppressions()
{
    return "leak:libfontconfig\nleak:libcairo\n";
}
