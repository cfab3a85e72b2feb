#pragma once

#include <optional>

#include "app/Names.h"
#include "platform/core/social/StagedPlay.h"

namespace Zuvo::App
{

/// With the games that are played so.
struct StagedPlay : Platform::StagedPlay
{
    static std::optional<StagedPlay> Of(std::string_view gameId);
};

}
