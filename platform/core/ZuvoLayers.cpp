#include "platform/core/ZuvoLayers.h"

namespace Zuvo::Platform
{

void ZuvoLayers::ConfigureCollisions()
{
    Layers::SetColliding(Player(), Player(), false);
    Layers::SetColliding(Player(), Zombie(), false);
    Layers::SetColliding(Player(), Overhead(), false);
}

}
