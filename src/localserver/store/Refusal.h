#pragma once

#include <stdexcept>
#include <string>

/// Thrown by a rule of the server that says no. The request then changes nothing, and its reply is this text.
class Refusal : public std::runtime_error {
public:
    enum class Status { BadRequest = 400, Unauthorized = 401, Forbidden = 403, NotFound = 404, Conflict = 409 };

    explicit Refusal(const std::string& reason, Status status = Status::BadRequest)
        : std::runtime_error(reason), status(status) {}

    Status status;
};

/// Refuses the request unless the condition holds.
inline void Require(bool condition, std::string_view reason, Refusal::Status status = Refusal::Status::BadRequest) {
    if (!condition)
        throw Refusal(std::string(reason), status);
}
