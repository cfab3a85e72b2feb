#include "app/flow/GuestSignIn.h"

#include <random>

#include <fmt/format.h>

#include "platform/core/App.h"
#include "platform/core/Log.h"
#include "platform/core/account/AccountService.h"
#include "platform/logic/AccountRules.h"
#include "platform/logic/BackendWords.h"

namespace Zuvo::Shell
{

Task<> GuestSignIn::WithName(App& app, std::string name, std::string language)
{
    using Logic::NameCheck;
    std::string wanted = name;
    for (int attempt = 1;; ++attempt)
    {
        try
        {
            co_await app.Account.SignInAsGuestAsync(wanted, language);
            co_return;
        }
        catch (const ApiException& failure)
        {
            if (failure.Code != Logic::Codes::NameTaken || attempt > NameCheck::TakenRetries)
                throw;
        }
        wanted = NameCheck::WithDigits(name, static_cast<int>(std::random_device{}() % 10000));
        Log::Info(fmt::format("[bot] guest name taken: trying it with four digits ({}/{})", attempt, NameCheck::TakenRetries));
    }
}

}
