#include "backend/Refusal.h"

#include "base/Text.h"

namespace Zuvo::Backend
{

namespace
{

struct KnownCode
{
    std::string_view Code;
    int Status;
};

constexpr KnownCode Codes[] = {{"BAD_REQUEST", 400},       {"TOKEN_EXPIRED", 401},
                               {"UNAUTHORIZED", 401},      {"INSUFFICIENT_COINS", 402},
                               {"INSUFFICIENT_GEMS", 402}, {"INVALID_CREDENTIALS", 403},
                               {"TICKET_INVALID", 403},    {"FORBIDDEN", 403},
                               {"NOT_PARTY_LEADER", 403},  {"STAGE_LOCKED", 403},
                               {"HOUSE_CLOSED", 403},      {"PLOT_CLOSED", 403},
                               {"NOT_FRIENDS", 403},       {"BLOCKED", 403},
                               {"LINKS_NOT_ALLOWED", 403}, {"MESSAGE_REJECTED", 403},
                               {"NOT_OWNED", 403},         {"NOT_FOUND", 404},
                               {"NO_ACTIVE_SESSION", 404}, {"RECONNECT_WINDOW_CLOSED", 410},
                               {"INVALID_LAYOUT", 422},    {"INVALID_LEVEL", 422},
                               {"RATE_LIMITED", 429},      {"INTERNAL", 500}};

}

int Refusal::Status() const
{
    for (const KnownCode& known : Codes)
        if (known.Code == Code)
            return known.Status;
    return 409;    // Fine by itself, but not as things stand.
}

JsonObject Refusal::Error() const
{
    std::string message = Replace(ToLowerAscii(Code), "_", " ");
    message[0] = static_cast<char>(message[0] - 32);
    JsonObject error{{"code", Code}, {"message", message}};
    if (!Details.empty())
        error["details"] = Details;
    return error;
}

}
