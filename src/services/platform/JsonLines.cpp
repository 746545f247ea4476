#include "services/platform/JsonLines.h"

#include "engine/base/Descriptor.h"
#include "engine/base/Log.h"
#include "engine/time/Time.h"

#include <fcntl.h>
#include <sys/stat.h>

JsonLines::~JsonLines() {
    Flush();
}

void JsonLines::Add(const std::string& name, const Json& line) {
    if (folder.empty())
        return;
    Json dated = Json::Object({{"time", Time::UtcNow().Iso()}});
    for (const auto& [key, value] : line.Members())
        dated.Set(key, value);
    const std::string text = dated.Text() + "\n";

    const std::lock_guard lock(mutex);
    // A disk that has stopped must not fill the memory.
    if (std::string& texts = waiting[name]; texts.size() + text.size() <= mostBytes)
        texts += text;
    if (!writer.joinable())
        writer = std::jthread([this](const std::stop_token& stop) { Run(stop); });
    changed.notify_all();
}

void JsonLines::Flush() {
    std::unique_lock lock(mutex);
    changed.wait(lock, [this] { return waiting.empty() && !isWriting; });
}

void JsonLines::Run(const std::stop_token& stop) {
    std::unique_lock lock(mutex);
    while (changed.wait(lock, stop, [this] { return !waiting.empty(); })) {
        const Texts texts = std::exchange(waiting, {});
        isWriting = true;
        lock.unlock();
        for (const auto& [name, text] : texts)
            Write(name, text);
        lock.lock();
        isWriting = false;
        changed.notify_all();
    }
}

void JsonLines::Write(const std::string& name, std::string_view text) const {
    const std::filesystem::path path = folder / (name + ".jsonl");
    std::error_code ignored;
    std::filesystem::create_directories(folder, ignored);
    if (const auto size = std::filesystem::file_size(path, ignored); !ignored && size + text.size() > mostBytes)
        std::filesystem::rename(path, folder / (name + ".old.jsonl"), ignored);

    const Descriptor file(open(path.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, S_IRUSR | S_IWUSR));
    while (file && !text.empty()) {
        const ssize_t count = write(file.Number(), text.data(), text.size());
        if (count < 0 && errno != EINTR)
            break;
        text.remove_prefix(count > 0 ? std::size_t(count) : 0);
    }
    if (!text.empty())
        Log::Warning(fmt::format("{}: {}", path.string(), std::system_category().message(errno)));
}
