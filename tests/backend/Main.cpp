#include <gtest/gtest.h>

#include <string_view>

#include "backend/Program.h"

/// The tests start this same program in a second role, "serve": a real backend in a process of its own, which may be killed.
int main(int count, char** words)
{
    if (count > 1 && std::string_view(words[1]) == "serve")
        return Zuvo::Backend::RunProgram(count - 1, words + 1);
    testing::InitGoogleTest(&count, words);
    return RUN_ALL_TESTS();
}
