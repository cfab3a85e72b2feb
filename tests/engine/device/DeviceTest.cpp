#include <gtest/gtest.h>

#include <barrier>
#include <cstdlib>
#include <fstream>
#include <thread>
#include <vector>
#include <sys/stat.h>
#include <unistd.h>

#include "engine/device/Device.h"
#include "engine/device/Secrets.h"
#include "engine/world/Files.h"

using namespace Zuvo;
namespace fs = std::filesystem;

namespace
{

/// A data folder of its own, gone afterwards.
struct DeviceFiles : testing::Test
{
    fs::path Folder = fs::temp_directory_path() / ("zuvo-device-" + std::to_string(::getpid()));

    DeviceFiles()
    {
        fs::create_directories(Folder);
        ::setenv("ZUVO_DATA", Folder.c_str(), 1);
    }
    ~DeviceFiles() override { fs::remove_all(Folder); }
};

}

TEST_F(DeviceFiles, SecretsComeBackExactlyAndOnlyTheirOwnerReadsThem)
{
    constexpr const char* Name = "zuvo.credentials.v1";
    EXPECT_FALSE(Secrets::Get(Name));
    Secrets::Remove(Name);
    const std::string text("{\"t\": \"a\nb\0c \xd8\xb3\"}", 18);
    Secrets::Put(Name, "an older and longer text that must not shine through");
    Secrets::Put(Name, text);
    EXPECT_EQ(Secrets::Get(Name), text);
    for (const auto& entry : fs::recursive_directory_iterator(Folder))
        if (entry.is_regular_file())
        {
            struct stat facts;
            ASSERT_EQ(::stat(entry.path().c_str(), &facts), 0);
            EXPECT_EQ(facts.st_mode & 0777, 0600u) << entry.path();
        }
    Secrets::Remove(Name);
    EXPECT_FALSE(Secrets::Get(Name));

    for (const char* wrong : {"", "..", "../preferences.txt", "a/b"})
        EXPECT_THROW(Secrets::Put(wrong, "x"), std::invalid_argument) << wrong;
    // What can't be kept must not look kept.
    fs::remove_all(Folder / "secrets");
    std::ofstream(Folder / "secrets") << "in the way";
    EXPECT_THROW(Secrets::Put(Name, text), fs::filesystem_error);
}

#ifndef ZUVO_SANITIZE    // Sanitizers keep freed memory for a while.
/// Each thread builds one world after the other, and something small stays of each.
TEST(Device, GivesBackWhatLargeWorldsTook)
{
    constexpr size_t World = 6 << 20, Threads = 4;
    Device::GiveBackFreedMemory();
    const uint64_t before = Device::Memory().Resident;
    uint64_t after = 0;
    std::barrier together(Threads, [&]() noexcept { after = Device::Memory().Resident; });
    std::vector<std::jthread> threads;
    for (size_t i = 0; i < Threads; ++i)
        threads.emplace_back([&]
        {
            std::vector<std::string> kept;
            for (int again = 0; again < 3; ++again)
            {
                const std::vector<char> world(World, 'x');
                kept.emplace_back(world.begin(), world.begin() + 100);
            }
            together.arrive_and_wait();
        });
    threads.clear();
    EXPECT_LT(after, before + World);
}
#endif

TEST(Device, JoinsItsArgumentsToOneLine)
{
    const char* const arguments[] = {"zuvo", "-zuvo-bot-name", "Ali Reza", "", "-zuvo-lang", "fa", "a\"b c"};
    Device::SetArguments(7, arguments);
    EXPECT_EQ(Device::LaunchLine(), "-zuvo-bot-name \"Ali Reza\" \"\" -zuvo-lang fa \"ab c\"");
    Device::SetArguments(0, nullptr);
    EXPECT_EQ(Device::LaunchLine(), "");
}

TEST_F(DeviceFiles, OnlyWebAddressesReachTheBrowser)
{
    // Stands in for the desktop's own starter and writes down what it is asked to open.
    const fs::path starter = Folder / "xdg-open", note = Folder / "opened";
    std::ofstream(starter) << "#!/bin/sh\nprintf '%s\\n' \"$@\" >> '" << note.string() << "'\n";
    fs::permissions(starter, fs::perms::owner_all);
    const std::string path = std::getenv("PATH");
    ::setenv("PATH", (Folder.string() + ":" + path).c_str(), 1);
    for (const char* refused : {"", "file:///etc/passwd", "/bin/sh", "--help", "httpx://a", " http://a"})
        EXPECT_FALSE(Device::OpenAddress(refused)) << refused;
    EXPECT_TRUE(Device::OpenAddress("HTTPS://example.org/a?b=$(id)&c"));
    for (int i = 0; i < 200 && ReadFile(note).value_or("").empty(); ++i)
        ::usleep(10'000);
    ::setenv("PATH", path.c_str(), 1);
    EXPECT_EQ(ReadFile(note), "HTTPS://example.org/a?b=$(id)&c\n");
}

TEST(Device, KnowsItsMemory)
{
    const uint64_t before = Device::Memory().Resident;
    static std::vector<char> block;    // static, or the compiler sees that nobody reads it and leaves it out
    block.assign(64 << 20, 1);
    EXPECT_GT(Device::Memory().Resident, before + (60 << 20));
}
