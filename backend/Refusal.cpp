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

constexpr KnownCode Statuses[] = {
    {Codes::BadRequest, 400},
    {Codes::TokenExpired, 401},
    {Codes::Unauthorized, 401},
    {Codes::InsufficientCoins, 402},
    {Codes::InsufficientGems, 402},
    {Codes::InvalidCredentials, 403},
    {Codes::TicketInvalid, 403},
    {Codes::Forbidden, 403},
    {Codes::NotPartyLeader, 403},
    {Codes::StageLocked, 403},
    {Codes::HouseClosed, 403},
    {Codes::PlotClosed, 403},
    {Codes::NotFriends, 403},
    {Codes::Blocked, 403},
    {Codes::LinksNotAllowed, 403},
    {Codes::MessageRejected, 403},
    {Codes::NotOwned, 403},
    {Codes::NotFound, 404},
    {Codes::NoActiveSession, 404},
    {Codes::ReconnectWindowClosed, 410},
    {Codes::InvalidLayout, 422},
    {Codes::InvalidLevel, 422},
    {Codes::RateLimited, 429},
    {Codes::Internal, 500},
};

}

int Refusal::Status() const
{
    for (const KnownCode& known : Statuses)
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
