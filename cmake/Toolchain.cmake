if(NOT DEFINED CMAKE_CXX_COMPILER AND NOT DEFINED ENV{CXX})
    find_program(CMAKE_CXX_COMPILER NAMES clang++-19 clang++)
endif()

find_program(VANTOR_CCACHE ccache)
if(VANTOR_CCACHE)
    # With paths relative to the checkout, all checkouts on a machine share what has been compiled.
    set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${CMAKE_CURRENT_SOURCE_DIR} CCACHE_NOHASHDIR=1
        CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime ${VANTOR_CCACHE})
endif()
