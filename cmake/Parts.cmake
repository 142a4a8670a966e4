include(GoogleTest)

# A folder of the house as a library of its own.
function(add_part name folder)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${folder}/*.cpp)
    list(FILTER sources EXCLUDE REGEX /main.cpp$) # would hide that of the tests
    add_library(${name} STATIC ${sources})
endfunction()

# The tests of a folder, each of which ctest runs in a process of its own.
function(add_tests folder)
    string(REPLACE "/" "_" name ${folder})
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS tests/${folder}/*.cpp)
    add_executable(${name}_tests ${sources} tests/kit/Leaks.cpp)
    target_link_libraries(${name}_tests PRIVATE ${name} kit GTest::gtest_main)
    target_include_directories(${name}_tests PRIVATE tests/${folder})
    gtest_discover_tests(
        ${name}_tests
        WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}/tests/${folder}
        TEST_PREFIX "${folder}: "
        PROPERTIES ENVIRONMENT GLIBC_TUNABLES=glibc.malloc.tcache_count=0) # freed memory counts as free at once
endfunction()
