find_package(GTest REQUIRED)
find_package(benchmark REQUIRED)
include(GoogleTest)

gather_sources(supportSources tests/support)
add_library(support STATIC ${supportSources})
target_include_directories(support PUBLIC tests)
target_link_libraries(support PUBLIC engine GTest::gmock PRIVATE standard)

# The tests' own code is not where their time goes, and optimising it would double the time of their build.
add_precompiled_header(standard_for_tests -DVANTOR_WITH_GTEST -DGTEST_HAS_PTHREAD=1 -O0)

function(add_test_program name)
    add_executable(${name} tests/main.cpp ${ARGN})
    target_link_libraries(${name} PRIVATE support standard_for_tests)
    gtest_discover_tests(${name} DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 60 NO_PRETTY_VALUES PROPERTIES TIMEOUT 1800)
endfunction()

gather_sources(engineTests tests/engine)
add_test_program(engine_tests ${engineTests})
pkg_check_modules(FilmEncoder REQUIRED IMPORTED_TARGET theoraenc)
target_link_libraries(engine_tests PRIVATE PkgConfig::FilmEncoder)

gather_sources(gameTests tests)
list(FILTER gameTests EXCLUDE REGEX "/tests/(engine|support)/")
set(sharedByTests ${gameTests})
list(FILTER sharedByTests EXCLUDE REGEX "Tests\\.cpp$")
set(VANTOR_TEST_FILES "." CACHE STRING "Compile only the game's tests whose paths match this")
list(FILTER gameTests INCLUDE REGEX "${VANTOR_TEST_FILES}")
list(APPEND gameTests ${sharedByTests})
list(REMOVE_DUPLICATES gameTests)
add_test_program(game_tests ${gameTests})
target_link_libraries(game_tests PRIVATE game localserver PkgConfig::DesktopLibraries)
add_dependencies(game_tests vantor-reminders)
add_dependencies(game_tests vantor)

gather_sources(benchmarkSources benchmarks)
add_executable(benchmarks ${benchmarkSources})
target_link_libraries(benchmarks PRIVATE support game localserver standard benchmark::benchmark_main)

# It drives races as the tests do.
add_executable(record_ghosts tools/ghosts/main.cpp)
target_link_libraries(record_ghosts PRIVATE support game standard)

# So does this one.
add_executable(compare_karts tools/karts/main.cpp)
target_link_libraries(compare_karts PRIVATE support game standard)

# It shows what the tests of screens open.
gather_sources(lookSources tools/look)
add_executable(look tools/look/main.cpp ${lookSources} ${sharedByTests})
target_include_directories(look PRIVATE tools)
target_link_libraries(look PRIVATE support game localserver standard_for_tests)

# Without VANTOR_FUZZ they are only compiled, so that they can't fall behind the code.
file(GLOB fuzzers CONFIGURE_DEPENDS fuzz/*.cpp)
foreach(source IN LISTS fuzzers)
    cmake_path(GET source STEM name)
    if(VANTOR_FUZZ)
        add_executable(fuzz_${name} ${source})
        target_link_options(fuzz_${name} PRIVATE -fsanitize=fuzzer)
    else()
        add_library(fuzz_${name} OBJECT ${source})
    endif()
    target_link_libraries(fuzz_${name} PRIVATE support localserver standard)
endforeach()
