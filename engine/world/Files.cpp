#include "engine/world/Files.h"

#include <cstdlib>
#include <fstream>
#include <map>
#include <sstream>

#include <fcntl.h>
#include <unistd.h>

#include "base/LogOutput.h"
#include "base/Text.h"

namespace Zuvo
{

namespace fs = std::filesystem;

namespace
{

constexpr const char* Endings[] = {"", ".json", ".css", ".txt", ".ttf", ".png", ".jpg"};

/// Key and value on a line, tab between; line breaks, tabs and backslashes of values are escaped.
class PreferenceFile
{
public:
    std::map<std::string, std::string, std::less<>> Values;

    PreferenceFile()
    {
        std::istringstream lines(ReadFile(Path()).value_or(""));
        for (std::string line; std::getline(lines, line);)
            if (const size_t tab = line.find('\t'); tab != std::string::npos)
                Values[line.substr(0, tab)] = Unescape(std::string_view(line).substr(tab + 1));
    }

    void Save() const
    {
        std::string text;
        for (const auto& [key, value] : Values)
            text.append(key).append("\t").append(Replace(Replace(Replace(value, "\\", "\\\\"), "\n", "\\n"), "\t", "\\t")).append("\n");
        WriteFile(Path(), text);
    }

private:
    static fs::path Path() { return DataFolder() / "preferences.txt"; }

    static std::string Unescape(std::string_view text)
    {
        std::string out;
        for (size_t i = 0; i < text.size(); ++i)
        {
            const bool escaped = text[i] == '\\' && i + 1 < text.size();
            const char c = escaped ? text[++i] : text[i];
            out.push_back(!escaped ? c : c == 'n' ? '\n' : c == 't' ? '\t' : c);
        }
        return out;
    }
};

PreferenceFile& Stored()
{
    static PreferenceFile file;
    return file;
}

}

fs::path DataFolder()
{
    if (const char* chosen = std::getenv("ZUVO_DATA"); chosen && *chosen)
        return fs::absolute(chosen);
    if (const char* home = std::getenv("XDG_DATA_HOME"); home && *home)
        return fs::path(home) / "zuvo";
    const char* home = std::getenv("HOME");
    return (home && *home ? fs::path(home) / ".local/share" : fs::temp_directory_path()) / "zuvo";
}

std::optional<std::string> ReadFile(const fs::path& path)
{
    std::ifstream file(path, std::ios::binary);
    if (!file || fs::is_directory(path))
        return std::nullopt;
    return std::string(std::istreambuf_iterator<char>(file), {});
}

void WriteFile(const fs::path& path, std::string_view bytes, bool ownerOnly)
{
    if (path.has_parent_path())
        fs::create_directories(path.parent_path());
    const fs::path draft = path.string() + "." + std::to_string(::getpid()) + ".new";
    const auto fail = [&]
    {
        const std::error_code error(errno, std::system_category());
        ::unlink(draft.c_str());
        throw fs::filesystem_error("Cannot write", path, error);
    };

    const int file = ::open(draft.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, ownerOnly ? 0600 : 0644);
    if (file < 0)
        fail();
    bool written = true;
    for (size_t at = 0; at < bytes.size() && written;)
    {
        const ssize_t count = ::write(file, bytes.data() + at, bytes.size() - at);
        written = count > 0;
        at += written ? static_cast<size_t>(count) : 0;
    }
    written = written && ::fsync(file) == 0;
    ::close(file);
    if (!written || ::rename(draft.c_str(), path.c_str()) != 0)
        fail();
}

fs::path Resources::Folder()
{
    static const fs::path folder = []
    {
        if (const char* chosen = std::getenv("ZUVO_RESOURCES"); chosen && *chosen)
            return fs::path(chosen);
        // Beside the program when installed, some folders above it in a build.
        std::error_code none;
        const fs::path program = fs::read_symlink("/proc/self/exe", none);
        for (fs::path at = program.parent_path(); at.has_relative_path(); at = at.parent_path())
            if (fs::is_directory(at / "resources", none))
                return at / "resources";
        return fs::path("resources");
    }();
    return folder;
}

std::optional<fs::path> Resources::Find(std::string_view name)
{
    for (const char* ending : Endings)
    {
        const fs::path path = Folder() / (std::string(name) + ending);
        std::error_code none;
        if (fs::is_regular_file(path, none))
            return path;
    }
    return std::nullopt;
}

std::optional<std::string> Resources::Text(std::string_view name)
{
    const auto path = Find(name);
    return path ? ReadFile(*path) : std::nullopt;
}

std::string Preferences::Get(std::string_view key, std::string_view fallback)
{
    const auto found = Stored().Values.find(key);
    return found == Stored().Values.end() ? std::string(fallback) : found->second;
}

void Preferences::Set(std::string_view key, std::string_view value)
{
    Stored().Values.insert_or_assign(std::string(key), std::string(value));
}

void Preferences::Delete(std::string_view key)
{
    if (const auto found = Stored().Values.find(key); found != Stored().Values.end())
        Stored().Values.erase(found);
}

bool Preferences::Save()
{
    try
    {
        Stored().Save();
        return true;
    }
    catch (const std::exception& failure)
    {
        LogLine(LogLevel::Error, failure.what());
        return false;
    }
}

}
