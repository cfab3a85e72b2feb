#pragma once

#include <map>
#include <mutex>

#include "engine/web/Server.h"
#include "games/quillnap/logic/farm/FarmJson.h"
#include "platform/net/server/BackendWorkerClient.h"

namespace Zuvo::Games::Quillnap::Testing
{

/// As much of the backend as a room that keeps farms needs: it hands them out and takes them back. Only saved farms can be robbed.
class FarmShelf
{
public:
    void Put(const std::string& userId, const Logic::FarmState& farm) { _farms[userId] = ToJson(Logic::FarmJson::Write(farm)); }

    Platform::BackendWorkerClient& Client() { return _client; }

private:
    Task<WebAnswer> Answer(WebRequest request)
    {
        // .../players/<user>/farm
        const std::string path = request.Path.substr(0, request.Path.rfind('/'));
        const std::string user = path.substr(path.rfind('/') + 1);
        const std::scoped_lock lock(_mutex);
        std::string& farm = _farms[user];
        if (request.Method == "PUT")
            farm = request.Body;
        if (farm.empty())
            farm = ToJson(Logic::FarmJson::Write(Logic::FarmState::Fresh()));
        co_return WebAnswer{.Body = request.Method == "GET" ? R"({"state":)" + farm + "}" : "{}"};
    }

    std::mutex _mutex;
    std::map<std::string, std::string> _farms;    ///< As JSON, by user id.
    WebServer _server{{}, [this](WebRequest request) { return Answer(std::move(request)); }};
    Platform::BackendWorkerClient _client{"http://127.0.0.1:" + std::to_string(_server.Port())};
};

}
