#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "backend/Core.h"

namespace Zuvo::Backend
{

/// The right that a call needs, read from the token it shows.
enum class Access
{
    Open,    ///< Anybody; a user who shows a token is known all the same.
    User,
    Registrar,    ///< A game server that knows the shared secret.
    Worker,       ///< A registered game server.
    Operator
};

struct Route
{
    std::string_view Method;
    std::string_view Path;    ///< {} stands for an id.
    Access Who = Access::User;
    JsonObject (*Do)(Call&) = nullptr;    ///< On the core's thread.
    void (*Before)(Call&) = nullptr;      ///< Slow work before it, on another thread.
};

/// None for an unknown path or method. `ids` gets what stands for the {}.
const Route* FindRoute(std::string_view method, std::string_view path, std::vector<std::string>& ids);

}
