#pragma once

#include "base/Event.h"
#include "engine/net/NetCall.h"

namespace Zuvo::Games::Survival
{

/// A call from the server that the session itself does nothing with: `Heard` tells whoever shows or plays it on the clients.
template <typename... Args>
class Notice final : public NetCall
{
public:
    Notice(NetComponent& component, const char* name, const CallOptions& options = {})
        : NetCall(component, name, options, false, Bind<Args...>(Heard, &Event<Args...>::Raise))
    {
    }

    Event<Args...> Heard;

    void ToOwner(Args... args) { Send(BeginToOwner(), args...); }
    void ToAll(Args... args) { Send(BeginToAll(), args...); }
};

}
