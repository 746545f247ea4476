# What keeps a build from nothing short: a precompiled header, and each folder's sources compiled as one.

option(VANTOR_UNITY "Compile the sources of a folder as one; file-local names must then differ within a folder" ON)

# Replaces the sources in the list by one for each of their folders. CMake's own unity files name their sources by
# absolute paths, with which ccache finds nothing that another checkout has compiled.
function(unite_by_folder list)
    if(NOT VANTOR_UNITY)
        return()
    endif()
    foreach(source IN LISTS ${list})
        cmake_path(RELATIVE_PATH source BASE_DIRECTORY ${PROJECT_SOURCE_DIR}/src)
        cmake_path(GET source PARENT_PATH folder)
        list(APPEND folders ${folder})
        string(APPEND includes_${folder} "#include \"${source}\"\n")
    endforeach()
    list(REMOVE_DUPLICATES folders)
    foreach(folder IN LISTS folders)
        file(CONFIGURE OUTPUT ${PROJECT_BINARY_DIR}/unity/${folder}.cpp CONTENT "${includes_${folder}}")
        list(APPEND united ${PROJECT_BINARY_DIR}/unity/${folder}.cpp)
    endforeach()
    set(${list} ${united} PARENT_SCOPE)
endfunction()

# Makes a library that gives whoever links it Standard.h, precompiled with these further flags. It lies in the user's
# cache, since ccache shares its work only between checkouts that use the very same file.
function(add_precompiled_header name)
    get_directory_property(flags COMPILE_OPTIONS)
    get_directory_property(definitions COMPILE_DEFINITIONS)
    list(TRANSFORM definitions PREPEND -D)
    list(APPEND flags -std=c++23 -DFMT_SHARED ${definitions} ${ARGN})

    set(header ${PROJECT_SOURCE_DIR}/cmake/Standard.h)
    set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${header})
    file(READ ${header} text)
    string(MD5 key "${CMAKE_CXX_COMPILER} ${CMAKE_CXX_COMPILER_VERSION} ${flags} ${text}")
    if(IS_DIRECTORY "$ENV{XDG_CACHE_HOME}")
        set(folder $ENV{XDG_CACHE_HOME}/vantor/${key})
    elseif(IS_DIRECTORY "$ENV{HOME}")
        set(folder $ENV{HOME}/.cache/vantor/${key})
    else()
        set(folder ${PROJECT_BINARY_DIR}/precompiled/${key})
    endif()
    file(CONFIGURE OUTPUT ${folder}/Standard.h CONTENT "${text}")

    # Ninja deletes what a compiler that is interrupted was making, and another checkout may be reading the shared one.
    set(fresh ${PROJECT_BINARY_DIR}/${name}.pch)
    add_custom_command(OUTPUT ${fresh} WORKING_DIRECTORY ${folder} DEPFILE ${fresh}.d
        COMMAND ${CMAKE_CXX_COMPILER} ${flags} -Xclang -fno-pch-timestamp -fpch-instantiate-templates
            -MD -MF ${fresh}.d -MQ ${fresh} -x c++-header ${folder}/Standard.h -o ${fresh}
        COMMENT "Precompiling the standard headers" VERBATIM)
    # So it is replaced whole, and only by one that differs.
    add_custom_command(OUTPUT ${folder}/Standard.pch DEPENDS ${fresh}
        COMMAND sh -c "cmp -s \"$0\" \"$1\" || { cp \"$0\" \"$1.$$\" && mv \"$1.$$\" \"$1\"; }" ${fresh} ${folder}/Standard.pch
        COMMENT "Sharing them with other checkouts" VERBATIM)
    add_custom_target(${name}_file DEPENDS ${folder}/Standard.pch)
    add_library(${name} INTERFACE)
    add_dependencies(${name} ${name}_file)
    target_compile_options(${name} INTERFACE ${ARGN} "SHELL:-Xclang -include-pch -Xclang \"${folder}/Standard.pch\"")
endfunction()
