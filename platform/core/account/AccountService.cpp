#include "platform/core/account/AccountService.h"

#include "base/Text.h"
#include "engine/device/Device.h"
#include "engine/world/World.h"
#include "platform/core/Log.h"
#include "platform/core/NewId.h"
#include "platform/logic/AccountRules.h"
#include "platform/logic/BackendWords.h"
#include "platform/logic/Backoff.h"
#include "platform/logic/CredentialPolicy.h"

namespace Zuvo::Platform
{

namespace
{

/// Says nothing against the sign-in: the backend is away, busy or wants a newer app.
bool IsKeepable(const ApiException& failure)
{
    return Logic::CredentialPolicy::IsTransient(failure.Code, failure.Status) || failure.IsForeign || failure.MinAppVersionCode() > 0;
}

/// What every sign-in says of this device.
JsonObject WithDevice(JsonObject body)
{
    body["platform"] = AccountService::PlatformId;
    body["deviceLabel"] = FromUtf16(ToUtf16(Device::Model()).substr(0, AccountService::DeviceLabelMax));
    return body;
}

UtcTime In(double seconds)
{
    return UtcNow() + std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::duration<double>(seconds));
}

}

AccountService::AccountService(ApiClient& api, std::unique_ptr<ISecureStore> store)
    : _api(api), _store(std::move(store)), _random(static_cast<uint64_t>(UtcNow().time_since_epoch().count()))
{
    _api.Tokens = this;
}

// The saved sign-in

const std::optional<AccountService::StoredCredential>& AccountService::Saved()
{
    if (std::exchange(_loaded, true))
        return _cred;
    const std::optional<std::string> text = _store->Get(CredentialKey);
    if (!text || text->empty())
        return _cred;
    try
    {
        _cred = FromJson<StoredCredential>(*text, JsonNames::Exact);
    }
    catch (const JsonError&)
    {
        // Not what went wrong: it could quote the secret.
        Log::Warn("The saved sign-in can't be read and is removed.");
        _store->Remove(CredentialKey);
    }
    return _cred;
}

void AccountService::Replace(std::optional<StoredCredential> cred)
{
    _cred = std::move(cred);
    _loaded = true;
    if (_cred)
        _store->Put(CredentialKey, ToJson(*_cred, JsonNames::Exact));
    else
        _store->Remove(CredentialKey);
}

bool AccountService::HasSavedGuest()
{
    return Saved() && !Saved()->GuestSecret.value_or("").empty();
}

void AccountService::Accept(const TokenPair& pair, std::optional<std::string> guestSecret)
{
    _accessToken = pair.AccessToken;
    _accessExpires = In(std::max(30.0, 0.8 * pair.AccessTokenExpiresIn));
    _transientFailures = 0;
    _retryRefresh = {};
    Replace(StoredCredential{pair.UserId, pair.RefreshToken, std::move(guestSecret)});
    TokenChanged.Raise();
}

// Signing in

Task<ResumeResult> AccountService::TryResumeAsync()
{
    if (!Saved())
        co_return ResumeResult::NoAccount;
    const RefreshOutcome outcome = co_await Refresh();
    if (outcome != RefreshOutcome::Ok)
        co_return outcome == RefreshOutcome::Transient ? ResumeResult::Offline : ResumeResult::SignInRequired;
    try
    {
        co_await LoadMeAsync();
    }
    catch (const ApiException& failure)
    {
        if (!IsKeepable(failure))
            throw;
        co_return ResumeResult::Offline;
    }
    co_return ResumeResult::Resumed;
}

Task<> AccountService::SignInAsGuestAsync(std::string displayName, std::string language)
{
    if (HasSavedGuest())
    {
        const RefreshOutcome outcome = co_await Refresh();
        if (outcome == RefreshOutcome::Ok)
            co_return co_await LoadMeAsync();
        if (outcome == RefreshOutcome::Transient)
            ThrowLastRefusal(Logic::Codes::Network, "Server unreachable", 0);
        if (HasSavedGuest())
            ThrowLastRefusal(Logic::Codes::Unauthorized, "Sign-in refused", 401);
    }
    JsonObject body = WithDevice({{"language", language}, {"signUpSecret", SignUpSecret(displayName)}});
    if (!Trim(displayName).empty())
        body["displayName"] = displayName;
    co_await UntilAnswered(NewGuest(std::move(body)));
}

