#include "platform/core/StoreOpener.h"

#include "engine/device/Device.h"
#include "platform/core/AppConfig.h"
#include "platform/core/Log.h"
#include "platform/logic/AppUpdate.h"

namespace Zuvo::Platform
{

void StoreOpener::OpenUpdatePage(const AppConfig& config)
{
    const Logic::StoreTarget page = Logic::StoreLinks::UpdatePage(config.StoreUri, config.StorePackage, config.StoreWeb, config.BackendUrl);
    if (!page.AppUri.empty())
        Log::Info(page.AppPackage + " did not open (not available on this device): opening " + page.WebUrl);
    if (!Device::OpenAddress(page.WebUrl))
        Log::Warn("Could not show " + page.WebUrl);
}

}
