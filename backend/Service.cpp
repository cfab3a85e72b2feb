#include "backend/Service.h"

#include <chrono>
#include <optional>
#include <unordered_map>
#include <unordered_set>

#include <boost/asio/associated_executor.hpp>
#include <boost/asio/async_result.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/thread_pool.hpp>
#include <boost/asio/use_awaitable.hpp>

#include "backend/Accounts.h"
#include "backend/Chat.h"
#include "backend/DownloadPage.h"
#include "backend/Feed.h"
#include "backend/Routes.h"
#include "backend/Workers.h"
#include "base/Text.h"
#include "base/ThreadSeconds.h"

namespace Zuvo::Backend
{

namespace asio = boost::asio;

/// Tries with a password, counted for the account and the sender together: nobody locks anybody out from elsewhere. Where the
/// owner has signed in before, even too many tries only make them wait.
class Service::PasswordGuard
{
public:
    /// Seconds until this one may be looked at, or refused.
    double Wait(const std::string& place)
    {
        if (_tries.Allows(place))
            return 0.0;
        const std::lock_guard lock(_guard);
        const auto wait = _homes.contains(place) ? _patient.Wait(place, 10.0) : std::nullopt;
        Require(wait.has_value(), Codes::RateLimited);
        return *wait;
    }
    void SignedIn(const std::string& place)
    {
        const std::lock_guard lock(_guard);
        if (_homes.size() > 100000)
            _homes.clear();
        _homes.insert(place);
    }

private:
    RateLimit _tries{10, 0.1}, _patient{1, 0.3};
    std::mutex _guard;
    std::unordered_set<std::string> _homes;
};

/// Threads of their own for what takes long. When too many wait already, the next is refused at once.
class Service::SlowWork
{
public:
    SlowWork(int mostWaiting, int mostOfOne) : _mostWaiting(mostWaiting), _mostOfOne(mostOfOne) {}
    ~SlowWork() { _threads.stop(); }

