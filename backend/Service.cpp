#include "backend/Service.h"

#include <chrono>
#include <unordered_map>

#include <boost/asio/associated_executor.hpp>
#include <boost/asio/async_result.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/thread_pool.hpp>
#include <boost/asio/use_awaitable.hpp>

#include "backend/Chat.h"
#include "backend/People.h"
#include "backend/Routes.h"
#include "backend/Workers.h"
#include "base/Text.h"

namespace Zuvo::Backend
{

namespace asio = boost::asio;

/// So many at once, then so many a second, for each sender.
class Service::RateLimit
{
public:
    RateLimit(double burst, double perSecond) : _burst(burst), _perSecond(perSecond) {}

    bool Allows(const std::string& sender)
    {
        const auto now = std::chrono::steady_clock::now();
        const std::lock_guard lock(_guard);
        if (_senders.size() > 20000)
            std::erase_if(_senders, [&](const auto& one)
                          { return std::chrono::duration<double>(now - one.second.At).count() * _perSecond > _burst; });
        Bucket& bucket = _senders.try_emplace(sender, Bucket{_burst, now}).first->second;
        bucket.Left = std::min(_burst, bucket.Left + std::chrono::duration<double>(now - bucket.At).count() * _perSecond);
        bucket.At = now;
        if (bucket.Left < 1.0)
            return false;
        bucket.Left -= 1.0;
        return true;
    }

private:
    struct Bucket
    {
        double Left;
        std::chrono::steady_clock::time_point At;
    };

