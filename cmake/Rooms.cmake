# What all of our own targets share, and the one way to make a library of a folder.

add_library(project_options INTERFACE)
target_compile_options(project_options INTERFACE
    -Wall -Wextra -Wpedantic -Wshadow -Wnon-virtual-dtor
    # Optimised builds warn wrongly, and the fuzzer's compiler has its own opinions: only the others insist.
    $<$<AND:$<CONFIG:Debug>,$<NOT:$<BOOL:${KESTROVA_FUZZ}>>>:-Werror>
    # g++ warns wrongly about the insides of vectors, strings and optionals in optimised builds.
    $<$<CXX_COMPILER_ID:GNU>:-Wno-stringop-overflow> $<$<CXX_COMPILER_ID:GNU>:-Wno-stringop-overread>
    $<$<CXX_COMPILER_ID:GNU>:-Wno-array-bounds> $<$<CXX_COMPILER_ID:GNU>:-Wno-restrict>
    $<$<CXX_COMPILER_ID:GNU>:-Wno-maybe-uninitialized>
    -fmacro-prefix-map=${CMAKE_SOURCE_DIR}/src/=
    -fmacro-prefix-map=${CMAKE_SOURCE_DIR}/=)

set(KESTROVA_SANITIZE "" CACHE STRING "Sanitizers to build with, as -fsanitize takes them")
if(KESTROVA_SANITIZE)
    target_compile_options(project_options INTERFACE
        -fsanitize=${KESTROVA_SANITIZE} -fno-sanitize-recover=all -fno-omit-frame-pointer)
    target_link_options(project_options INTERFACE -fsanitize=${KESTROVA_SANITIZE})
    # An index beyond the end of a vector or string, where its memory goes on.
    target_compile_definitions(project_options INTERFACE _GLIBCXX_ASSERTIONS)
endif()

# add_room(<name> <folder>): a static library of every source file below the folder; a new file needs no edit here.
function(add_room name folder)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/*.cpp ${CMAKE_SOURCE_DIR}/${folder}/*.h)
    add_library(${name} STATIC ${sources})
    set_target_properties(${name} PROPERTIES LINKER_LANGUAGE CXX)
    target_include_directories(${name} PUBLIC ${CMAKE_SOURCE_DIR}/${folder})
    target_link_libraries(${name} PRIVATE project_options)
    if(name STREQUAL platform)  # its precompiled header serves all
        target_precompile_headers(${name} PRIVATE ${CMAKE_SOURCE_DIR}/src/Precompiled.h)
    else()
        target_precompile_headers(${name} REUSE_FROM platform)
    endif()
endfunction()
