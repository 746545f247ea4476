if(NOT CMAKE_CXX_COMPILER_ID STREQUAL "Clang" OR CMAKE_CXX_COMPILER_VERSION VERSION_LESS 19)
    message(FATAL_ERROR "Vantor needs clang 19 or later: g++ 12 destroys temporaries twice in coroutines.")
endif()

set(CMAKE_CXX_STANDARD 23)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)

option(VANTOR_SANITIZE "Check addresses and undefined behaviour while running" OFF)
option(VANTOR_FUZZ "With VANTOR_SANITIZE: build the programs in fuzz/, and tell them which branches run" OFF)

# No fused multiply-add, so that every build computes the same race.
add_compile_options(-ffp-contract=off -pthread -Wall -Wextra -Wno-missing-field-initializers)
# The standard library of Debian 12 warns of its own stable_sort.
add_compile_options(-Wno-deprecated-declarations)
add_compile_definitions(_GLIBCXX_ASSERTIONS)
add_link_options(-fuse-ld=lld)

if(VANTOR_SANITIZE)
    # The checks left out double the time of the build and find what the address checks find.
    set(checks -fsanitize=address,undefined -fno-sanitize=null,alignment,vptr,object-size -fno-sanitize-recover=all)
    add_compile_options(-O1 -fno-omit-frame-pointer ${checks})
    # Only this build, which CI makes, stops at a warning: a newer compiler must not keep anybody from playing.
    add_compile_options(-Werror)
    add_compile_definitions(VANTOR_SANITIZE)
    add_link_options(${checks})
    if(VANTOR_FUZZ)
        add_compile_options(-fsanitize=fuzzer-no-link)
    endif()
elseif(NOT CMAKE_BUILD_TYPE STREQUAL "Debug")
    add_compile_options(-O2)
endif()
if(CMAKE_BUILD_TYPE STREQUAL "Debug")
    add_compile_options(-g)
else()
    add_compile_options(-gline-tables-only)
endif()
