#pragma once

#include <cstdlib>
#include <filesystem>
#include <string>

#include <unistd.h>

namespace Zuvo::Platform::Testing
{

/// What the app saves during a test goes into a folder of this process, empty at first and gone afterwards. The first member of a
/// fixture, so that it outlives whatever saves.
class OwnData
{
public:
    OwnData() : _folder(std::filesystem::temp_directory_path() / ("zuvo-data-" + std::to_string(::getpid())))
    {
        std::filesystem::remove_all(_folder);
        ::setenv("ZUVO_DATA", _folder.c_str(), 1);
    }
    ~OwnData() { std::filesystem::remove_all(_folder); }
    OwnData(const OwnData&) = delete;
    OwnData& operator=(const OwnData&) = delete;

private:
    const std::filesystem::path _folder;
};

}
