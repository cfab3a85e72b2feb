/*
 * Picks the places to update the app from, trimming each setting before it is judged, so one of
 * mere blanks counts as not set.
 */
#include "platform/logic/AppUpdate.h"

#include "base/Text.h"

namespace Zuvo::Platform::Logic
{

StoreTarget StoreLinks::UpdatePage(std::string_view storeUri, std::string_view storePackage, std::string_view storeWeb,
                                   std::string_view backendUrl)
{
    StoreTarget target;
    storeUri = Trim(storeUri);
    storePackage = Trim(storePackage);
    // One without the other leaves both fields empty.
    if (!storeUri.empty() && !storePackage.empty())
    {
        target.AppUri = storeUri;
        target.AppPackage = storePackage;
    }

    target.WebUrl = Trim(storeWeb);
    if (target.WebUrl.empty())
    {
        backendUrl = Trim(backendUrl);
        // Removes every slash at the end, as the path brings its own.
        while (backendUrl.ends_with('/'))
            backendUrl.remove_suffix(1);
        target.WebUrl = std::string(backendUrl) + "/download/zuvo.apk";
    }
    return target;
}

}
