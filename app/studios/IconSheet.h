#pragma once

#include <filesystem>

#include "app/Names.h"
#include "base/Task.h"
#include "engine/world/Component.h"

namespace Zuvo::Shell
{

/// Shows every icon as the button of a phone, at rest and pressed, with its name.
class IconSheet final : public Component
{
public:
    static constexpr int PerPage = 48;

    void Run(const std::filesystem::path& folder);

private:
    Task<> Draw();

    std::filesystem::path _folder;
};

}
