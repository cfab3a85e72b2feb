/*
 * Lists the props and animals that decorate the town, with place, heading and for some a size.
 */
#include "games/townlife/world/TownNooks.h"

namespace Zuvo::Games::TownLife
{

std::span<const Platform::Props::Spot> TownNooks()
{
    using namespace Platform::Props;
    // Static, because the returned span only points at the array. Things that rest on others carry
    // their height in y, as the tea things do on the stall, so move them together.
    static const Spot spots[] = {
        {Stall, {16.2f, 0, 8.8f}, 241, {2.9f, 2.2f, 1.1f}},
        {TeaThings, {16.4f, 1.06f, 9.3f}, 241},
        {Barrel, {15.4f, 0, 11.3f}, 0, {0.6f, 0.9f, 0.6f}},
        {TeaTable, {22.6f, 0, 5.4f}, 30, {2, 0.8f, 0.9f}},
        {TeaTable, {27, 0, 3.8f}, 0, {2, 0.8f, 0.9f}},
        {Cushions, {-12.5f, 0, 22.6f}, 170},
        {Books, {-11, 0, 23.6f}, 20},
        {Telescope, {-34, 0, -14}, 200, {0.5f, 1.6f, 0.5f}},
        {Cushions, {-33, 0, -12}, 60},
        {Parcels, {-29.6f, 0, 2.4f}, 90, {0.6f, 0.6f, 1}},
        // Animals
        {SleepingCat, {1.15f, 0.6f, -1.05f}, 130},
        {SittingCat, {-29.58f, 0.7f, 2.32f}, 80},    // Not at the counter: the camera backs up to it.
        {Owl, {10.5f, 3.5f, 28.25f}, 200},
    };
    return spots;
}

}
