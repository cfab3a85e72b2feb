#pragma once

#include <functional>
#include <memory>
#include <string>

#include "base/Event.h"
#include "engine/world/Ref.h"

namespace Zuvo
{
class Object;
}

namespace Zuvo::Platform
{

class AccountService;
class ApiClient;
class CatalogClient;
class ChatClient;
class ClanClient;
class FeedClient;
class FriendsClient;
class HouseClient;
class InboxClient;
class Loc;
class PartyClient;
class ProgressClient;
class RealtimeClient;
class StoreClient;
class ThirdPersonCamera;
class VoiceService;
class ZuvoInput;
struct AppConfig;
struct DeviceSettings;

/// All services of the client, built in one order at start-up: `App::Instance()->Party.CreateAsync()`. Include the header of the
/// service you call. Building it sends nothing. Workers have none.
///
/// It outlives the tasks that its services start: let it go only together with the world, or after it.
class App
{
public:
    /// The voice service belongs to a layer above, so whoever builds the app says how it is made. None: no voice.
    using VoiceMaker = std::function<std::shared_ptr<VoiceService>(DeviceSettings&)>;

    explicit App(Object& root, const VoiceMaker& makeVoice = {});
    ~App();
    App(const App&) = delete;
    App& operator=(const App&) = delete;

    /// None before the constructor is through and after Shutdown.
    static App* Instance() { return _instance; }

private:
    struct Services;
    std::unique_ptr<Services> _services;

public:
    Object& Root;
    const AppConfig& Config;
    DeviceSettings& Settings;
    Platform::Loc& Loc;
    ApiClient& Api;
    AccountService& Account;
    RealtimeClient& Realtime;
    PartyClient& Party;
    FriendsClient& Friends;
    CatalogClient& Catalog;
    ChatClient& Chat;
    InboxClient& Inbox;
    ClanClient& Clans;
    HouseClient& Houses;
    StoreClient& Store;
    FeedClient& Feed;
    ProgressClient& Progress;
    const std::shared_ptr<VoiceService> Voice;
    ZuvoInput& Input;

    /// A short note for the player, from services that have no screen of their own. The UI shows it for that many seconds.
    Event<const std::string&, float> Notice;

    /// One short buzz, on phones whose player wants that.
    void Buzz() const;

    /// Lends the game its camera, set up the way the player likes it. What the game sets afterwards stays until it is released.
    ThirdPersonCamera& GameplayCamera(Object* target, bool followHeading);
    ThirdPersonCamera* CurrentCamera() const { return _camera.Get(); }
    void ReleaseGameplayCamera();

    /// Goes offline and lets go of the devices.
    void Shutdown();

private:
    static inline App* _instance = nullptr;
    Ref<ThirdPersonCamera> _camera;
};

}
