#pragma once

#include <string>
#include <string_view>

#include "platform/logic/BackendWords.h"

namespace Zuvo::Platform::Logic
{

namespace AppUpdate
{

/// A minimum of 0 means that none is known.
constexpr bool Required(int myVersionCode, int minVersionCode) { return minVersionCode > 0 && myVersionCode < minVersionCode; }
/// The minimum that a refusal of the backend carries, 0 when it demands no update.
constexpr int MinimumIn(std::string_view code, int detailsMinVersionCode)
{
    return code == Codes::VersionMismatch && detailsMinVersionCode > 0 ? detailsMinVersionCode : 0;
}

}

/// Where to update: a store app, when both its fields are set, and a web page.
struct StoreTarget
{
    std::string AppUri;
    std::string AppPackage;
    std::string WebUrl;
};

namespace StoreLinks
{

/// Without a web page of the store, the backend's own download.
StoreTarget UpdatePage(std::string_view storeUri, std::string_view storePackage, std::string_view storeWeb, std::string_view backendUrl);

}

}
