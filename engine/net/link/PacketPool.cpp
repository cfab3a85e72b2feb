#include "engine/net/link/PacketPool.h"

#include <array>
#include <bit>
#include <cstdlib>
#include <utility>

#include <enet/enet.h>

namespace Zuvo
{

namespace
{

/// Sits before each block and says to which shelf it goes back.
struct alignas(16) Label
{
    size_t Shelf;
    Label* Next;
};

/// Free blocks of 64, 128, ... 8192 bytes. ENet allocates and frees a host's memory on the thread that runs it.
struct Shelves
{
    static constexpr size_t Count = 8;
    static constexpr size_t Smallest = 64;

    std::array<Label*, Count> Free{};

    ~Shelves()
    {
        for (Label*& first : Free)
            while (first)
                std::free(std::exchange(first, first->Next));
    }
};

thread_local Shelves Mine;

void* Take(size_t size)
{
    const size_t whole = std::bit_ceil(std::max(size + sizeof(Label), Shelves::Smallest));
    const size_t shelf = std::bit_width(whole / Shelves::Smallest) - 1;
    if (shelf < Shelves::Count && Mine.Free[shelf])
        return std::exchange(Mine.Free[shelf], Mine.Free[shelf]->Next) + 1;
    auto* label = static_cast<Label*>(std::malloc(shelf < Shelves::Count ? whole : size + sizeof(Label)));
    if (!label)
        return nullptr;
    label->Shelf = shelf;
    return label + 1;
}

void Give(void* block)
{
    if (!block)
        return;
    Label* label = static_cast<Label*>(block) - 1;
    if (label->Shelf >= Shelves::Count)
        return std::free(label);
    label->Next = std::exchange(Mine.Free[label->Shelf], label);
}

}

void UsePacketPool()
{
    static const bool done = []
    {
        const ENetCallbacks callbacks{Take, Give, std::abort};
        return enet_initialize_with_callbacks(ENET_VERSION, &callbacks) == 0;
    }();
    static_cast<void>(done);
}

}
