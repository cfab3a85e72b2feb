#pragma once

#include <string_view>

#include "platform/logic/BackendWords.h"

/// What a refusal of the backend does to the sign-in saved on this device.
namespace Zuvo::Platform::Logic::CredentialPolicy
{

/// Will pass: keep everything and try again later.
constexpr bool IsTransient(std::string_view code, int status)
{
    return code == Codes::Network || code == Codes::Internal || code == Codes::RateLimited || status >= 500 || status == 429;
}

/// The guest account is really gone, so the next guest is a new one.
constexpr bool ForgetsGuestSecret(std::string_view code)
{
    return code == Codes::InvalidCredentials || code == Codes::NotFound;
}

}
