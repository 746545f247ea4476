#include "engine/transport/Http.h"

#include "engine/program/Program.h"
#include "engine/transport/Net.h"

#include <atomic>
#include <curl/curl.h>
#include <future>
#include <map>
#include <memory>
#include <mutex>
#include <thread>
#include <utility>

namespace {

constexpr size_t largestBody = size_t(32) << 20;

/// One call, from its sending to its answer.
class Transfer {
public:
    Transfer(HttpCall sent, std::function<void(HttpAnswer)> done) : call(std::move(sent)), done(std::move(done)) {
        Set(CURLOPT_URL, call.url.c_str());
        Set(CURLOPT_PROTOCOLS_STR, "http,https");
        // Signatures cover the path, so "/a/../b" must not become "/b".
        Set(CURLOPT_PATH_AS_IS, 1L);
        // The library keeps the authorization header from any other host that a redirect names.
        Set(CURLOPT_FOLLOWLOCATION, long(call.redirects > 0));
        Set(CURLOPT_MAXREDIRS, long(call.redirects));
        Set(CURLOPT_TIMEOUT_MS, long(call.seconds * 1000));
        Set(CURLOPT_NOPROXY, "localhost,127.0.0.1,::1");
        Set(CURLOPT_NOSIGNAL, 1L);
        Set(CURLOPT_ERRORBUFFER, error);
        Set(CURLOPT_HEADERFUNCTION, &Transfer::TakeHeader);
        Set(CURLOPT_HEADERDATA, &answer);
        Set(CURLOPT_WRITEFUNCTION, &Transfer::TakeBody);
        Set(CURLOPT_WRITEDATA, &answer);
        SetMethodAndBody();
        SetHeaders();
    }

    ~Transfer() {
        curl_easy_cleanup(handle);
        curl_slist_free_all(headerLines);
    }

    Transfer(const Transfer&) = delete;
    Transfer& operator=(const Transfer&) = delete;

    CURL* Handle() const { return handle; }
    std::future<void> Ending() { return ended.get_future(); }

    void Finish(CURLcode result) {
        long status = 0;
        curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
        answer.status = int(status);
        answer.outcome = OutcomeOf(result);
        if (result != CURLE_OK)
            answer.error = error[0] ? error : curl_easy_strerror(result);
        Program::Post([done = std::move(done), answer = std::move(answer)]() mutable { done(std::move(answer)); });
        ended.set_value();
    }

private:
    template<class Value>
    void Set(CURLoption option, Value value) {
        curl_easy_setopt(handle, option, value);
    }

    void SetMethodAndBody() {
        if (call.body) {
            Set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(call.body->size()));
            // A null pointer would make the library read the standard input.
            Set(CURLOPT_POSTFIELDS, call.body->empty() ? "" : reinterpret_cast<const char*>(call.body->data()));
        }
        if (call.method != (call.body ? "POST" : "GET"))
            Set(CURLOPT_CUSTOMREQUEST, call.method.c_str());
    }

    // To the library "Name;" is a header without a value, and "Name:" holds back one that it would add by itself.
    void SetHeaders() {
        for (const auto& [name, value] : call.headers)
            AddHeaderLine(value.empty() ? name + ";" : name + ": " + value);
        for (const std::string name : {"Accept", "Content-Type", "Expect"})
            if (!call.headers.Find(name))
                AddHeaderLine(name + ":");
        Set(CURLOPT_HTTPHEADER, headerLines);
    }

    void AddHeaderLine(const std::string& line) { headerLines = curl_slist_append(headerLines, line.c_str()); }

    HttpAnswer::Outcome OutcomeOf(CURLcode result) const {
        if (result == CURLE_OK)
            return HttpAnswer::Outcome::Answered;
        if (result == CURLE_OPERATION_TIMEDOUT)
            return HttpAnswer::Outcome::TimedOut;
        return answer.status == 0 ? HttpAnswer::Outcome::NoAnswer : HttpAnswer::Outcome::Broken;
    }

    static size_t TakeHeader(char* data, size_t, size_t size, HttpAnswer* answer) {
        const std::string_view line(data, size);
        // After a redirect only the last answer counts.
        if (line.starts_with("HTTP/"))
            answer->headers = {};
        else
            answer->headers.AddLine(line);
        return size;
    }

    static size_t TakeBody(char* data, size_t, size_t size, HttpAnswer* answer) {
        if (answer->body.size() + size > largestBody)
            return 0;
        answer->body.insert(answer->body.end(), data, data + size);
        return size;
    }

    HttpCall call;
    std::function<void(HttpAnswer)> done;
    HttpAnswer answer;
    std::promise<void> ended;
    CURL* handle = curl_easy_init();
    curl_slist* headerLines = nullptr;
    char error[CURL_ERROR_SIZE] = "";
};

/// The thread that carries all transfers.
class Carrier {
public:
    Carrier() = default;

    ~Carrier() {
        isStopping = true;
        curl_multi_wakeup(multi);
        worker.join();
        for (const auto& [handle, transfer] : running)
            curl_multi_remove_handle(multi, handle);
        running.clear();
        curl_multi_cleanup(multi);
    }

    void Add(std::unique_ptr<Transfer> transfer) {
        const std::lock_guard lock(mutex);
        waiting.push_back(std::move(transfer));
        curl_multi_wakeup(multi);
    }

private:
    void Run() {
        while (!isStopping) {
            StartWaiting();
            int count = 0;
            curl_multi_perform(multi, &count);
            FinishDone();
            curl_multi_poll(multi, nullptr, 0, 1000, nullptr);
        }
    }

    void StartWaiting() {
        const std::lock_guard lock(mutex);
        for (std::unique_ptr<Transfer>& transfer : std::exchange(waiting, {})) {
            CURL* handle = transfer->Handle();
            curl_multi_add_handle(multi, handle);
            running[handle] = std::move(transfer);
        }
    }

    void FinishDone() {
        int left = 0;
        while (const CURLMsg* message = curl_multi_info_read(multi, &left)) {
            CURL* handle = message->easy_handle;
            const CURLcode result = message->data.result;
            curl_multi_remove_handle(multi, handle);
            running.extract(handle).mapped()->Finish(result);
        }
    }

    CURLM* multi = curl_multi_init();
    std::atomic<bool> isStopping = false;
    std::mutex mutex;
    std::vector<std::unique_ptr<Transfer>> waiting;
    std::map<CURL*, std::unique_ptr<Transfer>> running;
    std::thread worker{&Carrier::Run, this};
};

std::unique_ptr<Carrier> carrier;

} // namespace

void Http::Send(HttpCall call, std::function<void(HttpAnswer)> done) {
    [[maybe_unused]] static const CURLcode libraryReady = curl_global_init(CURL_GLOBAL_DEFAULT);
    if (!carrier)
        carrier = std::make_unique<Carrier>();
    auto transfer = std::make_unique<Transfer>(std::move(call), std::move(done));
    const std::future<void> ending = transfer->Ending();
    carrier->Add(std::move(transfer));
    ending.wait_for(Net::patience);
}

void Http::Stop() {
    carrier.reset();
}
