#include "games/social/hub/HubNooks.h"

#include "platform/logic/PlazaLayout.h"

namespace Zuvo::Games::Social
{

using namespace Platform;

std::span<const Props::Spot> HubNooks()
{
    using namespace Props;
    static const auto lamp = Logic::PlazaLayout::Lamp(0);
    static const Spot things[] = {
        // Tea, left behind those who arrive
        {Stall, {-11.5f, 0, -24.5f}, 25, {2.9f, 2.2f, 1.1f}, 11},
        {TeaThings, {-11.9f, 1.06f, -24.2f}, 25},
        {Barrel, {-13.8f, 0, -22.6f}, 0, {0.6f, 0.9f, 0.6f}},
        {Books, {-13.8f, 0.85f, -22.6f}, 40},
        {Cushions, {-8.6f, 0, -21.2f}, 30},
        {Planter, {-9.1f, 0, -26}, 25, {1, 0.6f, 0.4f}},
        // The stars, on the other side
        {Telescope, {11.8f, 0, -23.4f}, 10, {0.5f, 1.6f, 0.5f}},
        {Cushions, {9.4f, 0, -22.3f}, -25},
        {Books, {10.2f, 0, -20.9f}, 70, {}, 8},
        {Planter, {14.3f, 0, -23.2f}, -35, {1, 0.6f, 0.4f}},
        // Between the far gates
        {Cushions, {0.4f, 0, 23.5f}, 185},
        {TeaThings, {-1.2f, 0.04f, 22.6f}, 150},
        {Planter, {3.4f, 0, 25.6f}, 172, {1, 0.6f, 0.4f}},
        {Planter, {-3.4f, 0, 25.6f}, 188, {1, 0.6f, 0.4f}},
        // Animals
        {SleepingCat, {1.25f, 0.04f, -1.35f}, 130},
        {SittingCat, {-12.2f, 2.52f, -24.3f}, 25},
        {Owl, {lamp.first, 3.54f, lamp.second}, 255},
    };
    return things;
}

}
