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
if(NOT DEFINED COROUTINES_EXIT)
    try_run(COROUTINES_EXIT COROUTINES_COMPILE ${CMAKE_BINARY_DIR}/compiler
            ${PROJECT_SOURCE_DIR}/cmake/Coroutines.cpp CXX_STANDARD 20)
endif()
if(NOT COROUTINES_COMPILE OR NOT COROUTINES_EXIT EQUAL 0)
    message(FATAL_ERROR "${CMAKE_CXX_COMPILER} fails cmake/Coroutines.cpp: use clang 19.")
endif()
