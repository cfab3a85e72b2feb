# What differs in the program for phones. Its libraries are those that phone/libraries.sh has built, in ZUVO_LIBRARIES.

list(PREPEND CMAKE_FIND_ROOT_PATH ${ZUVO_LIBRARIES})
include_directories(SYSTEM ${CMAKE_SOURCE_DIR}/phone/include ${ZUVO_LIBRARIES}/include)
link_directories(${ZUVO_LIBRARIES}/lib)
link_libraries(pixman-1 GLESv1_CM GLESv2 OpenSLES android log)    # What SDL and Cairo want, which are static here.
add_link_options(-Wl,-z,max-page-size=16384)    # Newer phones have larger pages.
add_compile_options(-Wno-error)    # Each kit has another compiler, with warnings of its own.
add_compile_definitions(_LIBCPP_ENABLE_EXPERIMENTAL)    # Without it, libc++ has no std::jthread before version 20.
set(CMAKE_CXX_COMPILE_OPTIONS_PIE -fPIC)    # Tests take the same precompiled headers as the app's library.

add_library(gtest_main STATIC EXCLUDE_FROM_ALL /usr/src/googletest/googletest/src/gtest-all.cc /usr/src/googletest/googletest/src/gtest_main.cc)
target_include_directories(gtest_main SYSTEM PUBLIC /usr/src/googletest/googletest/include PRIVATE /usr/src/googletest/googletest)
add_library(GTest::gtest_main ALIAS gtest_main)
