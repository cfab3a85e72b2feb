#pragma once

#include <string>
#include <string_view>

#include "base/Task.h"
#include "platform/records/SessionRecords.h"

namespace Zuvo::Platform
{

class App;
class Loc;
struct GameProgressDto;

/// A game that is played stage by stage: how far its player has got, and the way into a stage.
struct StagedPlay
{
    std::string GameId;
    int Stages = 0;
    std::string_view Texts;    ///< Its texts' keys begin with this word.

    /// The stage to play next: the one after the best that was cleared.
    int OpenStage(const App& app) const;
    /// The last stage that may be chosen.
    int ReachableStage(const App& app) const;
    /// How far the player is, in a line.
    std::string Line(const Loc& loc, const GameProgressDto* progress) const;

    QueueRequest Request(const App& app, int stage, std::string_view mode) const;
    /// Queues for a stage. The one that was just cleared may take the backend a moment to open the next.
    Task<> Start(App& app, int stage, std::string_view mode) const;
};

}
