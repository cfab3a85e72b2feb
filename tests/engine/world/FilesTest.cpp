#include <gtest/gtest.h>

#include <cstdlib>
#include <sys/stat.h>
#include <unistd.h>

#include "engine/world/Files.h"

using namespace Zuvo;

TEST(Files, AreReplacedWholeAndSecretsAreTheOwnersOnly)
{
    const auto folder = std::filesystem::temp_directory_path() / ("zuvo-files-" + std::to_string(::getpid()));
    const auto path = folder / "deep" / "secret.txt";
    WriteFile(path, "first, longer", true);
    WriteFile(path, "second", true);
    EXPECT_EQ(ReadFile(path), "second");
    struct stat facts;
    ASSERT_EQ(::stat(path.c_str(), &facts), 0);
    EXPECT_EQ(facts.st_mode & 0777, 0600u);
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(path.parent_path()), {}), 1);
    EXPECT_THROW(WriteFile(path / "below a file", "x"), std::filesystem::filesystem_error);
    EXPECT_FALSE(ReadFile(folder / "missing").has_value());
    std::filesystem::remove_all(folder);
}

TEST(Preferences, KeepTextsWithLineBreaks)
{
    const auto folder = std::filesystem::temp_directory_path() / ("zuvo-preferences-" + std::to_string(::getpid()));
    ::setenv("ZUVO_DATA", folder.c_str(), 1);
    Preferences::Set("zuvo.test", "{\"a\": 1}\n\tb\\n");
    Preferences::Set("zuvo.gone", "x");
    Preferences::Delete("zuvo.gone");
    Preferences::Save();
    EXPECT_EQ(ReadFile(folder / "preferences.txt"), "zuvo.test\t{\"a\": 1}\\n\\tb\\\\n\n");
    EXPECT_EQ(Preferences::Get("zuvo.test"), "{\"a\": 1}\n\tb\\n");
    EXPECT_EQ(Preferences::Get("zuvo.gone", "none"), "none");
    std::filesystem::remove_all(folder);
}
