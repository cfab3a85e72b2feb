#pragma once

#include <memory>

#include "games/gloamforge/logic/stage/CraftStage.h"
#include "games/gloamforge/logic/world/WorldCodec.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// What a server builds before a session: the stage, and its island as phones may ask for it.
struct ServerStage
{
    std::unique_ptr<CraftStage> Sim;
    uint64_t Hash = 0;          ///< of the island as it was made; phones compare theirs
    WorldCodec::Bytes Packed;
    WorldCodec::Bytes Wire;     ///< for phones whose island differs
    double BuildMs = 0.0, CodecMs = 0.0;    ///< for the log

    const StageSpec& Spec() const { return Sim->Spec; }

    /// On any thread.
    static ServerStage Make(const StageSpec& spec, int expectedPlayers, uint64_t seed);
};

}
