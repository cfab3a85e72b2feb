#pragma once

namespace Zuvo
{

/// Makes ENet keep the memory of its packets for the next ones, on each thread that runs it, instead of asking the system
/// several times a packet. Call it before anything else of ENet.
void UsePacketPool();

}