    double _burst, _perSecond;
    std::mutex _guard;
    std::unordered_map<std::string, Bucket> _senders;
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
        return Refusal("BAD_REQUEST");
    }
    catch (...)
    {
        return Refusal("INTERNAL");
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

/// For passwords and pictures.
asio::thread_pool& SlowThreads()
{
    static auto* const threads = std::make_unique<asio::thread_pool>(2).release();
    return *threads;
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

/// Runs the route's handler as a unit and answers when it is on disk.
void Submit(const std::shared_ptr<Call>& call, const Route& route, const std::string& token)
{
    const auto text = std::make_shared<std::string>();
    call->Backend.Submit({[call, &route, text, token]
                          {
                              if (route.Who == Access::Worker)
                                  call->User = Workers::Identify(call->Db, token);
                              // A good token of somebody who is gone: the data folder was emptied.
                              if (route.Who == Access::User)
                                  Require(People::Exists(call->Db, call->User), "UNAUTHORIZED");
                              const JsonObject answer = route.Do(*call);
                              *text = WriteJson(answer);
                          },
                          [call, text](std::exception_ptr failure)
                          {
                              if (!call->Answer)
                                  return;
                              const WebAnswer answer = failure       ? ErrorAnswer(AsRefusal(failure))
                                                       : call->Whole ? *call->Whole
                                                                     : WebAnswer{200, *text};
                              std::exchange(call->Answer, {})(answer);
                          }});
}

}

Service::Service(Core& core, const std::string& address, int port)
    : _core(core), _users(std::make_unique<RateLimit>(600, 100)), _strangers(std::make_unique<RateLimit>(600, 50)),
      _passwords(std::make_unique<RateLimit>(10, 0.1)), _frames(std::make_unique<RateLimit>(60, 20))
{
    WebServer::Options options;
    options.Address = address;
    options.Port = port;
    options.Threads = 3;
    options.TooLarge = ErrorAnswer(Refusal("BAD_REQUEST"), 413);
    _server = std::make_unique<WebServer>(
        std::move(options), [this](WebRequest request) { return Answer(std::move(request)); },
        [this](const std::string& path, std::shared_ptr<WebChannel> channel) { return Accept(path, std::move(channel)); });
}

Service::~Service() = default;

Task<WebAnswer> Service::Answer(WebRequest request)
{
    const auto call = std::make_shared<Call>(Call{_core, _core.Db});
    const std::string token(BearerOf(request));
    const Route* route = FindRoute(request.Method, request.Path, call->Ids);
    std::exception_ptr refused;
    try
    {
        Require(route, "NOT_FOUND");
        if (const auto version = request.Headers.find("x-zuvo-version-code");
            version != request.Headers.end() && request.Path != "/v1/app/version")
            if (ParseNumber<int>(version->second).value_or(INT32_MAX) < _core.MinVersionCode)
                co_return ErrorAnswer(Refusal("VERSION_MISMATCH", {{"minVersionCode", _core.MinVersionCode}}), 426);

        const auto state = AccessToken::Check(_core.Keys.SigningKey, token, Seconds(), call->User);
        if (state != AccessToken::State::Good)
            call->User.clear();
        if (route->Who == Access::User)
        {
            Require(state != AccessToken::State::Expired, "TOKEN_EXPIRED");
            Require(state == AccessToken::State::Good, "UNAUTHORIZED");
        }
        Require(route->Who != Access::Registrar || SameSecret(token, _core.Keys.WorkerSecret), "UNAUTHORIZED");
        Require(route->Who != Access::Operator || SameSecret(token, _core.Keys.OperatorKey), "UNAUTHORIZED");
        if (route->Who == Access::User || route->Who == Access::Open)
            Require(call->User.empty() ? _strangers->Allows(request.Client) : _users->Allows(call->User), "RATE_LIMITED");

        call->Query = std::move(request.Query);
        call->Body = request.Body.empty() ? Json(JsonObject()) : ParseJson(request.Body);
        Require(call->Body.is_object(), "BAD_REQUEST");
        if (route->Before && call->HasMember("password"))
            Require(_passwords->Allows(ToLowerAscii(call->Text("email", 300))), "RATE_LIMITED");
    }
    catch (const std::exception&)
    {
        refused = std::current_exception();
    }
    if (refused)
        co_return ErrorAnswer(AsRefusal(refused));

    auto begin = [call, route, token](Answerer answer)
    {
        call->Answer = std::move(answer);
        if (!route->Before)
            return Submit(call, *route, token);
        asio::post(SlowThreads(),
                   [call, route, token]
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
                       Submit(call, *route, token);
                   });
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
    _core.Submit({[this, socket, channel] { _core.AddSocket(socket, channel); }, nothing});
    return WebChannelUser{[this, socket, channel](const std::string& text) { ReceiveFrame(socket, channel, text); },
                          [this, socket, nothing] {
                              _core.Submit({[this, socket] { _core.RemoveSocket(socket); }, nothing});
                          }};
}

void Service::ReceiveFrame(int socket, const std::shared_ptr<WebChannel>& channel, const std::string& text)
{
    Json frame;
    try
    {
        frame = ParseJson(text);
    }
    catch (const JsonError&)
    {
        return;    // Nothing that could be answered.
    }
    const JsonView view(frame);
    const std::string id = view["id"].Text(), type = view["type"].Text();
    const bool tooMany = !_frames->Allows(std::to_string(socket));
    const auto call = std::make_shared<Call>(Call{_core, _core.Db});
    call->Body = view["data"].Object() ? view["data"].Copy() : Json(JsonObject());
    const auto answer = std::make_shared<JsonObject>();
    _core.Submit({[this, socket, type, tooMany, call, answer]
                  {
                      Require(!tooMany, "RATE_LIMITED");
                      const auto sender = _core.Sockets().find(socket);
                      Require(sender != _core.Sockets().end(), "UNAUTHORIZED");
                      call->User = sender->second.User;
                      if (type == "auth")
                      {
                          std::string user;
                          const auto state = AccessToken::Check(_core.Keys.SigningKey, call->Text("token", 300), Seconds(),
                                                                user);
                          Require(state != AccessToken::State::Expired, "TOKEN_EXPIRED");
                          Require(state == AccessToken::State::Good && People::Exists(_core.Db, user), "UNAUTHORIZED");
                          _core.SignSocket(socket, user);
                          return;
                      }
                      Require(!call->User.empty(), "UNAUTHORIZED");
                      if (type == "chat.send")
                          *answer = Chat::Send(*call);
                      else if (type == "chat.ack")
                          *answer = Chat::Acknowledge(*call);
                      else
                          Refuse("BAD_REQUEST");
                  },
                  [channel, id, answer](std::exception_ptr failure)
                  {
                      JsonObject ack{{"type", "ack"}, {"re", id}, {"ok", !failure}};
                      if (failure)
                          ack["error"] = AsRefusal(failure).Error();
                      else
                          ack["data"] = *answer;
                      channel->Send(WriteJson(ack));
                  }});
}

}
