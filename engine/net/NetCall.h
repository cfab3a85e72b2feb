#pragma once

#include <functional>
#include <initializer_list>
#include <tuple>

#include "engine/net/NetComponent.h"

namespace Zuvo
{

/// `{.Id = 47285013, .How = Delivery::Fast}`
struct CallOptions
{
    uint32_t Id = 0;                        ///< Fixed on the wire; 0 takes a hash of the name.
    Delivery How = Delivery::Reliable;
    bool FromAnyone = false;                ///< Server calls: any client that sees the object may send it, not its owner only.
};

/// What both directions have in common: an id within the component, and a handler that gets the arguments out of a message.
class NetCall
{
public:
    NetCall(const NetCall&) = delete;
    NetCall& operator=(const NetCall&) = delete;

protected:
    using Handler = std::function<void(NetStream&)>;

    NetCall(NetComponent& component, const char* name, const CallOptions& options, bool toServer, Handler handler);
    ~NetCall() = default;

    /// The message to write the arguments to, or none when the call may not be sent from here; that is logged.
    NetStream* BeginToServer();
    NetStream* BeginToOwner();
    NetStream* BeginToAll();
    NetStream* BeginTo(const uint64_t* clients, size_t count);
    void End();

    template <typename... Args>
    void Send(NetStream* message, Args&... args)
    {
        if (!message)
            return;
        (message->Value(args), ...);
        End();
    }

    /// Reads the arguments and calls the member function, unless the message ends too soon.
    template <typename... Args, typename Owner, typename Function>
    static Handler Bind(Owner& owner, Function function)
    {
        return [&owner, function](NetStream& s)
        {
            std::tuple<Args...> args;
            std::apply([&](Args&... each) { (s.Value(each), ...); }, args);
            if (!s.IsGood())
                return;
            std::apply([&](Args&... each) { (MakeBoolsSafe(each), ...), (owner.*function)(each...); }, args);
        };
    }

private:
    friend class NetObject;
    /// `Hero.BuyRpc`
    friend std::string Describe(const NetCall& call);

    NetStream* Begin(LinkSet to);
    NetStream* Refuse(const char* why) const;

    NetComponent& _component;
    const char* _name;
    uint32_t _id;
    Delivery _how;
    bool _toServer;
    bool _fromAnyone;
    Handler _handler;
};

/// From a client to the server: `ServerCall<uint32_t> SellRpc{*this, "SellRpc", &EggAgent::OnSell};`, sent with
/// `SellRpc(petId)`. Only the object's owner may; others are refused before any code of the game runs.
template <typename... Args>
class ServerCall final : public NetCall
{
public:
    template <typename Owner, typename Function>
    ServerCall(Owner& owner, const char* name, Function handler, const CallOptions& options = {})
        : NetCall(owner, name, options, true, Bind<Args...>(owner, handler))
    {
    }

    void operator()(Args... args) { Send(BeginToServer(), args...); }
};

/// From the server to clients, which are chosen with each call: `ResultRpc.ToOwner(request, result)`. It reaches those
/// of them that see the object and have joined; it never runs on the server.
template <typename... Args>
class ClientCall final : public NetCall
{
public:
    template <typename Owner, typename Function>
    ClientCall(Owner& owner, const char* name, Function handler, const CallOptions& options = {})
        : NetCall(owner, name, options, false, Bind<Args...>(owner, handler))
    {
    }

    void ToOwner(Args... args) { Send(BeginToOwner(), args...); }
    void ToAll(Args... args) { Send(BeginToAll(), args...); }
    void To(uint64_t client, Args... args) { Send(BeginTo(&client, 1), args...); }
    void To(const std::vector<uint64_t>& clients, Args... args) { Send(BeginTo(clients.data(), clients.size()), args...); }
};

}
