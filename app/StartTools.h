#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <string_view>

#include "app/Names.h"

namespace Zuvo
{
class Object;
}

namespace Zuvo::Platform
{
class SessionCoordinator;
}

namespace Zuvo::Shell
{

class HomeFlow;

/// What a tool finds when it begins. An offline tool has the root object and a folder, no more.
struct ToolStart
{
    Object& Root;
    std::filesystem::path Folder;             ///< To write into; empty for tools without one.
    int Slot = 0;                             ///< The slot of a standby bot, from 1.
    Platform::App* App = nullptr;
    SessionCoordinator* Session = nullptr;
    HomeFlow* Flow = nullptr;                 ///< Only a client has one.
};

/// Studios, test bots and probes: what a debug build does instead of the game or beside it. Each registers its launch option in
/// its own file; AppRoot says when which of them may run:
///
///     static const bool Registered = StartTools::Register("-zuvo-card-art", [](const ToolStart& start)
///     { start.Root.Add<CardArtStudio>().Run(start.Folder); });
namespace StartTools
{

using Run = std::function<void(const ToolStart&)>;

bool Register(std::string option, Run run);
/// False, with an error in the log, when this build has no such tool.
bool Start(std::string_view option, const ToolStart& start);

/// The folder that follows an option; a relative one lies in the data folder, but for the sounds, which are written where the
/// program was started. Empty when nobody asked.
std::filesystem::path RequestedDir(std::string_view option);

}

}
