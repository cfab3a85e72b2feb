#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "app/Names.h"
#include "base/Task.h"

namespace Zuvo::Platform
{
class Loc;
struct GameProgressDto;
struct QueueRequest;
}

namespace Zuvo::App
{

/// A game that is played stage by stage: how far its player has got, and the way into a stage.
struct StagedPlay
{
    std::string GameId;
    int Stages = 0;
    std::string_view Texts;    ///< Its texts' keys begin with this word.

    static std::optional<StagedPlay> Of(std::string_view gameId);

    /// The one to play next: after the best one cleared.
    int OpenStage(const App& app) const;
    /// The last one that may be chosen.
    int ReachableStage(const App& app) const;
    /// How far the player is, in a line.
    std::string Line(const Loc& loc, const GameProgressDto* progress) const;

    QueueRequest Request(const App& app, int stage, std::string_view mode) const;
    /// Queues for a stage. The one that was just cleared may take the backend a moment to open the next.
    Task<> Start(App& app, int stage, std::string_view mode) const;
};

}
