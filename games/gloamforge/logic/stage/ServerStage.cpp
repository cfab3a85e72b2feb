#include "games/gloamforge/logic/stage/ServerStage.h"

#include <chrono>

namespace Zuvo::Games::Gloamforge::Logic
{

ServerStage ServerStage::Make(const StageSpec& spec, int expectedPlayers, uint64_t seed)
{
    using Clock = std::chrono::steady_clock;
    const auto since = [](Clock::time_point from) {
        return std::chrono::duration<double, std::milli>(Clock::now() - from).count();
    };

    ServerStage made;
    const Clock::time_point start = Clock::now();
    made.Sim = std::make_unique<CraftStage>(spec, expectedPlayers, seed);
    made.Sim->World().LitCell(made.Sim->Gen.Beacon);    // draws the light now rather than in the first step
    made.BuildMs = since(start);

    const Clock::time_point built = Clock::now();
    const std::span<const uint8_t> cells = made.Sim->World().RawCells();
    made.Hash = WorldCodec::Hash(cells);
    made.Packed = WorldCodec::Pack(cells);
    made.Wire = WorldCodec::ForWire(made.Packed);
    made.CodecMs = since(built);
    return made;
}

}
