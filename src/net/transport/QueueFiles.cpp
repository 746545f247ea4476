#include "net/transport/QueueFiles.h"

#include "engine/base/PrivateFile.h"
#include "engine/documents/Codes.h"
#include "net/transport/MainThreadDispatcher.h"

QueueFiles::QueueFiles(std::filesystem::path folder) : folder(std::move(folder)) {
    std::filesystem::create_directories(this->folder);
}

std::string QueueFiles::Save(std::string text) {
    const std::string path = folder / Codes::NewUuid();
    InBackground([path, text = std::move(text)] {
        if (const auto written = WritePrivateFile(path, text); !written)
            MainThreadDispatcher::LogError(written.error());
    });
    return path;
}

void QueueFiles::Delete(std::string path) {
    InBackground([path = std::move(path)] {
        std::error_code error;
        std::filesystem::remove(path, error);
        if (error)
            MainThreadDispatcher::LogError("could not delete file " + path + ": " + error.message());
    });
}

std::vector<std::string> QueueFiles::List() {
    if (lastWork.valid())
        lastWork.wait();
    std::vector<std::string> paths;
    // A name with an extension is the draft of a write that was cut short.
    for (const std::filesystem::directory_entry& entry : std::filesystem::directory_iterator(folder))
        if (entry.is_regular_file() && !entry.path().has_extension())
            paths.push_back(entry.path());
    return paths;
}

void QueueFiles::InBackground(std::function<void()> work) {
    lastWork = std::async(std::launch::async, [earlier = std::move(lastWork), work = std::move(work)]() mutable {
        if (earlier.valid())
            earlier.get();
        work();
    });
}
