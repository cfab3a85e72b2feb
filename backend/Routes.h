#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "backend/Core.h"

namespace Zuvo::Backend
{

/// The right that a call needs, read from the token it shows. Up to `User` it is players who call.
enum class Access
{
    Open,         ///< Anybody. A token, if there is one, still says who calls.
    Returning,    ///< Anybody on the way back into their account. Neighbours who call without end don't keep them out.
    User,
    Registrar,    ///< A game server that knows the shared secret.
    Worker,       ///< A registered game server.
    Operator
};

/// Does what a call asks for, on the core's thread. Its answer is a record or a whole document.
class Handler
{
public:
    template <typename Answer>
    Handler(Answer (*handle)(Call&)) : _do([handle](Call& call) { return ToJson(handle(call)); })
    {}
    /// The answer as it is sent.
    std::string operator()(Call& call) const { return _do(call); }

private:
    std::function<std::string(Call&)> _do;
};

struct Route
{
    std::string_view Method;
    std::string_view Path;    ///< {} stands for an id.
    Access Who = Access::User;
    Handler Do;
    void (*Before)(Call&) = nullptr;    ///< Slow work before it, on another thread.
};

/// None for an unknown path or method. `ids` gets what stands for the {}.
const Route* FindRoute(std::string_view method, std::string_view path, std::vector<std::string>& ids);

}
