#include "platform/core/ApiException.h"

#include "base/Text.h"
#include "platform/core/Loc.h"
#include "platform/logic/AppUpdate.h"
#include "platform/logic/BackendWords.h"

namespace Zuvo::Platform
{

ApiException ApiException::FromRefusal(int status, const std::string& body)
{
    Json answer;
    try
    {
        answer = ParseJson(body);
    }
    catch (const JsonError&)
    {
    }
    const JsonView error = JsonView(answer)["error"];
    if (!error.Object())
    {
        ApiException foreign(status >= 500 ? Logic::Codes::Internal : Logic::Codes::BadRequest, "HTTP " + std::to_string(status), status);
        foreign.IsForeign = true;
        return foreign;
    }
    const JsonObject* details = error["details"].Object();
    return {error["code"].Text(Logic::Codes::Internal), error["message"].Text("Error"), status, details ? *details : JsonObject()};
}

int ApiException::MinAppVersionCode() const
{
    const Json* minimum = Details.if_contains("minVersionCode");
    return Logic::AppUpdate::MinimumIn(Code, minimum ? JsonView(*minimum).Int() : 0);
}

std::string ErrorText::For(const Loc& loc, const ApiException* failure)
{
    if (failure && failure->IsUntrusted)
        return loc.T("error.untrusted");
    const std::string key = "error." + ToLowerAscii(failure && !failure->Code.empty() ? failure->Code : Logic::Codes::Internal);
    if (failure)
        if (const Json* field = failure->Details.if_contains("field"))
            if (const std::string refined = key + "." + ToLowerAscii(JsonView(*field).Text()); refined.size() > key.size() + 1 && loc.Has(refined))
                return loc.T(refined);
    return loc.TOr(key, "error.generic");
}

}