Task<> AccountService::NewGuest(JsonObject body)
{
    const GuestCreated guest = co_await _api.Post<GuestCreated>("/v1/auth/guest", body, false);
    Accept(guest, guest.GuestSecret);
    co_await LoadMeAsync();
}

std::string AccountService::SignUpSecret(const std::string& who)
{
    PendingSignUp pending;
    try
    {
        pending = FromJson<PendingSignUp>(_store->Get(SignUpKey).value_or("{}"), JsonNames::Exact);
    }
    catch (const JsonError&)
    {
        // As if there were none.
    }
    if (pending.Secret.empty() || pending.Who != who)
    {
        pending = {who, NewId()};
        _store->Put(SignUpKey, ToJson(pending, JsonNames::Exact));
    }
    return pending.Secret;
}

Task<> AccountService::UntilAnswered(Task<> signUp)
{
    try
    {
        co_await std::move(signUp);
    }
    catch (const ApiException& failure)
    {
        if (!IsKeepable(failure))
            _store->Remove(SignUpKey);
        throw;
    }
    _store->Remove(SignUpKey);
}

Task<> AccountService::SignIn(std::string path, JsonObject body, bool auth)
{
    const TokenPair pair = co_await _api.Post<TokenPair>(std::move(path), WithDevice(std::move(body)), auth);
    Accept(pair, std::nullopt);
    co_await LoadMeAsync();
}

Task<> AccountService::SignInAsBotAsync(std::string key, int slot)
{
    return SignIn("/v1/auth/bot", {{"key", key}, {"slot", slot}}, false);
}

Task<> AccountService::RegisterAsync(std::string email, std::string password, std::string displayName, std::string language)
{
    return UntilAnswered(SignIn("/v1/auth/register",
                                {{"email", email},
                                 {"password", Logic::AccountRules::LatinDigits(password)},
                                 {"displayName", displayName},
                                 {"language", language},
                                 {"signUpSecret", SignUpSecret(email)}},
                                false));
}

Task<> AccountService::LoginAsync(std::string email, std::string password)
{
    JsonObject typed{{"email", email}, {"password", password}};
    JsonObject turned{{"email", email}, {"password", Logic::AccountRules::LatinDigits(password)}};
    const bool isSame = typed == turned;
    try
    {
        co_return co_await SignIn("/v1/auth/login", std::move(typed), false);
    }
    catch (const ApiException& refusal)
    {
        if (refusal.Code != Logic::Codes::InvalidCredentials || isSame)
            throw;
    }
    co_await SignIn("/v1/auth/login", std::move(turned), false);
}

Task<> AccountService::LinkEmailAsync(std::string email, std::string password)
{
    const std::string secret = Saved() ? Saved()->GuestSecret.value_or("") : "";
    return SignIn("/v1/auth/link",
                  {{"email", email}, {"password", Logic::AccountRules::LatinDigits(password)}, {"guestSecret", secret}}, true);
}

Task<> AccountService::LogoutAsync()
{
    const std::string refreshToken = _cred ? _cred->RefreshToken.value_or("") : "";
    _accessToken.clear();
    _me.reset();
    Replace(std::nullopt);
    SignedOut.Raise();    // Nobody waits for the backend.
    if (!refreshToken.empty())
    {
        const JsonObject body{{"refreshToken", refreshToken}};
        try
        {
            co_await _api.Post<void>("/v1/auth/logout", body, false);
        }
        catch (const ApiException& failure)
        {
            Log::Info("Signed out without the backend (" + failure.Code + ").");
        }
    }
}

