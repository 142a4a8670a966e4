// What libraries keep until the end of the program, in places that nobody can reach any more.
extern "C" const char* __lsan_default_suppressions()
{
    return "leak:libfontconfig\n";
}
