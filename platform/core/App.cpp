#include "platform/core/App.h"

#include <algorithm>

#include "base/Text.h"
#include "engine/device/Device.h"
#include "engine/world/Object.h"
#include "platform/core/AppConfig.h"
#include "platform/core/DeviceSettings.h"
#include "platform/core/LaunchArgs.h"
#include "platform/core/Loc.h"
#include "platform/core/ThirdPersonCamera.h"
#include "platform/core/ZuvoInput.h"
#include "platform/core/ZuvoLayers.h"
#include "platform/core/account/AccountService.h"
#include "platform/core/social/CatalogClient.h"
#include "platform/core/social/ChatClient.h"
#include "platform/core/social/ClanClient.h"
#include "platform/core/social/FeedClient.h"
#include "platform/core/social/FriendsClient.h"
#include "platform/core/social/HouseClient.h"
#include "platform/core/social/InboxClient.h"
#include "platform/core/social/PartyClient.h"
#include "platform/core/social/ProgressClient.h"
#include "platform/core/social/StoreClient.h"

namespace Zuvo::Platform
{

/// Built from top to bottom, each from those above it.
struct App::Services
{
    AppConfig Config = AppConfig::Load();
    DeviceSettings Settings = LoadSettings();
    Platform::Loc Loc{Settings.Language};
    ApiClient Api{Config.BackendUrl};
    AccountService Account{Api, SecureStore::Create(Config)};
    RealtimeClient Realtime{Config.RealtimeUrl(), [this] { return Account.AccessToken(); }, [this] { return Account.RefreshAsync(); }};
    PartyClient Party{Api, Realtime};
    FriendsClient Friends{Api, Realtime};
    CatalogClient Catalog{Api};
    ChatClient Chat{Api, Realtime, [this] { return Account.UserId(); }};
    InboxClient Inbox{Api, Realtime};
    ClanClient Clans{Api, Realtime};
    HouseClient Houses{Api};
    StoreClient Store{Api};
    FeedClient Feed{Api};
    ProgressClient Progress{Api, Realtime};
    std::shared_ptr<VoiceService> Voice;
    ZuvoInput Input;

    explicit Services(const VoiceMaker& makeVoice) : Voice(makeVoice ? makeVoice(Settings) : nullptr) {}
    static DeviceSettings LoadSettings();
};

DeviceSettings App::Services::LoadSettings()
{
    DeviceSettings settings = DeviceSettings::Load();
    const std::string given = LaunchArgs::Get("-zuvo-touch-scale");
    std::string_view number = Trim(given);
    if (number.starts_with('+'))    // ParseNumber knows only the minus sign.
        number.remove_prefix(1);
    if (const auto scale = ParseNumber<float>(number))
        settings.TouchControlScale = std::clamp(*scale, 0.7f, 1.5f);
    return settings;
}

App::App(Object& root, const VoiceMaker& makeVoice)
    : _services(std::make_unique<Services>(makeVoice)), Root(root), Config(_services->Config), Settings(_services->Settings),
      Loc(_services->Loc), Api(_services->Api), Account(_services->Account), Realtime(_services->Realtime), Party(_services->Party),
      Friends(_services->Friends), Catalog(_services->Catalog), Chat(_services->Chat), Inbox(_services->Inbox), Clans(_services->Clans),
      Houses(_services->Houses), Store(_services->Store), Feed(_services->Feed), Progress(_services->Progress), Voice(_services->Voice),
      Input(_services->Input)
{
    Api.VersionCode = Config.VersionCode;
    Account.TokenChanged.Always([&realtime = Realtime] { Start(realtime.ReauthAsync()); });
    Account.SignedOut.Always([this]
    {
        for (BackendCopy* copy : std::initializer_list<BackendCopy*>{&Catalog, &Party, &Friends, &Inbox, &Clans, &Store, &Progress})
            copy->Empty();
    });
    Settings.Apply();
    _instance = this;
}

App::~App()
{
    Shutdown();
}

void App::Shutdown()
{
    Realtime.Stop();
    Input.Dispose();
    if (_instance == this)
        _instance = nullptr;
}

void App::Buzz() const
{
    if (Settings.Vibration)
        Device::Vibrate();
}

ThirdPersonCamera& App::GameplayCamera(Object* target, bool followHeading)
{
    if (!_camera)
        _camera = ThirdPersonCamera::Create(Root.InWorld(), Input);
    _camera->Target = target;
    _camera->AutoFollow = followHeading && Settings.AutoCamera;
    _camera->MouseSensitivity = Settings.MouseSensitivity;
    _camera->TouchSensitivity = Settings.TouchSensitivity;
    _camera->InvertY = Settings.InvertY;
    _camera->CollisionMask = ZuvoLayers::SolidMask() | Layers::Only(ZuvoLayers::Overhead());
    return *_camera;
}

void App::ReleaseGameplayCamera()
{
    if (!_camera)
        return;
    _camera->SetCursorLocked(false);
    _camera->Owner().Destroy();
    _camera = nullptr;
}

}
