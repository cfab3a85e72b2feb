/*
 * Writes the payload as JSON and reads it back, forgiving the case of member names but not a wrong
 * size or shape.
 */
#include "platform/net/ConnectionPayload.h"

#include "base/Text.h"
#include "engine/web/Json.h"

namespace Zuvo::Platform
{

namespace
{

/// Members under their own names, however the sender writes them.
JsonObject WithExactNames(const JsonObject& payload)
{
    JsonObject exact;
    for (const auto& member : payload)
        boost::mp11::mp_for_each<JsonDetail::Members<ConnectionPayload>>([&](auto known)
        {
            // Unknown members are dropped. If "ticket" and "Ticket" both occur, the later one
            // wins.
            if (EqualsIgnoreCase(member.key(), known.name))
                exact[known.name] = member.value();
        });
    return exact;
}

}

std::string ConnectionPayload::ToBytes() const
{
    return ToJson(*this, JsonNames::Exact);
}

std::optional<ConnectionPayload> ConnectionPayload::Parse(std::string_view bytes)
{
    // Checked before parsing, so an oversized message costs no parsing work.
    if (bytes.empty() || bytes.size() > MaxBytes)
        return std::nullopt;
    // Malformed JSON gives none instead of an exception, and so does a document that is no object,
    // such as [1].
    try
    {
        const Json document = ParseJson(bytes);
        if (const JsonObject* payload = document.if_object())
            return FromJson<ConnectionPayload>(Json(WithExactNames(*payload)), JsonNames::Exact);
    }
    catch (const JsonError&)
    {
    }
    return std::nullopt;
}

}
