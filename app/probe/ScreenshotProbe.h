#pragma once

#include <filesystem>
#include <string>

#include "app/Names.h"
#include "base/Task.h"
#include "engine/world/Component.h"
#include "platform/records/LevelRecords.h"

namespace Zuvo::Shell
{

class HomeFlow;

/// Takes a client through its screens in Persian, writes a picture of each and quits. It signs in as a guest and posts, builds and
/// invites a little, so that no screen is empty.
class ScreenshotProbe final : public Component
{
public:
    ScreenshotProbe(App& app, HomeFlow& flow, std::filesystem::path folder);

    void Started() override;

private:
    Task<> Capture();
    // Its stops
    Task<> SignInScreens();
    /// False when the backend refuses.
    Task<bool> SignIn();
    Task<> Home();
    Task<> Feed();
    Task<> Levels();
    Task<> GameDialog();

    // What the screens show
    Task<> FeedSamples();
    Task<LevelDto> LevelSample();

    /// The interface alone.
    Task<> Ui(std::string name);
    /// The world behind it.
    void Scene(const std::string& name);

    App& _app;
    HomeFlow& _flow;
    const std::filesystem::path _folder;
};

}
