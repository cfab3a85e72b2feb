#pragma once

namespace Zuvo::Platform
{

struct AppConfig;

namespace StoreOpener
{

/// Where the player gets a newer version: the store's app when there is one, else a web page.
void OpenUpdatePage(const AppConfig& config);

}

}