    bool Start(const std::string& sender, std::function<void()> work)
    {
        {
            const std::lock_guard lock(_guard);
            if (_waiting >= _mostWaiting || _of[sender] >= _mostOfOne)
                return false;
            ++_waiting;
            ++_of[sender];
        }
        asio::post(_threads,
                   [this, sender, work = std::move(work)]
                   {
                       work();
                       const std::lock_guard lock(_guard);
                       --_waiting;
                       if (--_of[sender] == 0)
                           _of.erase(sender);
                   });
        return true;
    }

private:
    const int _mostWaiting, _mostOfOne;
    std::mutex _guard;
    int _waiting = 0;
    std::unordered_map<std::string, int> _of;
    asio::thread_pool _threads{2};    ///< Last: it uses all of the above.
};

namespace
{

using Answerer = std::function<void(WebAnswer)>;

WebAnswer ErrorAnswer(const Refusal& refusal, int status = 0)
{
    return {status ? status : refusal.Status(), WriteJson(JsonObject{{"error", refusal.Error()}})};
}

/// Whatever went wrong, as a refusal that a client understands.
Refusal AsRefusal(std::exception_ptr failure)
{
    try
    {
        std::rethrow_exception(failure);
    }
    catch (const Refusal& refusal)
    {
        return refusal;
    }
    catch (const JsonError&)
    {
        return Refusal(Codes::BadRequest);
    }
    catch (...)
    {
        return Refusal(Codes::Internal);
    }
}

/// Starts something that calls back from another thread, and goes on here with what it brings.
template <typename Start>
Task<WebAnswer> Await(Start start)
{
    auto waiting = asio::async_initiate<const asio::use_awaitable_t<>, void(WebAnswer)>(
        [](auto handler, Start begin)
        {
            const auto executor = asio::get_associated_executor(handler);
            const auto shared = std::make_shared<decltype(handler)>(std::move(handler));
            begin(
                [shared, executor](WebAnswer answer) {
                    asio::post(executor,
                               [shared, answer = std::move(answer)]() mutable { std::move (*shared)(std::move(answer)); });
                });
        },
        asio::use_awaitable, std::move(start));
    co_return co_await std::move(waiting);
}

Task<> Pause(double seconds)
{
    if (seconds <= 0.0)
        co_return;
    asio::steady_timer timer(co_await asio::this_coro::executor,
                             std::chrono::duration_cast<std::chrono::steady_clock::duration>(std::chrono::duration<double>(seconds)));
    co_await timer.async_wait(asio::use_awaitable);
}

std::string_view BearerOf(const WebRequest& request)
{
    constexpr std::string_view Scheme = "Bearer ";
    const auto header = request.Headers.find("authorization");
    return header != request.Headers.end() && header->second.starts_with(Scheme)
               ? std::string_view(header->second).substr(Scheme.size())
               : std::string_view();
}

int64_t Seconds() { return UtcNow().time_since_epoch().count() / 1000; }

/// Charges a player's address for the core's time while it lives, and refuses whoever has had too much.
class Meter
{
public:
    explicit Meter(const Call& call) : _call(call) { Require(call.Backend.Effort.Allows(call.Client), Codes::RateLimited); }
    ~Meter() { _call.Backend.Effort.Charge(_call.Client, (ThreadSeconds() - _begun) * 10'000.0); }
    Meter(const Meter&) = delete;
    Meter& operator=(const Meter&) = delete;

private:
    const Call& _call;
    const double _begun = ThreadSeconds();
};

/// The name under which a call waits for its turn on the core's thread. Game servers share addresses; made-up tokens wait in a few lines.
std::string SenderOf(const Route& route, const std::string& client, const std::string& token)
{
    constexpr size_t Lines = 64;
    return route.Who == Access::Worker ? "server " + std::to_string(std::hash<std::string>()(token) % Lines) : client;
}

constexpr std::chrono::seconds MostPatience{7};    ///< With a handler that asks for another try. Game servers give up after 8.

/// Runs the route's handler as a unit and answers when it is on disk.
void Submit(const std::shared_ptr<Call>& call, const Route& route, const std::string& token, bool later = false)
{
    const auto text = std::make_shared<std::string>();
    const auto submit = later ? &Core::SubmitLater : &Core::Submit;
    (call->Backend.*submit)({[call, &route, text, token]
                          {
                              if (route.Who == Access::Worker)
                                  call->User = Workers::Identify(call->Db, token);
                              // A good token of somebody who is gone (the data folder was emptied) or shut out.
                              if (route.Who == Access::User)
                                  Require(Accounts::IsWelcome(call->Db, call->User, token), Codes::Unauthorized);
                              if (route.Who == Access::User && route.Method != "GET")
                                  call->Backend.TakeInHand(call->User, token);
                              std::optional<Meter> meter;
                              if (route.Who <= Access::User)
                                  meter.emplace(*call);
                              *text = route.Do(*call);
                          },
                          [call, &route, token, text](std::exception_ptr failure)
                          {
                              if (!call->Answer)
                                  return;
                              if (std::exchange(call->ComeAgain, false) && !failure)
                              {
                                  if (std::chrono::steady_clock::now() - call->Came < MostPatience)
                                      return Submit(call, route, token, true);
                                  failure = std::make_exception_ptr(Refusal(Codes::Timeout));
                              }
                              const WebAnswer answer = failure       ? ErrorAnswer(AsRefusal(failure))
                                                       : call->Whole ? *call->Whole
                                                                     : WebAnswer{200, *text};
                              std::exchange(call->Answer, {})(answer);
                          },
                          SenderOf(route, call->Client, token)});
}

}

Service::Service(Core& core, const std::string& address, int port, const std::string& proxy)
    : _core(core), _users(std::make_unique<RateLimit>(600, 100)), _strangers(std::make_unique<RateLimit>(600, 50)),
      _frames(std::make_unique<RateLimit>(60, 20)), _crowds(std::make_unique<RateLimit>(600, 200)),
      _guard(std::make_unique<PasswordGuard>()), _passwords(std::make_unique<SlowWork>(80, 8)),
      _pictures(std::make_unique<SlowWork>(20, 4))
{
    WebServer::Options options;
    options.Address = address;
    options.Port = port;
    options.Proxy = proxy;
    options.Threads = 3;
    options.TooLarge = ErrorAnswer(Refusal(Codes::BadRequest), 413);
    options.TooMuch = ErrorAnswer(Refusal(Codes::RateLimited));
    options.MayBeLarge = [this](const WebRequest& head) { return MayBeLarge(head); };
    _server = std::make_unique<WebServer>(
        std::move(options), [this](WebRequest request) { return Answer(std::move(request)); },
        [this](const std::string& path, std::shared_ptr<WebChannel> channel) { return Accept(path, std::move(channel)); });
}

Service::~Service() = default;

Task<bool> Service::MayBeLarge(const WebRequest& head)
{
    std::vector<std::string> ids;
    const Route* route = FindRoute(head.Method, head.Path, ids);
    std::string user;
    const std::string token(BearerOf(head));
    const bool isPicture = route && route->Before == Feed::DecodePictureOf &&
                           AccessToken::Check(_core.Keys.SigningKey, token, Seconds(), user) == AccessToken::State::Good;
    if (!isPicture && !(route && route->Who == Access::Worker))
        co_return false;
    const auto look = [this, isPicture, user, token]
    {
        if (isPicture)
            Require(Accounts::IsWelcome(_core.Db, user, token), Codes::Unauthorized);
        else
            Workers::Identify(_core.Db, token);
    };
    auto ask = [this, look, sender = SenderOf(*route, head.Client, token)](Answerer answer)
    { _core.Submit({look, [answer](std::exception_ptr failure) { answer({failure ? 401 : 200, {}}); }, sender}); };
    auto asking = Await(std::move(ask));
    const WebAnswer known = co_await std::move(asking);
    co_return known.Status == 200;
}

Task<WebAnswer> Service::Answer(WebRequest request)
{
    if (auto page = request.Method == "GET" ? DownloadPage::Answer(request.Path, _core.App) : std::nullopt)
        co_return std::move(*page);
    const auto call = std::make_shared<Call>(Call{_core, _core.Db});
    const std::string token(BearerOf(request));
    const Route* route = FindRoute(request.Method, request.Path, call->Ids);
    call->Client = request.Client;
    std::exception_ptr refused;
    std::string place;    // Where somebody tries a password, and for which account.
    double wait = 0.0;
    try
    {
        Require(route, Codes::NotFound);
        if (const auto version = request.Headers.find("x-zuvo-version-code");
            version != request.Headers.end() && request.Path != "/v1/app/version")
            if (ParseNumber<int>(version->second).value_or(INT32_MAX) < _core.MinVersionCode)
                co_return ErrorAnswer(Refusal(Codes::VersionMismatch, {{"minVersionCode", _core.MinVersionCode}}), 426);

        const auto state = AccessToken::Check(_core.Keys.SigningKey, token, Seconds(), call->User);
        if (state != AccessToken::State::Good)
            call->User.clear();
        if (route->Who == Access::User)
        {
            Require(state != AccessToken::State::Expired, Codes::TokenExpired);
            Require(state == AccessToken::State::Good, Codes::Unauthorized);
        }
        Require(route->Who != Access::Registrar || SameSecret(token, _core.Keys.WorkerSecret), Codes::Unauthorized);
        Require(route->Who != Access::Operator || SameSecret(token, _core.Keys.OperatorKey), Codes::Unauthorized);
        call->IsOperator = route->Who == Access::Operator;
        if (route->Who == Access::Open || route->Who == Access::User)
            Require(call->User.empty() ? _strangers->Allows(request.Client) : _users->Allows(call->User), Codes::RateLimited);

        call->Query = std::move(request.Query);
        call->Body = request.Body.empty() ? Json(JsonObject()) : ParseJson(request.Body);
        Require(call->Body.is_object(), Codes::BadRequest);
        if (route->Before && call->HasMember("password"))
        {
            place = ToLowerAscii(Trim(call->Text("email", 300))) + " " + request.Client;
            wait = _guard->Wait(place);
        }
    }
    catch (const std::exception&)
    {
        refused = std::current_exception();
    }
    if (refused)
        co_return ErrorAnswer(AsRefusal(refused));
    co_await Pause(wait);

    auto begin = [this, call, route, token, place](Answerer answer)
    {
        call->Answer = std::move(answer);
        if (!route->Before)
            return Submit(call, *route, token);
        const auto work = [this, call, route, token, place]
        {
            try
            {
                route->Before(*call);
            }
            catch (const std::exception&)
            {
                std::exchange(call->Answer, {})(ErrorAnswer(AsRefusal(std::current_exception())));
                return;
            }
            if (route->Before == Accounts::CheckPasswordOf)
                _guard->SignedIn(place);
            Submit(call, *route, token);
        };
        if (!(place.empty() ? _pictures : _passwords)->Start(call->Client, work))
            std::exchange(call->Answer, {})(ErrorAnswer(Refusal(Codes::RateLimited)));
    };
    auto answering = Await(std::move(begin));
    co_return co_await std::move(answering);
}

std::optional<WebChannelUser> Service::Accept(const std::string& path, std::shared_ptr<WebChannel> channel)
{
    if (path != "/v1/realtime")
        return std::nullopt;
    const int socket = ++_lastSocket;
    const auto nothing = [](std::exception_ptr) {};
    _core.Submit({[this, socket, channel] { _core.AddSocket(socket, channel); }, nothing, channel->Client});
    return WebChannelUser{[this, socket, channel](std::string text) { return ReceiveFrame(socket, channel, std::move(text)); },
                          [this, socket, nothing, client = channel->Client] {
                              _core.Submit({[this, socket] { _core.RemoveSocket(socket); }, nothing, client});
                          }};
}

/// One at a time for each channel, and at a steady pace for anyone who sends more than people write: the rest waits at the sender's end.
Task<> Service::ReceiveFrame(int socket, std::shared_ptr<WebChannel> channel, std::string text)
{
    constexpr double Forever = 1e9;
    constexpr size_t LongestFrameId = 64;
    const double wait = std::max(*_frames->Wait(std::to_string(socket), Forever), *_crowds->Wait(channel->Client, Forever));
    co_await Pause(wait);

    Json frame;
    try
    {
        frame = ParseJson(text);
    }
    catch (const JsonError&)
    {
        co_return;    // Nothing that could be answered.
    }
    const JsonView view(frame);
    const std::string id = view["id"].Text(), type = view["type"].Text();
    if (id.size() > LongestFrameId)
        co_return;    // It would come back with the answer.
    const auto call = std::make_shared<Call>(Call{_core, _core.Db});
    call->Client = channel->Client;
    call->Body = view["data"].Object() ? view["data"].Copy() : Json(JsonObject());
    auto begin = [this, socket, channel, id, type, call](Answerer answer)
    {
        const auto result = std::make_shared<std::string>();
        _core.Submit({[this, socket, type, call, result] { *result = DoFrame(socket, type, *call); },
                      [channel, id, result, answer](std::exception_ptr failure)
        {
            const std::string told = failure ? R"("error":)" + WriteJson(AsRefusal(failure).Error()) : R"("data":)" + *result;
            channel->Send(fmt::format(R"({{"type":"ack","re":{},"ok":{},{}}})", ToJson(id), !failure, told));
            answer({});
        },
                      call->Client});
    };
    auto answering = Await(std::move(begin));
    co_await std::move(answering);
}

std::string Service::DoFrame(int socket, std::string_view type, Call& call)
{
    const auto sender = _core.Sockets().find(socket);
    Require(sender != _core.Sockets().end(), Codes::Unauthorized);
    call.User = sender->second.User;
    if (type == "auth")
    {
        std::string user;
        const std::string token = call.Text("token", 300);
        const auto state = AccessToken::Check(_core.Keys.SigningKey, token, Seconds(), user);
        Require(state != AccessToken::State::Expired, Codes::TokenExpired);
        Require(state == AccessToken::State::Good && Accounts::IsWelcome(_core.Db, user, token), Codes::Unauthorized);
        _core.SignSocket(socket, user, token);
        return "{}";
    }
    Require(!call.User.empty(), Codes::Unauthorized);
    if (type == "chat.send")
        return ToJson(Chat::Send(call));
    Require(type == "chat.ack", Codes::BadRequest);
    return ToJson(Chat::Acknowledge(call));
}

}
