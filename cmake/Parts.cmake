include(GoogleTest)

# add_part(NAME FOLDER): builds the sources of a folder as a static library.
function(add_part name folder)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${folder}/*.cpp)
    list(FILTER sources EXCLUDE REGEX /main.cpp$) # would replace main() of the tests
    add_library(${name} STATIC ${sources})
endfunction()

# add_tests(FOLDER): builds tests/FOLDER as one program. ctest runs each test in its own process.
function(add_tests folder)
    string(REPLACE "/" "_" name ${folder})
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS tests/${folder}/*.cpp)
    add_executable(${name}_tests ${sources} tests/kit/main.cpp tests/kit/Leaks.cpp)
    target_link_libraries(${name}_tests PRIVATE ${name} kit)
    target_include_directories(${name}_tests PRIVATE tests/${folder})
    # Without malloc's thread cache, tests/kit/Memory.h measures the exact heap size.
    gtest_discover_tests(
        ${name}_tests
        WORKING_DIRECTORY ${PROJECT_SOURCE_DIR}/tests/${folder}
        TEST_PREFIX "${folder}: "
        DISCOVERY_TIMEOUT 120 # on a busy machine, listing the tests can take long
        PROPERTIES ENVIRONMENT GLIBC_TUNABLES=glibc.malloc.tcache_count=0)
endfunction()