Task<> AccountService::LoadMeAsync()
{
    MeDto me = co_await _api.Get<MeDto>("/v1/me");
    // Signed out, or in as somebody else, while it was on its way.
    if (me.UserId != UserId())
        co_return;
    _me = std::move(me);
    _meLoadedAt = Clock::Real();
    MeChanged.Raise(*_me);
}

Task<> AccountService::LoadMeIfOlderThan(double seconds)
{
    if (!_me || Clock::Real() - _meLoadedAt >= seconds)
        co_await LoadMeAsync();
}

// Renewal

Task<bool> AccountService::RefreshAsync()
{
    const RefreshOutcome outcome = co_await Refresh();
    co_return outcome == RefreshOutcome::Ok;
}

void AccountService::Tick()
{
    const UtcTime now = UtcNow();
    if (IsSignedIn() && !_refreshing.IsUnderWay() && now > _accessExpires && now > _retryRefresh)
        Start(RefreshInBackground());
}

Task<> AccountService::RefreshInBackground()
{
    co_await Refresh();
}

Task<AccountService::RefreshOutcome> AccountService::Refresh()
{
    if (!_refreshing.IsUnderWay())
        _refreshing = SharedTask<RefreshOutcome>(DoRefresh());
    return _refreshing.Wait();
}

Task<AccountService::RefreshOutcome> AccountService::DoRefresh()
{
    std::optional<StoredCredential> cred = Saved();
    if (!cred)
        co_return RefreshOutcome::Rejected;
    const bool wasSignedIn = IsSignedIn();
    _lastRefusal.reset();
    RefreshOutcome outcome = RefreshOutcome::Rejected;

    if (!cred->RefreshToken.value_or("").empty())
    {
        const JsonObject body{{"refreshToken", *cred->RefreshToken}};
        outcome = co_await Renew("Refresh", "/v1/auth/refresh", body, *cred);
        if (outcome == RefreshOutcome::Rejected && _cred == cred)
        {
            cred->RefreshToken.reset();
            if (!cred->GuestSecret)
                cred.reset();
            Replace(cred);
        }
    }

    if (outcome == RefreshOutcome::Rejected && cred && _cred == cred && !cred->GuestSecret.value_or("").empty())
    {
        const JsonObject body = WithDevice({{"userId", cred->UserId}, {"guestSecret", *cred->GuestSecret}});
        outcome = co_await Renew("Guest sign-in", "/v1/auth/guest/login", body, *cred);
        if (outcome == RefreshOutcome::Rejected && _cred == cred && Logic::CredentialPolicy::ForgetsGuestSecret(_lastRefusal->Code))
        {
            cred.reset();
            Replace(cred);
        }
    }

    if (outcome == RefreshOutcome::Rejected && _cred == cred)
    {
        _accessToken.clear();
        if (wasSignedIn)
            SignedOut.Raise();
    }
    co_return outcome;
}

Task<AccountService::RefreshOutcome> AccountService::Renew(const char* what, std::string path, JsonObject body, StoredCredential cred)
{
    std::optional<TokenPair> pair;
    std::optional<ApiException> refused;
    try
    {
        pair = co_await _api.Post<TokenPair>(std::move(path), body, false);
    }
    catch (const ApiException& failure)
    {
        refused = failure;
    }
    if (_cred != cred)
        co_return RefreshOutcome::Rejected;
    if (pair)
    {
        Accept(*pair, cred.GuestSecret);
        co_return RefreshOutcome::Ok;
    }

    _lastRefusal = refused;
    if (!IsKeepable(*refused))
    {
        Log::Warn(std::string(what) + " rejected (" + refused->Code + ").");
        co_return RefreshOutcome::Rejected;
    }
    _retryRefresh = In(Logic::Backoff::Delay(_transientFailures++, 2.0, 60.0, _random.NextFloat()));
    Log::Warn("Sign-in refresh postponed (" + refused->Code + "); keeping the saved credentials.");
    co_return RefreshOutcome::Transient;
}

void AccountService::ThrowLastRefusal(std::string_view code, const char* message, int status) const
{
    throw _lastRefusal.value_or(ApiException(code, message, status));
}

}
