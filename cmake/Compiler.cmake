# Compiler and linker options for all targets, and a check for known compiler bugs.
add_compile_options(-Wall -Wextra -Werror)
add_link_options(-fuse-ld=lld)

if(SANITIZE)
    add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=all -fno-omit-frame-pointer)
    add_link_options(-fsanitize=address,undefined)
endif()

find_program(CCACHE ccache)
if(CCACHE)
    set(CMAKE_CXX_COMPILER_LAUNCHER
        ${CMAKE_COMMAND} -E env CCACHE_SLOPPINESS=pch_defines,time_macros ${CCACHE})
    add_compile_options("SHELL:-Xclang -fno-pch-timestamp")
endif()

# Some compilers generate wrong code for coroutines, which the game uses for all asynchronous tasks.
foreach(program Condition Captures)
    if(NOT DEFINED ${program}_EXIT)
        try_run(${program}_EXIT ${program}_COMPILES ${CMAKE_BINARY_DIR}/compiler
                ${PROJECT_SOURCE_DIR}/cmake/checks/${program}.cpp CXX_STANDARD 20)
    endif()
    if(NOT ${program}_COMPILES OR NOT ${program}_EXIT EQUAL 0)
        message(FATAL_ERROR "${CMAKE_CXX_COMPILER} fails cmake/checks/${program}.cpp: use clang 19.")
    endif()
endforeach()
