# Makes the library stb. Debian has one; elsewhere there are only its headers, and its decoder of sounds as a .c file.

find_path(VANTOR_STB_HEADERS stb_image.h PATH_SUFFIXES stb REQUIRED)
find_library(VANTOR_STB stb)
if(VANTOR_STB)
    add_library(stb INTERFACE)
    target_link_libraries(stb INTERFACE ${VANTOR_STB})
else()
    file(CONFIGURE OUTPUT stb/stb_vorbis.h CONTENT "#include <stb_vorbis.c>\n")
    file(CONFIGURE OUTPUT stb/stb.cpp CONTENT "#define STB_IMAGE_IMPLEMENTATION\n#include <stb_image.h>
#define STB_IMAGE_WRITE_IMPLEMENTATION\n#include <stb_image_write.h>\n#include <stb_vorbis.c>\n")
    add_library(stb STATIC ${PROJECT_BINARY_DIR}/stb/stb.cpp)
    target_compile_options(stb PRIVATE -w -I${VANTOR_STB_HEADERS})
    target_include_directories(stb SYSTEM INTERFACE ${PROJECT_BINARY_DIR}/stb)
endif()
target_include_directories(stb SYSTEM INTERFACE ${VANTOR_STB_HEADERS})
